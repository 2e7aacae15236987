#include "game/features/area/AreaProduction.h"

#include "game/features/area/AreaPresenter.h"

namespace Halvo {

// ---- Walking to the furniture

std::optional<Vec3> AreaProduction::GetReachableProductionFurnitureFrontCoord(Coordinate coord) const {
  constexpr float STEP = 10;
  const auto* const furniture = Model().Furnitures().Find(coord);
  if (!furniture || !Self()) return std::nullopt;
  const auto front = View().Windows.GetProductionFurnitureFrontCoord(coord, (*furniture)->Direction.Get());
  if (!front || std::abs(front->z - float(coord.Z)) > STEP) return std::nullopt;
  return View().Garden().FindAvaterMovablePath(Self()->Coord(), *front) ? front : std::nullopt;
}

void AreaProduction::OnSelectProductionFurniture(const ProductionType* wanted, const std::string& questType,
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
  // Clears the recipe that the quest has preselected; otherwise the book would select it the next time. If the player
  // first travels home, the recipe is set again there.
  Pipe(ProjectScene::Quest(), "TakeProduct");
  if (Main().IsSelfArea()) {
    if (isPlaced) return ShowErrorToast("家具の前に立てるようにしてください");
    return ShowErrorToast(wanted == &ProductionType::Cooking() ? "もようがえで だいどころを置いてください"
                                                               : "もようがえで さぎょうだいを置いてください");
  }
  Main().SetQuestTaskShortcut(questType, type, code);
  Main().RequestAreaEnter(Main().GetSelfAvatarData()->Code, true);
}

// ---- Animations

void AreaProduction::OnAreaMake(const std::shared_ptr<AreaMakeData>& made, uint64_t furnitureId) {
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

void AreaProduction::ShowRarity(const AreaMakeData& made, const WeakRef<AreaAvatarView>& avatar) {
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

void AreaProduction::Publish(MethodTable& methods) {
  methods.Add("OnSelectProductionFurniture", *this, &AreaProduction::OnSelectProductionFurniture);
  methods.Add("OnAreaMake", *this, &AreaProduction::OnAreaMake);
  methods.Add("OnBroadcastAreaMake", [this](std::shared_ptr<AreaMakeData> made) { OnAreaMake(made, 0); });
}

}  // namespace Halvo
