#include "game/protocol/CommandTest.h"
#include "game/protocol/commands/Clothes.h"
#include "game/protocol/commands/FarmAnimals.h"
#include "game/protocol/commands/Friends.h"
#include "game/protocol/commands/Furniture.h"
#include "game/protocol/commands/Items.h"
#include "game/protocol/commands/Outfits.h"
#include "game/protocol/commands/Profile.h"

using namespace Halvo;

TEST(ProfileCommands, AreParsed) {
  TestCommands<UserTrophyListCommand, UserTrophySaveCommand, UserProfileGetCommand, UserProfileCommand,
               UserNameUpdateCommand, UserDescriptionUpdateCommand, UserThumbnailSaveCommand, UserReactionGetCommand,
               UserReactionSaveCommand, UserActionListCommand, UserSkinsetListCommand, UserSkinsetSaveCommand,
               UserBlockCommand, UserBlockListCommand>();
}

TEST(FriendCommands, AreParsed) {
  TestCommands<FriendListCommand, FavoriteListCommand, RecommendListCommand, FriendSearchCommand, HelpListCommand,
               FriendReceiveListCommand, FriendRequestListCommand, FriendRequestCommand, FriendRequestCancelCommand,
               FriendApproveCommand, FriendReceiveCancelCommand, FriendRemoveCommand, FavoriteAddCommand,
               FavoriteRemoveCommand>();
}

TEST(BelongingsCommands, AreParsed) {
  TestCommands<UserItemListCommand, UserItemUseCommand, UserItemRemoveCommand, PcFarmAnimalListCommand,
               PcFarmAnimalSaveCommand, UserFurnitureTargetListCommand, UserFurnitureListCommand,
               UserFurnitureStorageListCommand, UserFurnitureStoragePickoutCommand, UserFurnitureStoragePutinCommand,
               UserFurnitureFavoriteCommand>();
  TestCommands<UserClothListCommand, UserClothFavoriteCommand, UserClothStorageListCommand,
               UserClothStoragePickoutCommand, UserClothStoragePutinCommand, UserBodySaveCommand, CoordinateListCommand,
               CoordinateSaveCommand, CoordinateApplyCommand, CoordinateTitleUpdateCommand, CoordinateRemoveCommand,
               CoordinateExpandCommand>();
}
