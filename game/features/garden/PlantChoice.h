#pragma once
#include "game/features/garden/AreaUISubPresenter.h"
#include "game/framework/PagedSource.h"
#include "game/protocol/commands/GardenItems.h"

namespace Halvo {

/// Loads the list of available plants from the server, page by page.
class PlantChoice final : public AreaUISubPresenter {
 public:
  using AreaUISubPresenter::Initialize;
  void Initialize(AreaUIPresenter& tools, IMainPresenter& main, WeakRef<ITextureLoader> loader) override;
  void Publish(MethodTable& methods) override;
  void WillEnterArea() override;

  void ShowPlantList();

 private:
  using Reply = std::shared_ptr<ItemListGardenItemData>;

  /// Requests a tab, or a search for `word`. The present list stays until the first page arrives.
  void Open(const std::string& category, const std::string& word = {});
  Task<Reply> Load(std::string category, std::string word, int page, int size);
  void OnPage(const ItemListGardenItemData& reply);
  void UpdateQuestMarks();
  void ResetPlantList();

  std::optional<DateTime> _questUpdateTime;  // time of the last quest update that the list shows
  static constexpr int PAGE = 24;
  PagedSource<ItemListGardenItemData> _plants{*this, PAGE};
  std::string _category, _word;  // tab and search word of the requested list
  std::string _shownCategory;    // tab of the list that is shown
};

}  // namespace Halvo
