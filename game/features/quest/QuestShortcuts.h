#pragma once
#include "game/features/quest/QuestSubPresenter.h"

namespace Halvo {

/// Leads from a task to where it is done. If that is in another garden, the way goes on there.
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
  /// Somebody who stands in the quest's own garden.
  void Visit(const std::string& label, const std::string& type, const std::string& code, const char* whom);
  void StartShortcut(const std::string& label, const std::string& type, const std::string& code);
  std::string AreaOf(std::string_view label) const;
  bool HasBegun(std::string_view label) const;

  std::string _product;  // what the player is led to make, until the recipes have opened
};

}  // namespace Halvo
