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

// ---- Walking to furniture for cooking and crafting

std::optional<Vec3> AreaHooks::GetReachableProductionFurnitureFrontCoord(Coordinate coord) const {
  constexpr float STEP = 10;
  const auto* const furniture = Model().Furnitures().Find(coord);
  if (!furniture || !Self()) return std::nullopt;
  const auto front = View().Windows.GetProductionFurnitureFrontCoord(coord, (*furniture)->Direction.Get());
  if (!front || std::abs(front->z - float(coord.Z)) > STEP) return std::nullopt;
  return View().Garden().FindAvaterMovablePath(Self()->Coord(), *front) ? front : std::nullopt;
}

void AreaHooks::OnSelectProductionFurniture(const ProductionType* wanted, const std::string& questType,
                                            const std::string& type, const std::string& code) {
  WeakRef<FurnitureBehaviour> nearest;
  size_t shortest = 0;
  bool isPlaced = false;
  for (auto& [coord, model] : Model().Furnitures()) {
    auto* const view = View().Garden().GetObjectById<FurnitureBehaviour>(model->Id);
    if (!view || !view->Metadata() || view->Metadata()->Properties.ProductionType != wanted) continue;
    isPlaced = true;
    const auto front = GetReachableProductionFurnitureFrontCoord(coord);
    if (!front) continue;
    const size_t steps = View().Garden().FindAvaterMovablePath(Self()->Coord(), *front)->size();
    if (nearest && steps >= shortest) continue;
    nearest = view;
    shortest = steps;
  }
  if (nearest) return View().Windows.OnSelectProductionFurniture(*nearest, nearest->LogicalCoord);
  // Clears the recipe that the quest has preselected; otherwise the book would select it the next time. After the way
  // home it is set again.
  Pipe(ProjectScene::Quest(), "TakeProduct");
  if (Main().IsSelfArea()) {
    if (isPlaced) return ShowErrorToast("家具の前に立てるようにしてください");
    return ShowErrorToast(wanted == &ProductionType::Cooking() ? "もようがえで だいどころを置いてください"
                                                               : "もようがえで さぎょうだいを置いてください");
  }
  Main().SetQuestTaskShortcut(questType, type, code);
  Main().RequestAreaEnter(Main().GetSelfAvatarData()->Code, true);
}

// ---- Cooking and crafting

void AreaHooks::OnAreaMake(const std::shared_ptr<AreaMakeData>& made, uint64_t furnitureId) {
  if (!made || made->Motion.empty()) return;
  made->Code = ToUserKey(made->Code);
  const SyncAreaAvatarData* const record = Sync().GetSyncData(made->Code);
  const WeakRef<AreaAvatarView> avatar = record ? record->AvatarView : WeakRef<AreaAvatarView>();
  if (avatar && !avatar->Avatar().IsSelf()) {
    const auto* const furniture = Model().Furnitures().Find(Coordinate(made->X, made->Y, made->Z));
    if (!furniture) return;
    furnitureId = (*furniture)->Id;
  }
  if (avatar) avatar->Avatar().PlayAction(made->Motion, false);
  ShowRarity(*made, avatar);

  constexpr std::array WORKS{"knife", "squeeze", "simmer", "whip", "craft_hammer"};
  if (std::ranges::find(WORKS, made->Motion) == WORKS.end()) return;
  const WeakRef<FurnitureBehaviour> furniture = View().Garden().GetObjectById<FurnitureBehaviour>(furnitureId);
  if (!furniture || !furniture->Metadata() || !furniture->Metadata()->Properties.IsProduction()) return;
  furniture->ShowProductionFurnitureOption(made->Motion);
  After(*furniture, 3, [furniture] { furniture->HideProductionFurnitureOption(); });
}

void AreaHooks::ShowRarity(const AreaMakeData& made, const WeakRef<AreaAvatarView>& avatar) {
  if (!avatar) return;
  const std::string rarity = made.TargetReward ? made.TargetReward->EffectItemRarity : std::string();
  const bool isRare = rarity == "highRare" || rarity == "superRare", hasRisen = made.RankedUp == "overall";
  const auto play = [avatar](EffectType effect, std::optional<Vec3> raised = {}) {
    avatar->Avatar().PlayRemainEffect(effect, raised);
  };
  if (isRare && hasRisen) {
    play(EffectType::CommonCrystalup, Vec3(0, -70));
    After(*avatar, 0.12, [play] { play(EffectType::CommonRankingup, Vec3(0, 10)); });
  } else if (isRare) {
    play(EffectType::CommonCrystalup);
  } else if (hasRisen) {
    play(EffectType::CommonRankingup);
  }
}

void AreaHooks::Publish(MethodTable& methods) {
  auto& view = View();
  methods.Add("IsEventLock", *this, &AreaHooks::IsEventLock);
  methods.Add("OnQuestComplete", [](const CallValue&) {});  // nothing to do here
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
  methods.Add("OnSelectProductionFurniture", *this, &AreaHooks::OnSelectProductionFurniture);
  methods.Add("OnAreaMake", *this, &AreaHooks::OnAreaMake);
  methods.Add("OnBroadcastAreaMake", [this](std::shared_ptr<AreaMakeData> made) { OnAreaMake(made, 0); });
}

}  // namespace Halvo
