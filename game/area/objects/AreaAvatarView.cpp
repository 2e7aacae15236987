#include "game/area/objects/AreaAvatarView.h"

#include "engine/base/Strings.h"
#include "engine/ui/HitShape.h"
#include "game/area/objects/AreaObjectSorting.h"
#include "game/avatar/animals/AnimalAvatarCreator.h"
#include "game/avatar/npc/NPCCreator.h"
#include "game/core/names/Constant.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/ModeUtility.h"

namespace Halvo {

// ---- Creation

AreaAvatarView::Kind AreaAvatarView::KindOf(std::string_view code) {
  if (code.starts_with("spine_npc")) return Kind::SkelNpc;
  if (code.find("npc") != code.npos) return Kind::Npc;
  return code.find("farmanimal") != code.npos ? Kind::FarmAnimal : Kind::Player;
}

std::string AreaAvatarView::KeyOf(const AvatarData& data) {
  return data.Skin.empty() ? data.Code : data.Code + "_" + data.Skin;
}

static Node& Make(AreaAvatarView::Kind kind, Node& layer) {
  switch (kind) {
    case AreaAvatarView::Kind::SkelNpc: return SkelNPCView::Make(&layer);
    case AreaAvatarView::Kind::Npc: return NPCView::Make(&layer);
    case AreaAvatarView::Kind::FarmAnimal: return AnimalAvatarView::Make(&layer);
    case AreaAvatarView::Kind::Player: break;
  }
  return AvatarView::Make(&layer);
}

Task<WeakRef<AreaAvatarView>> AreaAvatarView::Create(Node& layer, std::shared_ptr<AvatarData> data,
                                                     const Isometric::Grid& grid, bool isUpdate, bool isSave,
                                                     bool useUpdateAddByte) {
  /// Destroys the node if loading fails or is cancelled.
  struct Attempt {
    WeakRef<Node> node;
    ~Attempt() {
      if (node) node->Destroy();
    }
  } attempt{Make(KindOf(data->Code), layer)};
  auto& view = attempt.node->Add<AreaAvatarView>();
  view._code = KeyOf(*data);
  view._grid = &grid;
  view._isLowQuality = LocalPreferences::LowAvatarQuality.Get();
  view._avatar = attempt.node->Get<IAvatarView>();
  view._moving = attempt.node->Add<MovingBehaviour>();
  const WeakRef<AreaAvatarView> made = view;
  co_await view.Dress(data, isUpdate, isSave, useUpdateAddByte);
  if (!made) throw CancelledError();
  attempt.node = nullptr;
  co_return made;
}

bool AreaAvatarView::IsInCurrentQuality() const { return _isLowQuality == LocalPreferences::LowAvatarQuality.Get(); }

Task<> AreaAvatarView::Dress(std::shared_ptr<AvatarData> data, bool isUpdate, bool isSave, bool useUpdateAddByte) {
  constexpr float SIZE = 200, SKELETON = 100;
  const Kind kind = KindOf(data->Code);
  _avatar->SetAreaAvatarMode();
  if (kind == Kind::SkelNpc) {
    auto& view = *Host().Get<SkelNPCView>();
    view.UpdateSortingGroupLayer(SortingLayerDefine::Object);
    view.UpdateScale(SKELETON);
    NPCCreator creator;
    co_await creator.CreateSkel(Host(), data->Code, data->Skin, useUpdateAddByte);
    const Box area = view.TouchArea();
    Host().Add<HitShape>().Box(area.Size(), area.Centre());
    co_return;
  }
  auto& view = *Host().Get<AvatarView>();
  view.UpdateSortingGroupLayer(SortingLayerDefine::Object);
  view.UpdateScale(SIZE);
  if (kind == Kind::Npc) {
    const std::vector<std::string> items = data->Body ? data->Body->Item : std::vector<std::string>();
    NPCCreator creator;
    co_await creator.Create(Host(), data->Code, items);
  } else if (kind == Kind::FarmAnimal) {
    AnimalAvatarCreator creator;
    co_await creator.Create(Host(), std::static_pointer_cast<FarmAnimalData>(data));
  } else {
    AvatarCreator creator;
    creator.CreateView(Host(), data, nullptr, true);
    co_await creator.SetAvatarTextures(isUpdate, isSave, true);
  }
  if (kind != Kind::FarmAnimal) view.UpdateScale(SIZE * float(view.AvatarScale()) / 100);
  view.IsPrepared(true);
  if (kind == Kind::FarmAnimal) Host().Add<HitShape>().Box({0.6f, 0.5f}, {0, 0.25f});
  else Host().Add<HitShape>().Box({0.5f, 0.95f}, {0, 0.47f});
}

// ---- Position and direction

void AreaAvatarView::SetCoord(Vec3 coord) {
  _coord = coord;
  _avatar->UpdateSortingGroupOrder(AreaObjectSorting::SortingOrder(coord, InnerOrder::Middle));
  Host().SetPosition(_grid->CoordToPosition(coord));
  _avatar->UpdateAreaAvatarBalloonPosition();
}

Direction AreaAvatarView::Direction() const {
  return Engine::EnumFromNumber<Halvo::Direction>(_avatar->GetDirection()).value_or(Halvo::Direction::FrontLeft);
}

void AreaAvatarView::ChangeDirection(Halvo::Direction direction) {
  if (_avatar->GetDirection() != int(direction)) _avatar->ChangeDirection(int(direction));
}

void AreaAvatarView::WalkToward(Halvo::Direction direction) {
  if (_avatar->GetDirection() == int(direction)) return;
  ChangeDirection(direction);
  _avatar->Move();
}

// ---- Speed

float AreaAvatarView::GetSpeedRatio() const {
  float ratio = 1;
  if (_avatar->IsRunKakeashi()) ratio = 2;
  else if (_avatar->IsRunRideBalloon()) ratio = 1;
  else if (_avatar->IsRunRideWitch()) ratio = 1.25f;
  else if (_avatar->IsRunRideAir()) ratio = 1.5f;
  if (_avatar->GetCode().starts_with("farmanimal")) ratio = GetAnimalSpeed(_avatar->GetCode());
  if (_avatar->IsWalk()) ratio = 0.25f;
  if (IsSkelNpc()) ratio *= 0.3f;
  if (ModeUtility::IsAbundance && _avatar->IsSelf() && !_avatar->IsRunKakeashi()) ratio += 0.3f;
  return ratio;
}

float AreaAvatarView::GetAnimalSpeed(std::string_view animalCode) {
  static constexpr std::array LIVELY{"husky",     "fennecfox", "toypoodle", "angorarabbit",
                                     "loprabbit", "blackcat",  "pomme",     "ragdoll"};
  const auto parts = Strings::Split(animalCode, '_');
  if (parts.size() < 2) return 0.3f;
  if (parts[1] == "blackcat2") return 0.4f;
  return std::ranges::find(LIVELY, parts[1]) == LIVELY.end() ? 0.3f : 0.5f;
}

}  // namespace Halvo
