#include "game/features/area/AreaSave.h"

#include "engine/async/Lifecycle.h"
#include "engine/render/Window.h"
#include "game/area/model/AreaResponse.h"
#include "game/core/names/TipsType.h"
#include "game/features/area/AreaPresenter.h"
#include "game/protocol/commands/Designs.h"

namespace Halvo {
namespace {

/// Identifies furniture by its appearance. Removing a piece and placing an equal one at the same spot changes nothing.
struct PieceKey {
  std::string_view Code;
  int32_t X, Y, Z, Direction;

  template <class T> static PieceKey Of(const T& piece, int32_t direction) {
    return {piece.Code, piece.X, piece.Y, piece.Z, direction};
  }
  bool operator==(const PieceKey&) const = default;
};
struct PieceKeyHash {
  size_t operator()(const PieceKey& pieceKey) const {
    return std::hash<Coordinate>()({pieceKey.X, pieceKey.Y, pieceKey.Z}) * 4 + size_t(pieceKey.Direction);
  }
};

void DropUnchangedPieces(std::vector<AreaSaveCommandPlaceData>& places,
                         std::vector<AreaSaveCommandRemoveData>& removes) {
  if (places.empty() || removes.empty()) return;
  std::unordered_set<PieceKey, PieceKeyHash> removed, both;
  for (auto& remove : removes) removed.insert(PieceKey::Of(remove, remove.Direction));
  for (auto& place : places) {
    if (const PieceKey pieceKey = PieceKey::Of(place, *place.Direction); removed.contains(pieceKey))
      both.insert(pieceKey);
  }
  if (both.empty()) return;
  // Copied instead of erased, since `both` refers to the codes in these lists.
  std::vector<AreaSaveCommandPlaceData> newPlaces;
  std::vector<AreaSaveCommandRemoveData> newRemoves;
  for (auto& place : places) {
    if (!both.contains(PieceKey::Of(place, *place.Direction))) newPlaces.push_back(place);
  }
  for (auto& remove : removes) {
    if (!both.contains(PieceKey::Of(remove, remove.Direction))) newRemoves.push_back(remove);
  }
  places = std::move(newPlaces);
  removes = std::move(newRemoves);
}

AreaSaveCommandMoveData Move(Coordinate from, Vec3 place) {
  const Coordinate to = Coordinate::From(place);
  return {.X = to.X, .Y = to.Y, .Z = to.Z, .FromX = from.X, .FromY = from.Y, .FromZ = from.Z};
}

}  // namespace

void AreaSave::Begin() {
  if (std::exchange(_isRefused, false)) return;  // the same edit continues
  _before = {Model().SkyCode(), Model().BackgroundCode(), Model().ForegroundCode(), Model().FoundationCode()};
  _initialIds.clear();
  for (auto& [coord, object] : View().Garden().All()) _initialIds.insert(object->Id());
  auto& reserved = View().Manipulator.ReservedCells;
  reserved.clear();
  for (auto& [coord, model] : Model().Furnitures()) {
    if (!_initialIds.contains(model->Id)) reserved.push_back(coord.ToVector3());
  }
}

// ---- Collecting changes

AreaSaveCommand AreaSave::CreateAreaSaveCommand() const {
  AreaSaveCommand command;
  Things things = View().Garden().All();
  const Things inHand = View().SelectionGarden().All();
  things.insert(things.end(), inHand.begin(), inHand.end());
  auto [moves, removes] = CreateMoveRemoveData();
  command.Furniture = {CreatePlaceData(things, CellType::FurniturePart), std::move(moves), std::move(removes)};
  DropUnchangedPieces(command.Furniture.Place, command.Furniture.Remove);
  auto [soilMoves, soilRemoves] = CreateMoveRemoveSoilData();
  command.Soil = {CreatePlaceData(things, CellType::Soil), std::move(soilMoves), std::move(soilRemoves)};
  const auto changed = [](const std::string& before, const std::string& now) {
    return before == now ? std::nullopt : std::optional(now);
  };
  command.Sky = changed(_before.Sky, Model().SkyCode());
  command.Background = changed(_before.Background, Model().BackgroundCode());
  command.Foreground = changed(_before.Foreground, Model().ForegroundCode());
  command.Foundation = changed(_before.Foundation, Model().FoundationCode());
  return command;
}

std::vector<AreaSaveCommandPlaceData> AreaSave::CreatePlaceData(const Things& things, CellType kind) const {
  std::vector<AreaSaveCommandPlaceData> places;
  for (auto& [at, object] : things) {
    const bool isNew = object->Kind() == kind && !Model().HasId(object->Id());
    if (!isNew || !View().Garden().IsInAvailableArea(object->LocalCoord())) continue;
    const Coordinate coord = Coordinate::From(object->LogicalCoord);
    auto& place = places.emplace_back(AreaSaveCommandPlaceData{object->Code(), coord.X, coord.Y, coord.Z});
    if (kind != CellType::Soil) place.Direction = int(object->Direction());
  }
  return places;
}

/// Includes the object being moved.
const IPlaceChangableObject* AreaSave::Find(uint64_t id) const {
  const auto* const object = View().Garden().GetObjectById(id);
  return object ? object : View().SelectionGarden().GetObjectById(id);
}

AreaSave::Change AreaSave::CreateMoveRemoveData() const {
  Change change;
  for (auto& [coord, model] : Model().Furnitures()) {
    if (!View().Garden().IsInAvailableArea(coord.ToVector3())) continue;
    const auto* const object = Find(model->Id);
    const Direction direction = model->Direction.Get();
    if (!object) {
      // Furniture that could not be loaded has no view, but still exists.
      if (_initialIds.contains(model->Id)) {
        change.Removes.push_back({coord.X, coord.Y, coord.Z, model->Sequence, int(direction), model->Code});
      }
    } else if (object->LogicalCoord != coord.ToVector3() || object->Direction() != direction) {
      auto& move = change.Moves.emplace_back(Move(coord, object->LogicalCoord));
      move.Direction = int(object->Direction());
      move.Sequence = model->Sequence;
    }
  }
  return change;
}

AreaSave::Change AreaSave::CreateMoveRemoveSoilData() const {
  Change change;
  for (auto& [coord, model] : Model().Soils()) {
    if (!View().Garden().IsInAvailableArea(coord.ToVector3())) continue;
    const auto* const object = Find(model->Id);
    if (!object && _initialIds.contains(model->Id)) change.Removes.push_back({coord.X, coord.Y, coord.Z});
    else if (object && object->LogicalCoord != coord.ToVector3()) {
      change.Moves.push_back(Move(coord, object->LogicalCoord));
    }
  }
  return change;
}

// ---- Saving

void AreaSave::SaveEdit(Callback<void()> complete) {
  if (!RequestAreaSave(std::move(complete))) LeaveEditMode();
}

bool AreaSave::RequestAreaSave(Callback<void()> complete) {
  constexpr double LOADING_SCREEN_SECONDS = 0.44;
  AreaSaveCommand command = CreateAreaSaveCommand();
  if (command.IsEmpty()) {
    Log::Debug("No changes, No request.");
    return false;
  }
  _complete = std::move(complete);
  _isDesign = _isSavedBefore = false;
  _pendingChange = std::move(command);
  _loadingScreen = LoadingScreenLock(Main(), TipsType::AreaSave);
  _sends = After(_area, LOADING_SCREEN_SECONDS, [this, blocker = ShutdownBlocker()] { SendChange(*_pendingChange); });
  return true;
}

void AreaSave::ReplaceDesign(const std::string& type, const std::string& code, bool isSavedBefore) {
  _complete = {};
  _isDesign = true;
  _isSavedBefore = isSavedBefore;
  _pendingChange.reset();
  _loadingScreen = LoadingScreenLock(Main(), TipsType::ReplaceAreaDesign);
  SendChange(DesignReplaceCommand{.Type = type, .Code = code});
}

template <class T> void AreaSave::SendChange(const T& command) {
  const auto saved = [this](const std::shared_ptr<AreaUpdateData>& reply) { OnSaved(reply); };
  const auto failed = [this](const VeskClientException& error) { OnNotSaved(error); };
  _isReplyLost = false;
  _sentAt = World::Now(Clock::Real);
  Send(command, {_area, saved}, {_area, failed});
}

bool AreaSave::IsLate() const {
  return _pendingChange && !_sends.Active() && World::Now(Clock::Real) - _sentAt > Window::SHUTDOWN_TIMEOUT_SECONDS;
}

void AreaSave::OnSaved(const std::shared_ptr<AreaUpdateData>& reply) {
  _pendingChange.reset();
  _isReplyLost = _arePlantsOutdated = false;
  _loadingScreen.Detach();  // AreaLoading closes it
  _area.Visitors.PrepareOnAreaSave();
  _area.Visitors.OnAreaSave(reply, _isDesign, _isSavedBefore, std::exchange(_complete, {}));
}

void AreaSave::OnNotSaved(const VeskClientException& error) {
  _isReplyLost = error.IsOutcomeUnknown();
  if (_isReplyLost) return;  // keeps everything until the next connection shows the server's state
  _pendingChange.reset();
  _loadingScreen.Release();
  Pipe(ProjectScene::AreaUI(), "DidEnterArea");
  Pipe(ProjectScene::GlobalUI(), "RecoveryEnterArea");
  Pipe(ProjectScene::InformationUI(), "DidEnterArea");
  if (_isDesign) {  // the garden is unchanged
    View().ResumeAreaEffect();
    View().ResumeOuterAreaSkel();
    return RequestError(error, Main()).Report();
  }
  ShowErrorToast("保存できませんでした");
  _complete = {};
  _isRefused = true;
  Pipe(ProjectScene::AreaUI(), "ContinueEdit");  // keeps the player's work, which may only need a small change
}

void AreaSave::OnReconnect(const AreaEnterData& now) {
  if (_isReplyLost && _pendingChange && now.Area && !Has(*now.Area, *_pendingChange)) {
    _loadingScreen = LoadingScreenLock(Main(), TipsType::AreaSave);  // the reload window replaced the loading screen
    return SendChange(*_pendingChange);
  }
  if (!_isReplyLost) {
    _arePlantsOutdated = _area.Gardening.AreChangesDeferred();
    if (_arePlantsOutdated || !now.Area) return;
    _area.Gardening.SyncPlants(*now.Area);
    return _area.Residents.UpdateAnimal(now.PcFarmAnimal);
  }
  const auto saved = std::make_shared<AreaUpdateData>();
  saved->Area = now.Area;
  saved->PcFarmAnimal = now.PcFarmAnimal;
  _loadingScreen = LoadingScreenLock(Main());
  OnSaved(saved);
}

/// Returns whether the area contains this change. The server applies changes completely or not at all.
bool AreaSave::Has(const AreaEnterAreaData& area, const AreaSaveCommand& change) const {
  const AreaResponse there(area);
  const auto cell = [](const auto& thing) { return Coordinate(thing.X, thing.Y, thing.Z); };
  std::unordered_set<Coordinate> filled;
  const auto stands = [&](std::string_view code, Coordinate at, int direction) {
    const auto* const piece = there.Furnitures.Find(at);
    return piece && piece->Code == code && int(piece->Direction) == direction;
  };
  const auto isPlaced = [&](const AreaSaveCommandPlaceData& piece) {
    filled.insert(cell(piece));
    return stands(piece.Code, cell(piece), *piece.Direction);
  };
  const auto isMoved = [&](const AreaSaveCommandMoveData& piece) {
    filled.insert(cell(piece));
    const auto* const before = Model().Furnitures().Find(Coordinate(piece.FromX, piece.FromY, piece.FromZ));
    return before && stands((*before)->Code, cell(piece), *piece.Direction);
  };
  const auto isRemoved = [&](const AreaSaveCommandRemoveData& piece) {
    return filled.contains(cell(piece)) || !stands(piece.Code, cell(piece), piece.Direction);
  };
  const auto isLaid = [](const std::optional<std::string>& code, const auto& scenery) {
    return !code || (scenery && scenery->Code == *code);
  };
  using std::ranges::all_of;
  return all_of(change.Furniture.Place, isPlaced) && all_of(change.Furniture.Move, isMoved) &&
         all_of(change.Furniture.Remove, isRemoved) && HasSoils(there, change.Soil) && isLaid(change.Sky, area.Sky) &&
         isLaid(change.Background, area.Background) && isLaid(change.Foreground, area.Foreground) &&
         isLaid(change.Foundation, area.Foundation);
}

/// Compares all soils, with their plants: after some changes the same cells have soils as before.
bool AreaSave::HasSoils(const AreaResponse& area, const AreaSaveCommandCategoryData& change) const {
  if (change.empty()) return true;
  const auto cell = [](const auto& plot) { return Coordinate(plot.X, plot.Y, plot.Z); };
  using Plot = std::pair<std::string, std::string>;  // codes of soil and plant
  std::unordered_map<Coordinate, Plot> expected, moving, there;
  for (auto& [at, soil] : Model().Soils()) {
    const auto* const plant = Model().Plants().Find(at);
    expected[at] = {soil->Code, plant ? (*plant)->Code : ""};
  }
  for (auto& removed : change.Remove) expected.erase(cell(removed));
  for (auto& moved : change.Move) {
    const auto plot = expected.extract(Coordinate(moved.FromX, moved.FromY, moved.FromZ));
    if (plot) moving[cell(moved)] = plot.mapped();
  }
  expected.merge(moving);
  for (auto& placed : change.Place) expected[cell(placed)] = {placed.Code, ""};
  for (auto& [at, soil] : area.Soils) there[at] = {soil.Code, soil.Plant ? soil.Plant->Code : ""};
  return there == expected;
}

// ---- Reverting

void AreaSave::CancelEdit() {
  SyncViewWithModel();
  LeaveEditMode();
}

void AreaSave::LeaveEditMode() {
  _area.Gardening.ApplyDeferredChanges();
  if (std::exchange(_arePlantsOutdated, false)) Pipe(ProjectScene::Main(), "GoOn");
  for (auto& [key, user] : Sync().All()) {
    if (user->AvatarView) user->AvatarView->Avatar().Show();
  }
  if (!std::exchange(_hasFailed, false) && Self()) Self()->Avatar().PlayAction("joy", false);
  for (auto* const animal : Director().GetAnimalAvatars()) animal->Avatar().Show();
}

void AreaSave::SyncViewWithModel() {
  auto& garden = View().Garden();
  auto& placement = View().Placement;
  for (auto& [coord, object] : garden.All()) {
    if (!Model().HasId(object->Id())) placement.Remove(object->Id());
  }
  std::vector<std::pair<uint64_t, AreaObjectPosture>> moves;
  std::vector<std::function<void()>> missing;
  const auto restore = [&](uint64_t id, Coordinate coord, Direction direction, std::function<void()> put) {
    if (garden.GetObjectById(id)) moves.push_back({id, {coord.ToVector3(), direction}});
    else missing.push_back(std::move(put));
  };
  for (auto& [coord, soil] : Model().Soils()) {
    restore(soil->Id, coord, Direction::FrontLeft,
            [this, soil = soil, coord = coord] { _area.Gardening.PutSoil(*soil, coord, false); });
  }
  for (auto& [coord, plant] : Model().Plants()) {
    restore(plant->Id, coord, Direction::FrontLeft,
            [this, plant = plant, coord = coord] { Start(_area, _area.Gardening.PutPlant(plant, coord, false)); });
  }
  for (auto& [coord, piece] : Model().Furnitures()) {
    if (!garden.IsInAvailableArea(coord.ToVector3())) continue;
    restore(piece->Id, coord, piece->Direction.Get(), [this, piece = piece, coord = coord] {
      Start(_area, [this, piece, coord]() -> Task<> {
        auto putting =
            View().Placement.PutFurniture(piece->Id, coord.ToVector3(), piece->Code, piece->Direction.Get(), false);
        const auto put = co_await Try(std::move(putting));
        if (put) View().ConnectWorld();
      });
    });
  }
  placement.BatchMoveObjects(moves);
  for (auto& put : missing) put();
  View().ConnectWorld();

  if (_before.Sky != Model().SkyCode()) Model().ChangeSky(_before.Sky);
  if (_before.Background != Model().BackgroundCode()) Model().ChangeBackground(_before.Background);
  if (_before.Foreground != Model().ForegroundCode()) Model().ChangeForeground(_before.Foreground);
  if (_before.Foundation != Model().FoundationCode()) Model().ChangeFoundation(_before.Foundation);
}

void AreaSave::Publish(MethodTable& methods) {
  methods.Add("AnyChangeEdit", [this] {
    auto& manipulator = View().Manipulator;
    _hasFailed = manipulator.CurrentCoord() && !manipulator.CanPlaceCurrentTarget();
    manipulator.FinishManipulation();
    return !CreateAreaSaveCommand().IsEmpty();
  });
  // Unlike AnyChangeEdit, this doesn't put down the selected object.
  methods.Add("IsEditUnsaved", [this] { return !CreateAreaSaveCommand().IsEmpty(); });
  methods.Add("SaveEdit", *this, &AreaSave::SaveEdit);
  methods.Add("IsSaveLate", *this, &AreaSave::IsLate);
  methods.Add("CancelEdit", *this, &AreaSave::CancelEdit);
  methods.Add("ReplaceDesign", *this, &AreaSave::ReplaceDesign);
}

}  // namespace Halvo
