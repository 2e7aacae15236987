#include "engine/scene/ComponentRegistry.h"
#include "game/features/sample/AlmanacView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/ModalOpener.h"
#include "game/framework/PagedSource.h"

namespace Halvo {

/// A screen as most are made, to be copied: a window with a list that comes page by page, and something that the server
/// is asked for when one of the things is touched. It shows the player's bag, and a touch uses something up. The
/// answers stand in sandbox/commands/Items.cpp. No way in the game leads here:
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
  TaskHandle _using;  // one thing at a time
  ScreenLock _below;  // what lies behind the window can't be touched
};

/// What others may call by its name: PipeWakeIfNotRunning(ProjectScene::Parse("Almanac"), "Open"). "AskAnew" comes to
/// all scenes after an answer was lost: what it was about may be done or not.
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
  constexpr int LOCK = 0;  // the first canvas of the layout
  _below = ScreenLock({SceneName(), LOCK}, ModalOpener::DIM);
  _source.Open(
      [this](int page, int size) { return Send(UserItemListCommand{.Type = "all", .Page = page, .Size = size}); });
}

/// If the server refuses, `Send` throws. Nobody catches it here, so the player reads why.
Task<> AlmanacPresenter::Use(std::string code) {
  co_await Send(UserItemUseCommand{.Code = code});
  _source.Refresh();
}

REGISTER_COMPONENT(AlmanacPresenter);

}  // namespace Halvo
