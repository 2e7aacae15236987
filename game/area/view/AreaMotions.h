#pragma once
#include "game/area/objects/AreaAvatarView.h"

namespace Halvo {

class AreaBehaviour;
enum class EffectType : int32_t;

/// Close-ups of the own avatar after achievements, and the positions of avatars before a film.
class AreaMotions {
 public:
  Callback<void(const std::string&)> OnTutorialHandler;  // called when a tutorial script reaches a step

  explicit AreaMotions(AreaBehaviour& area) : _area(area) {}

  // Close-ups after which the camera stays until CameraWork.BackToZoomOutAvatar().
  void StartAbundance();
  void QuestArchiveOpen();
  void QuestStepClear(bool isAll);
  void QuestAllClear();
  /// Cancels a close-up that has not begun yet.
  void EndCloseUp() { _closeUp.Cancel(); }
  void OnTutorial(const std::string& code) { OnTutorialHandler(code); }

  // ---- Positions before a film
  void AddCinemaAvatarInfo(const std::string& id, AreaAvatarView& avatar, bool isRemoveTarget);
  /// Moves all saved avatars back and removes those added only for the film.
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
    float Delay = 0;        // seconds before the camera moves
    float ActionDelay = 0;  // seconds between the camera's jump and the action
    float Aside = 0.4f;     // offset of the camera in cells
    float Height = 100, Size = 220;
    bool IsBroadcast = false;
  };
  void Show(CloseUp what);
  void MoveCamera(const CloseUp& what);
  void Celebrate(const CloseUp& what);

  AreaBehaviour& _area;
  ScopedSubscription _closeUp;
  OrderedMap<CinemaAvatarPositionInfo> _cinemaAvatarPositionInfoDic;
};

}  // namespace Halvo
