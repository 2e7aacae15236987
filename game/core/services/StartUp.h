#pragma once
#include "game/core/Halvo.h"

namespace Halvo {

/// Result of the game's start, which support mails contain.
enum class StartUpStatus { NonError, NetworkError, StorageError, UserNotFoundError, GachaNotExistError, OtherError };

/// Last step that the game's start has reached, which support mails contain.
enum class StartUpProgress {
  Launch,
  GetVersion,
  CheckUser,
  CheckAssetListResource,
  CheckContentListResource,
  DownLoadInit,
  ShowTop,
  GetFrontSetting,
  StartPrepare,
  PurgeMemCache,
  CheckResource,
  CheckAreaData,
  StartAreaCreation,
  PutFoundation,
  PrepareFurnitureData,
  PutSelfAvatar,
  PutSoil,
  PutFurniture,
  CompleteAreaCreation,
  PutNpc,
  PutOwnerAvatar,
  CheckAbundance,
  SetMyFrame,
  GetFirstAccessPanelData,
  ShowFirstAccessPanel,
  CheckGacha,
  ShowPcTransferView,
  LoadAminalActionConfigJson,
  PutAnimal,
  CheckSpotShop,
  LoadInformationAndQuest,
  PrepareSpotShop,
  Complete,
  WaitPutAvatar
};

}  // namespace Halvo
