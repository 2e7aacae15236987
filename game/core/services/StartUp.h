#pragma once
#include "game/core/Halvo.h"

namespace Halvo {

/// How the start of the game went. The support mail reports it.
enum class StartUpStatus { NonError, NetworkError, StorageError, UserNotFoundError, GachaNotExistError, OtherError };

/// The last step of the start that was reached.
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
