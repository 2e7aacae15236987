#pragma once
#include "game/protocol/commands/Ranking.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// Two people tell why there are no standings now.
class RankingMessageView final : public BaseUIComponent {
 public:
  // Each may come without a term.
  void ShowCounting(bool isGroup, const RankingGetTermData* term);
  void ShowPreparing(const RankingGetTermData* term);
  /// The player has no points yet.
  void ShowInvitation();
  /// The group has begun without the player.
  void ShowMissed();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _disableTitle, _disableTitleText, _disableTermText, _disableBallon, _disableBallonText, _disableViz,
           _disableRovuvu);
  }

 private:
  void ShowTitle(const char* text, Vec2 place, std::string term);
  void ShowBalloon(const char* text, bool isInvitation);
  void ShowPeople(bool isSad);

  WeakRef<YRImage> _disableTitle, _disableBallon, _disableViz, _disableRovuvu;
  WeakRef<YRText> _disableTitleText, _disableTermText, _disableBallonText;
};

}  // namespace Halvo
