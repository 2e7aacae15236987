#pragma once
#include "game/protocol/commands/Ranking.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// Message of two characters, shown while there are no standings.
class RankingMessageView final : public BaseUIComponent {
 public:
  // `term` may be null.
  void ShowCounting(bool isGroup, const RankingGetTermData* term);
  void ShowPreparing(const RankingGetTermData* term);
  /// Invites a player without points to take part.
  void ShowInvitation();
  /// Shows that the group ranking has begun without the player.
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
