#include "game/protocol/commands/CutScenes.h"

#include "engine/data/Flat.h"

namespace Halvo {
namespace {

using flatbuffers::FlatBufferBuilder;
using flatbuffers::Offset;

std::vector<std::string> ReadTexts(const flatbuffers::Vector<Offset<flatbuffers::String>>* list) {
  std::vector<std::string> texts;
  for (const auto* text : FlatList(list)) texts.push_back(FlatTextOrEmpty(text));
  return texts;
}

std::shared_ptr<BalloonProperty> ReadBalloon(const FbsData::BalloonPropertyFBS* table) {
  if (!table) return nullptr;
  auto balloon = std::make_shared<BalloonProperty>();
  balloon->Type = FlatTextOrEmpty(table->Type());
  balloon->X = table->X();
  balloon->Y = table->Y();
  balloon->IsReverse = table->IsReverse();
  balloon->NameLabelColor = FlatTextOrEmpty(table->NameLabelColor());
  balloon->Scale = table->Scale();
  return balloon;
}
Offset<FbsData::BalloonPropertyFBS> WriteBalloon(FlatBufferBuilder& builder, const BalloonProperty* balloon) {
  if (!balloon) return 0;
  if (!balloon->X || !balloon->Y) throw std::invalid_argument("a balloon has no position");
  const auto type = WriteFlatText(builder, balloon->Type), colour = WriteFlatText(builder, balloon->NameLabelColor);
  return FbsData::CreateBalloonPropertyFBS(builder, type, *balloon->X, *balloon->Y, balloon->IsReverse, colour,
                                           balloon->Scale.value_or(1));
}

}  // namespace

void ScenarioGambitSceneData::ImportFBS(const FbsData::ScenarioGambitSceneFBSData& table) {
  SceneId = table.SceneId();
  NextNodes = ReadTexts(table.NextNodes());
  Behavior = FlatTextOrEmpty(table.Behavior());
  Type = FlatTextOrEmpty(table.Type());
  Code = FlatTextOrEmpty(table.Code());
  Skin = FlatTextOrEmpty(table.Skin());
  Delay = table.Delay();
  X = table.X(), Y = table.Y(), Z = table.Z();
  Message = FlatTextOrEmpty(table.Message());
  IsRandomWalk = table.IsRandomWalk();
  IsSelf = table.IsSelf();
  ActionCode = FlatTextOrEmpty(table.ActionCode());
  Direction = table.Direction();
  ExpressionCode = FlatTextOrEmpty(table.ExpressionCode());
  Color = FlatTextOrEmpty(table.Color());
  Duration = table.Duration();
  DiffX = table.DiffX(), DiffY = table.DiffY();
  Zoom = table.Zoom(), DiffZoom = table.DiffZoom();
  Balloon = ReadBalloon(table.Balloon());
  DisplayName = FlatTextOrEmpty(table.DisplayName());
  DisplayMs = table.DisplayMs();
  IsRemoveTarget = table.IsRemoveTarget();
  Items = ReadTexts(table.Items());
}

Offset<FbsData::ScenarioGambitSceneFBSData> ScenarioGambitSceneData::ExportFBS(FlatBufferBuilder& builder) const {
  const auto next = builder.CreateVectorOfStrings(NextNodes), items = builder.CreateVectorOfStrings(Items);
  const auto behavior = WriteFlatText(builder, Behavior), type = WriteFlatText(builder, Type);
  const auto code = WriteFlatText(builder, Code), skin = WriteFlatText(builder, Skin);
  const auto message = WriteFlatText(builder, Message), action = WriteFlatText(builder, ActionCode);
  const auto expression = WriteFlatText(builder, ExpressionCode), color = WriteFlatText(builder, Color);
  const auto name = WriteFlatText(builder, DisplayName);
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
  Id = FlatTextOrEmpty(table.Id());
  Type = FlatTextOrEmpty(table.Type());
  AreaCode = FlatTextOrEmpty(table.AreaCode());
  Title = FlatTextOrEmpty(table.Title());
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
