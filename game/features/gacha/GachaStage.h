#pragma once
#include "game/features/gacha/GachaUtility.h"
#include "game/ui/toolkit/YRSkel.h"

namespace Halvo {

/// Stage of the gacha: a tree, a spring and a goddess. Animates a draw until the items appear.
class GachaStage final : public Component {
 public:
  using Result = std::shared_ptr<GachaExchangeData>;

  void Initialize();
  void Show() { _skel->Show(); }
  void Hide() { _skel->Hide(); }
  /// Plays the animation that is shown while nobody draws.
  void ShowIdle();
  /// Ends when the first item is to appear.
  Task<> Draw(Result result, bool isConsecutive);
  /// Lets the goddess look at one of the two items. 0 is the left one.
  void LookAt(int index);
  void PlayJoy(bool isConsecutive);
  void HideSpirit();

  void Describe(auto& field) { FIELDS(field, _skel, _skelFade, _skelBallList); }

 private:
  void Dress(const DataList<GachaItemData>& items);
  Task<> HideFade();
  void CallSpirit(float x, float scale);
  void ShowTwo();
  void ShowBalls(const DataList<GachaItemData>& items);
  Task<> AddBall(YRSkel& ball, bool isBelow, double delay);
  Task<> AddDrop(EffectType type);
  Task<> AddLotteryDrop(EffectType type, SceneCanvas::Gacha canvas, YRSkel& anchor, Vec2 from, float high, float low,
                        double delay);

  WeakRef<YRSkel> _skel, _skelFade;
  std::vector<WeakRef<YRSkel>> _skelBallList;
  WeakRef<EffectBase> _effectWaterglow, _effectSpirit;
  ScopedSubscription _leaving;  // hides the goddess after a result
};

}  // namespace Halvo
