#include "engine/scene/ComponentRegistry.h"
#include "game/features/sample/AlmanacView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/ModalOpener.h"
#include "game/framework/PagedSource.h"

namespace Halvo {

/// A typical screen, to be copied: a window with a list that is loaded page by page, and a command that is sent when an
/// item is tapped. It lists the player's bag, and a tap uses an item. The server's side is sandbox/commands/Items.cpp.
/// The screen can't be reached in the game:
///
///   ./run --stage all --call Almanac.Open
class AlmanacPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "Almanac"; }
  void OnInitialize() override;
  void Publish(MethodTable& methods) override;
  void Open();

  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  Task<> Use(std::string code);

  WeakRef<AlmanacView> _view;
  PagedSource<UserItemListData> _source{*this, 30};
  TaskHandle _using;  // request to use an item; only one runs at a time
  ScreenLock _below;  // locks everything behind the window
};

/// Methods that other scenes can call: PipeWakeIfNotRunning(ProjectScene::Parse("Almanac"), "Open"). "AskAnew" is
/// called for all open scenes after an answer was lost, since the server's data may have changed.
void AlmanacPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("Open", *this, &AlmanacPresenter::Open);
  methods.Add("AskAnew", [this] { _source.Refresh(); });
}

void AlmanacPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  _view->Window().OnCloseAction = [this] { Main().CloseScene(ProjectScene::Parse(SceneName())); };
  auto& list = _view->List();
  list.OnNearEnd = [this] { _source.More(); };
  list.OnTouch = [this](const auto& thing) {
    if (!_using.Active()) _using = Start(*this, Use(thing->Code));
  };
  _source.OnPage = [&list](const auto& page) { list.Add(page->List, page->Page, page->Size, page->Total); };
}

void AlmanacPresenter::Open() {
  constexpr int LOCK = 0;  // index of the layout's first canvas
  _below = ScreenLock({SceneName(), LOCK}, ModalOpener::DIM);
  _source.Open(
      [this](int page, int size) { return Send(UserItemListCommand{.Type = "all", .Page = page, .Size = size}); });
}

/// Uses an item. `Send` throws if the server refuses; since nothing catches that here, the player reads the reason.
Task<> AlmanacPresenter::Use(std::string code) {
  co_await Send(UserItemUseCommand{.Code = code});
  _source.Refresh();
}

REGISTER_COMPONENT(AlmanacPresenter);

}  // namespace Halvo
