#pragma once
#include "game/features/garden/AreaUITopic.h"
#include "game/framework/Throttle.h"
#include "game/protocol/commands/GardenItems.h"

namespace Halvo {

/// Fills the list of what can be planted, page by page, from the server.
class PlantChoice final : public AreaUITopic {
 public:
  using AreaUITopic::Initialize;
  void Initialize(AreaUIPresenter& tools, IMainPresenter& main, Ref<ITextureLoader> loader) override;
  void Publish(Calls& calls) override;
  void WillEnterArea() override;
  void OnNormalMode() override;

  void ShowPlantList();

 private:
  using Reply = std::shared_ptr<ItemListGardenItemData>;

  void RequestPlantList(const std::string& category, int page);
  void GetPlantHistory(int page);
  void SearchPlantList(const std::string& word, int page);
  /// The kind of list is the one that the request was for.
  template <class T> void SendListRequest(T command, Callback<void(ItemListGardenItemData&)> adapt = {});
  void OnReceivePlantableList(Reply reply);
  void SetPlantListPageData(const ItemListGardenItemData& reply);
  void UpdateQuestMarks();
  void ResetPlantList();

  std::optional<DateTime> _questUpdateTime;  // when the list was last filled
  Throttle _requests{0.2};
  std::string _searchWord;
};

}  // namespace Halvo
