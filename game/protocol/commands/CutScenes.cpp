#include "game/protocol/commands/CutScenes.h"

#include "engine/data/Flat.h"

namespace Halvo {
namespace {

using flatbuffers::FlatBufferBuilder;
using flatbuffers::Offset;

std::string TextOf(const flatbuffers::String* text) { return std::string(FlatText(text).value_or("")); }
Offset<flatbuffers::String> WriteIfSet(FlatBufferBuilder& builder, const std::string& text) {
  return text.empty() ? 0 : builder.CreateString(text);
}
std::vector<std::string> ReadTexts(const flatbuffers::Vector<Offset<flatbuffers::String>>* list) {
  std::vector<std::string> texts;
  for (const auto* text : FlatList(list)) texts.push_back(TextOf(text));
  return texts;
}

std::shared_ptr<BalloonProperty> ReadBalloon(const FbsData::BalloonPropertyFBS* table) {
  if (!table) return nullptr;
  auto balloon = std::make_shared<BalloonProperty>();
  balloon->Type = TextOf(table->Type());
  balloon->X = table->X();
  balloon->Y = table->Y();
  balloon->IsReverse = table->IsReverse();
  balloon->NameLabelColor = TextOf(table->NameLabelColor());
  balloon->Scale = table->Scale();
  return balloon;
}
Offset<FbsData::BalloonPropertyFBS> WriteBalloon(FlatBufferBuilder& builder, const BalloonProperty* balloon) {
  if (!balloon) return 0;
  if (!balloon->X || !balloon->Y) throw std::invalid_argument("a balloon has no position");
  const auto type = WriteIfSet(builder, balloon->Type), colour = WriteIfSet(builder, balloon->NameLabelColor);
  return FbsData::CreateBalloonPropertyFBS(builder, type, *balloon->X, *balloon->Y, balloon->IsReverse, colour,
                                           balloon->Scale.value_or(1));
}

}  // namespace

void ScenarioGambitSceneData::ImportFBS(const FbsData::ScenarioGambitSceneFBSData& table) {
  SceneId = table.SceneId();
  NextNodes = ReadTexts(table.NextNodes());
  Behavior = TextOf(table.Behavior());
  Type = TextOf(table.Type());
  Code = TextOf(table.Code());
  Skin = TextOf(table.Skin());
  Delay = table.Delay();
  X = table.X(), Y = table.Y(), Z = table.Z();
  Message = TextOf(table.Message());
  IsRandomWalk = table.IsRandomWalk();
  IsSelf = table.IsSelf();
  ActionCode = TextOf(table.ActionCode());
  Direction = table.Direction();
  ExpressionCode = TextOf(table.ExpressionCode());
  Color = TextOf(table.Color());
  Duration = table.Duration();
  DiffX = table.DiffX(), DiffY = table.DiffY();
  Zoom = table.Zoom(), DiffZoom = table.DiffZoom();
  Balloon = ReadBalloon(table.Balloon());
  DisplayName = TextOf(table.DisplayName());
  DisplayMs = table.DisplayMs();
  IsRemoveTarget = table.IsRemoveTarget();
  Items = ReadTexts(table.Items());
}

Offset<FbsData::ScenarioGambitSceneFBSData> ScenarioGambitSceneData::ExportFBS(FlatBufferBuilder& builder) const {
  const auto next = builder.CreateVectorOfStrings(NextNodes), items = builder.CreateVectorOfStrings(Items);
  const auto behavior = WriteIfSet(builder, Behavior), type = WriteIfSet(builder, Type);
  const auto code = WriteIfSet(builder, Code), skin = WriteIfSet(builder, Skin);
  const auto message = WriteIfSet(builder, Message), action = WriteIfSet(builder, ActionCode);
  const auto expression = WriteIfSet(builder, ExpressionCode), color = WriteIfSet(builder, Color);
  const auto name = WriteIfSet(builder, DisplayName);
  const auto balloon = WriteBalloon(builder, Balloon.get());
  return FbsData::CreateScenarioGambitSceneFBSData(builder, SceneId, next, behavior, type, code, skin, Delay, X, Y, Z,
                                                   message, IsRandomWalk, IsSelf, action, Direction, expression, color,
                                                   Duration, DiffX, DiffY, Zoom, DiffZoom, balloon, name,
                                                   DisplayMs.value_or(-1), IsRemoveTarget, items);
}

std::shared_ptr<ScenarioGambitSceneData> ScenarioGambitSceneData::Clone() const {
  auto copy = std::make_shared<ScenarioGambitSceneData>(*this);
  copy->Ease = ScenarioGambitSceneData().Ease;
  copy->Params.clear();
  if (Balloon) copy->Balloon = std::make_shared<BalloonProperty>(*Balloon);
  return copy;
}

void ScenarioGambitData::ImportFBS(const FbsData::ScenarioGambitFBSData& table) {
  Id = TextOf(table.Id());
  Type = TextOf(table.Type());
  AreaCode = TextOf(table.AreaCode());
  Title = TextOf(table.Title());
  Scenes.clear();
  for (const auto* scene : FlatList(table.Scenes())) {
    auto& steps = Scenes.emplace_back();
    for (const auto* step : FlatList(scene->List())) {
      steps.push_back(std::make_shared<ScenarioGambitSceneData>());
      steps.back()->ImportFBS(*step);
    }
  }
}

Offset<FbsData::ScenarioGambitFBSData> ScenarioGambitData::ExportFBS(FlatBufferBuilder& builder) const {
  std::vector<Offset<FbsData::ScenarioGambitSceneListFBSData>> scenes;
  for (const auto& scene : Scenes) {
    std::vector<Offset<FbsData::ScenarioGambitSceneFBSData>> steps;
    for (const auto& step : scene) steps.push_back(step->ExportFBS(builder));
    scenes.push_back(FbsData::CreateScenarioGambitSceneListFBSData(builder, builder.CreateVector(steps)));
  }
  const auto list = builder.CreateVector(scenes);
  const auto id = builder.CreateString(Id), type = builder.CreateString(Type);
  const auto area = builder.CreateString(AreaCode), title = builder.CreateString(Title);
  return FbsData::CreateScenarioGambitFBSData(builder, id, type, area, title, list);
}

}  // namespace Halvo

COMPILE_RECORD(Halvo::ScenarioGambitData)
