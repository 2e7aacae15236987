#include "game/features/area/AreaHooks.h"

#include "game/features/area/AreaPresenter.h"

namespace Halvo {

bool AreaHooks::IsEventLock() const { return Ask(ProjectScene::InformationUI(), "IsEventLock", false); }

void AreaHooks::SymblZoomOutMotion(Vec3 addCameraPos, float addDuration) {
  View().CameraWork.SymblZoomOutMotion(addCameraPos, addDuration, _area.Films.PlayingCinemaCode());
}

void AreaHooks::AbundanceUpdate(const std::string& areaId) {
  if (_area.SelectMode.Get() != SelectMode::HideUI) _area.Entry.PlayAreaBgm(areaId);  // else when the page closes
  if (!Self()) return;
  _area.Own.PlayIdle();
  Self()->Moving().UpdateSpeedRatio();
}

void AreaHooks::Publish(MethodTable& methods) {
  auto& view = View();
  methods.Add("IsEventLock", *this, &AreaHooks::IsEventLock);
  methods.Add("OnQuestComplete", [](const CallValue&) {});  // the area doesn't react to completed quests
  methods.Add("QuestmotionLockScreen", [&view] { view.Gestures.QuestmotionLockScreen(); });
  methods.Add("QuestmotionUnLockScreen", [&view] { view.Gestures.QuestmotionUnLockScreen(); });
  methods.Add("QuestArchiveOpen", [&view] { view.Motions.QuestArchiveOpen(); });
  methods.Add("QuestStepClear", [&view](bool isAll) { view.Motions.QuestStepClear(isAll); });
  methods.Add("QuestAllClear", [&view] { view.Motions.QuestAllClear(); });
  methods.Add("QuestClearZoomOutAvatar", [&view] {
    view.CameraWork.BackToZoomOutAvatar();
    view.Gestures.QuestmotionUnLockScreen();
  });
  methods.Add("StartAbundance", [&view] { view.Motions.StartAbundance(); });
  methods.Add("AbundanceZoomOutAvatar", [&view] {
    view.CameraWork.ZoomOutMoveCamera(24, 0.6f, Ease::OutQuad, 0);
    view.CameraWork.ClearSavedFraming();
  });
  methods.Add("AbundanceUpdate", *this, &AreaHooks::AbundanceUpdate);
  methods.Add("SymblZoomOutMotion", *this, &AreaHooks::SymblZoomOutMotion);
  methods.Add("StartManualDropCollect", [&view] { view.Gestures.StartManualDropCollect(); });
  methods.Add("EndManualDropCollect", [&view] { view.Gestures.EndManualDropCollect(); });
}

}  // namespace Halvo
