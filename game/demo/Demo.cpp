#include "engine/base/Format.h"
#include "engine/scene/Kinds.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Group.h"
#include "engine/ui/Input.h"
#include "game/core/services/SoundManager.h"
#include "game/demo/Garden.h"
#include "game/demo/Visit.h"
#include "game/framework/BaseView.h"
#include "game/framework/MainPresenterMock.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/YRWindow.h"

namespace Demo {

const ProjectScene &BOARD = ProjectScene::Parse("DemoBoard"), &PANEL = ProjectScene::Parse("DemoPanel");

/// Stands in for the root presenter: the garden, behind all other scenes.
class MainScene final : public MainPresenterMock {
 public:
  void OnInitialize() override {
    ResolutionSettings::Initialize();
    SoundManager::Instance().Initialize();
    _view->Initialize(SceneName());
    SoundManager::Instance().ChangeAndPlayBgm(SoundBgmConstant::SoundSorceBgmUser, false);

    _board->OnClick([this] { PipeWakeIfNotRunning(BOARD, "Greet", "いらっしゃい！"); });
    _menu->OnClick([this] { OpenScene(PANEL, false); });
    _water->OnClick([this] { _garden->Water(); });
    _visit->Arrived.Subscribe(*this, [this](const Visit::Player& player) {
      _name->SetText(player.Name + "の にわ");
      _news->Hide();
      _owned = player.Coins;
      ShowCoins();
    });
    _visit->Lost.Subscribe(*this, [this](const std::string& news) {
      _news->SetText(news);
      _news->Show();
    });
    _garden->Picked.Subscribe(*this, [this](int coins) {
      _picked += coins;
      ShowCoins();
      Motion::Complete(_coins->Host(), Channel::Scale);
      Motion::Punch(_coins->Host(), {0.2f, 0.2f}, 0.4f, 5);
    });
  }

  void Describe(auto& field) {
    field("view", _view);
    field("garden", _garden);
    field("board", _board);
    field("menu", _menu);
    field("water", _water);
    field("coins", _coins);
    field("visit", _visit);
    field("name", _name);
    field("news", _news);
  }

 private:
  void ShowCoins() { _coins->SetText(Format::N0(_owned + _picked)); }

  Ref<BaseView> _view;
  Ref<Garden> _garden;
  Ref<YRThickButton> _board, _menu, _water;
  Ref<YRText> _coins, _name, _news;
  Ref<Visit> _visit;
  int64_t _owned = 0, _picked = 0;  // the server knows nothing of those picked here
};

/// A window over the other scenes, which dim and wait until it is closed.
class WindowScene : public BasePresenter {
 public:
  void OnInitialize() override {
    _view->Initialize(SceneName());
    _window->Initialize();
    _window->OnCloseAction = [this] { Leave(); };
    Input::Back().Subscribe(*this, [this] {
      if (Scenes::All().back()->Name == SceneName()) Leave();
    });
    const auto& motion = MotionParameter::Instance();
    _paper->Host().SetScale({0.7f, 0.7f});
    Motion::Scale(_paper->Host(), {1, 1}, motion.UIPanelShowDuration).With(motion.UIShowZoomEase);
    Appear(0, 1, motion.UIBtnOverDuration);
  }

  void Describe(auto& field) {
    field("view", _view);
    field("paper", _paper);
    field("window", _window);
  }

 private:
  void Leave() {
    const auto& motion = MotionParameter::Instance();
    Motion::Kill(_paper->Host());  // it may still be opening
    Motion::Scale(_paper->Host(), {0.85f, 0.85f}, motion.UIHideDuration).With(motion.UIHideEase);
    Appear(_paper->Alpha, 0, motion.UIHideDuration).OnEnd([this] {
      Main().CloseScene(ProjectScene::Parse(SceneName()));
    });
  }

  /// The window, and the dim behind it.
  Tween Appear(float from, float to, float seconds) {
    const auto show = [this](float alpha) {
      _paper->Alpha = alpha;
      LockLocalScreen(0, 0.45f * alpha);
    };
    show(from);
    Motion::Kill(*this);
    return Motion::Number(*this, from, to, seconds, show);
  }

  Ref<BaseView> _view;
  Ref<Group> _paper;
  Ref<YRWindow> _window;
};

/// News on paper.
class BoardScene final : public WindowScene {
 public:
  std::string SceneName() const override { return BOARD.ToString(); }
  void OnInitialize() override {
    WindowScene::OnInitialize();
    _settings->OnClick([this] { PipeWakeIfNotRunning(PANEL, "IsOpen"); });
  }
  void Greet(std::string words) { _greeting->SetText(std::move(words)); }

  void Publish(Calls& calls) override {
    WindowScene::Publish(calls);
    calls.Add("Greet", *this, &BoardScene::Greet);
  }
  void Describe(auto& field) {
    WindowScene::Describe(field);
    field("greeting", _greeting);
    field("settings", _settings);
  }

 private:
  Ref<YRText> _greeting;
  Ref<YRThickButton> _settings;
};

/// Sound on and off, and a choice of music.
class PanelScene final : public WindowScene {
 public:
  std::string SceneName() const override { return PANEL.ToString(); }
  void OnInitialize() override {
    WindowScene::OnInitialize();
    auto& sound = SoundManager::Instance();
    Prepare(*_music, !sound.IsMuteBgm, [](bool on) { SoundManager::Instance().SetMuteBgm(!on); });
    Prepare(*_effects, !sound.IsMuteSe, [](bool on) { SoundManager::Instance().SetMuteSe(!on); });
    for (size_t i = 0; i < _songs.size(); ++i) {
      _songs[i]->OnClick([this, i] {
        SoundManager::Instance().ChangeAndPlayBgm(std::string(SONGS.at(i)), true);
        Mark(SONGS[i]);
      });
    }
    if (const auto& clip = sound.NowAudioSource().Clip()) Mark(clip->Name);
  }
  void Describe(auto& field) {
    WindowScene::Describe(field);
    field("music", _music);
    field("effects", _effects);
    field("songs", _songs);
  }

 private:
  static void Prepare(YRCheckBox& box, bool on, Callback<void(bool)> change) {
    on ? box.Select() : box.Unselect();
    box.OnClick([&box, change] { change(box.IsSelected()); });
  }

  void Mark(std::string_view song) {
    for (size_t i = 0; i < _songs.size(); ++i) {
      _songs[i]->SetEnableFaceColor(
          Colour::Rgb(ToUInt(SONGS.at(i) == song ? YRColor::YellowFFDF5C : YRColor::WhiteFFFFFF)));
      _songs[i]->ApplyEnableColor();
    }
  }

  static constexpr std::array<std::string_view, 3> SONGS{SoundBgmConstant::SoundSorceBgmUser,
                                                         SoundBgmConstant::SoundSorceBgmTown,
                                                         SoundBgmConstant::SoundSorceBgmObservatory};
  Ref<YRCheckBox> _music, _effects;
  std::vector<Ref<YRThickButton>> _songs;
};

using Garden = ::Demo::Garden;
LAYOUT_KIND_AS(Garden, "DemoGarden");
LAYOUT_KIND_AS(MainScene, "DemoMain");
LAYOUT_KIND_AS(Visit, "DemoVisit");
LAYOUT_KIND_AS(BoardScene, "DemoBoard");
LAYOUT_KIND_AS(PanelScene, "DemoPanel");

}  // namespace Demo
