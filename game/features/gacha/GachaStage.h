#pragma once
#include "game/features/gacha/GachaUtility.h"
#include "game/ui/toolkit/YRSkel.h"

namespace Halvo {

/// The tree, its spring and its goddess: all that is seen of a draw before the things appear.
class GachaStage final : public Component {
 public:
  using Result = std::shared_ptr<GachaExchangeData>;

  void Initialize();
  void Show() { _skel->Show(); }
  void Hide() { _skel->Hide(); }
  /// Nobody draws.
  void ShowIdle();
  /// Ends when the first thing is to appear.
  Task<> Draw(Result result, bool isConsecutive);
  /// The goddess looks at one of two things: 0 is the left one.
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
  ScopedSubscription _leaving;  // the spirit
};

}  // namespace Halvo
