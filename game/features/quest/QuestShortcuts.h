#pragma once
#include "game/features/quest/QuestSubPresenter.h"

namespace Halvo {

/// Opens the screen on which a task can be done. If that needs another area, the player travels there first.
class QuestShortcuts final : public QuestSubPresenter {
 public:
  Callback<void()> CloseQuestView;

  void Publish(MethodTable& methods) override;

 private:
  struct Way;

  void OnInitialize() override;
  void OnTappedShortcutButton(const std::string& type, const std::string& code, const std::string& seriesType);
  void Plant();
  void Help();
  void Get(const std::string& label, const std::string& code, const std::string& seriesType);
  void Use(const std::string& code);
  void Make(const std::string& label, const std::string& type, const std::string& code);
  /// Opens the shop, buyer or exchange of a townsperson in the quest's area. `whom`: "shop", "sell" or "exchange".
  void Visit(const std::string& label, const std::string& type, const std::string& code, const char* whom);
  void StartShortcut(const std::string& label, const std::string& type, const std::string& code);
  std::string AreaOf(std::string_view label) const;
  bool HasBegun(std::string_view label) const;

  std::string _product;  // code of the product for which the recipe book was opened, until the book takes it
};

}  // namespace Halvo
