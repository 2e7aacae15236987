#pragma once
#include "game/features/garden/AreaUISubPresenter.h"
#include "game/framework/PagedSource.h"
#include "game/protocol/commands/GardenItems.h"

namespace Halvo {

/// Fills the list of what can be planted, page by page, from the server.
class PlantChoice final : public AreaUISubPresenter {
 public:
  using AreaUISubPresenter::Initialize;
  void Initialize(AreaUIPresenter& tools, IMainPresenter& main, WeakRef<ITextureLoader> loader) override;
  void Publish(MethodTable& methods) override;
  void WillEnterArea() override;
  void OnNormalMode() override;

  void ShowPlantList();

 private:
  using Reply = std::shared_ptr<ItemListGardenItemData>;

  /// Another tab, or another word. The list changes when its first page has come.
  void Open(const std::string& category, const std::string& word = {});
  Task<Reply> Load(std::string category, std::string word, int page, int size);
  void OnPage(const ItemListGardenItemData& reply);
  void UpdateQuestMarks();
  void ResetPlantList();

  std::optional<DateTime> _questUpdateTime;  // when the list was last filled
  static constexpr int PAGE = 24;
  PagedSource<ItemListGardenItemData> _plants{*this, PAGE};
  std::string _category;  // of the list that was asked for last
};

}  // namespace Halvo
