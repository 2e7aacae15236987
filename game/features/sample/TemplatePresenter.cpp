#include "game/features/sample/TemplatePresenter.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/Logger.h"
#include "game/core/services/TextureUtility.h"
#include "game/core/services/URLConfiguration.h"
#include "game/protocol/commands/Gardening.h"

namespace Halvo {

void TemplatePresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("Test", *this, &TemplatePresenter::Test);
  methods.Add("SendSamples", *this, &TemplatePresenter::SendSamples);
}

void TemplatePresenter::OnInitialize() {
  _view->Initialize(SceneName());
  _model = std::make_unique<TemplateModel>();
  _model->ClickCounter.Subscribe(*this, [this](int count) {
    if (count > 3) _view->SetText(count);
  });
  const auto adds = [this](int number) {
    return [this, number] { _model->ClickCounter.Set(_model->ClickCounter.Get() + number); };
  };
  for (auto& button : {_view->PlusOneButton, _view->PlusThreeButton, _view->PlusFiveButton})
    button->TakesDoubleClicks = true;
  _view->PlusOneButton->OnClick(adds(1));
  _view->PlusThreeButton->OnClick(adds(3));
  _view->PlusFiveButton->OnClick(adds(5));

  if (const WeakRef<ITextureLoader> loader = _view->Loader()) {
    constexpr int CELL = 112;
    TextureUtility::SplitSpriteSheet(*this, *loader, URLConfiguration::ContentRoot() + "make/nose.png", CELL, CELL,
                                     [this](const std::vector<SpriteRef>& sprites) { _view->SetSprites(sprites); });
  }
  Pipe(ProjectScene::Parse("Template"), "Test", OrderedMap<CallValue>{{"message", std::string("テスト")}});
}

void TemplatePresenter::Close() {
  BasePresenter::Close();
  _view->Host().Destroy();
  _model.reset();
}

void TemplatePresenter::Test(const OrderedMap<CallValue>& data) {
  if (const CallValue* const message = data.Find("message")) Log::Debug(message->Text());
}

void TemplatePresenter::SendSamples() {
  using Json = TobuKit::Serialization::Json;
  const auto tell = [](const char* command) { return [command](auto&) { Log::Debug(command, " was answered"); }; };
  // A command by its name, with any arguments.
  const auto enter = std::make_shared<NamedCommand>(
      "area.enter",
      NamedCommand::Arguments{{"string", "age"},
                              {"int", 10},
                              {"double", 0.123},
                              {"bool", true},
                              {"array", Json::List{Json::Map{{"x", 1}, {"y", 2}}, Json::Map{{"x", 3}, {"y", 4}}}}});
  enter->OnExecuteCallback = {*this, tell("area.enter")};
  Main().ExecuteCommand(enter);

  // A command with a struct of its own has checked arguments and a typed reply.
  SoilPlantCommand plant;
  plant.Code = "hogehoge";
  plant.Grids = {{4, 5, 0}, {6, 7, 0}};
  Send(plant, {*this, tell("soil.plant")});
}

void TemplatePresenter::LogSample() {
  Log::Debug("debug");
  Log::Info("info");
  Log::Warning("warning");
  Log::Error("error");
}

REGISTER_COMPONENT(TemplatePresenter);

}  // namespace Halvo
