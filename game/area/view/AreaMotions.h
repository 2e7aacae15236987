#pragma once
#include "game/area/objects/AreaAvatarView.h"

namespace Halvo {

class AreaBehaviour;
enum class EffectType : int32_t;

/// Short close-ups of the own avatar when something has been achieved, and who stood where before a film.
class AreaMotions {
 public:
  Callback<void(const std::string&)> OnTutorialHandler;  // hears how far guided first steps have come

  explicit AreaMotions(AreaBehaviour& area) : _area(area) {}

  // The camera stays there until CameraWork.BackToZoomOutAvatar.
  void StartAbundance();
  void QuestArchiveOpen();
  void QuestStepClear(bool isAll);
  void QuestAllClear();
  /// One that has not begun yet never does.
  void EndCloseUp() { _closeUp.Cancel(); }
  void OnTutorial(const std::string& code) { OnTutorialHandler(code); }

  // ---- films move people about
  void AddCinemaAvatarInfo(const std::string& id, AreaAvatarView& avatar, bool isRemoveTarget);
  /// Everybody is where they were before. Who came only for the film leaves.
  void ResetAllCinemaAvatarInfo();
  void ClearCinemaAvatarInfo() { _cinemaAvatarPositionInfoDic.clear(); }

 private:
  struct CinemaAvatarPositionInfo {
    WeakRef<AreaAvatarView> Avatar;
    Vec3 Position;
    Halvo::Direction Direction;
    bool IsRemoveTarget;
  };
  struct CloseUp {
    const char* Action;
    EffectType Effect;
    float Delay = 0;        // before the camera moves
    float ActionDelay = 0;  // after that
    float Aside = 0.4f;     // cells
    float Height = 100, Size = 220;
    bool TellsOthers = false;
  };
  void Show(CloseUp what);
  void Frame(const CloseUp& what);
  void Celebrate(const CloseUp& what);

  AreaBehaviour& _area;
  ScopedSubscription _closeUp;
  OrderedMap<CinemaAvatarPositionInfo> _cinemaAvatarPositionInfoDic;
};

}  // namespace Halvo
