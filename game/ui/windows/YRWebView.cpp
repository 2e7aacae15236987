#include "game/ui/windows/YRWebView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/Logger.h"
#include "game/core/services/URLConfiguration.h"
#include "game/core/services/UserSettings.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/UIComponentFactory.h"
#include "game/ui/toolkit/YRPulldown.h"
#include "game/ui/windows/YRConfirmWindow.h"

namespace Halvo {
namespace {

std::string LoginPage(std::string_view name) {
  return StringUtility::join("https://", URLConfiguration::APIUrl(), "/zamu/", name);
}

/// Returns whether the address uses HTTPS and is on this host.
bool IsHttpsAt(std::string_view uri, std::string_view host) {
  constexpr std::string_view SCHEME = "https://";
  if (host.empty() || !uri.starts_with(SCHEME)) return false;
  uri.remove_prefix(SCHEME.size());
  return uri.substr(0, uri.find_first_of("/?#\\")) == host;
}

}  // namespace

/// List with the options of a select field on a web page. A touch outside keeps the selection.
class PageChoices final : public BaseUIComponent {
 public:
  void Show(const std::vector<WebPage::Choice>& choices, const std::function<void(int)>& choose) {
    auto style = std::make_shared<VerticalLayoutStyle>();
    style->Width = _entry->Width();
    _list->Initialize(std::move(style));
    for (const auto& [name, place, chosen] : choices) {
      auto& entry = Clone(*_entry);
      entry.SetText(Text::Escape(name));
      entry.OnClick({*this, [choose, place] { choose(place); }});
      entry.Show();
      _list->Add(entry);
      chosen ? entry.Select() : entry.Unselect();
    }
    _list->Refresh();
    _scroll->SetViewportSize(_list->Width(), _list->Height(), true);
    _shade->OnTappedHandler = {*this, [choose] { choose(-1); }};
  }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _shade, _scroll, _list, _entry);
  }

 private:
  WeakRef<InteractiveUIComponent> _shade;
  WeakRef<YRScroll> _scroll;
  WeakRef<YRVerticalLayout> _list;
  WeakRef<YRPulldownChild> _entry;
};

void YRWebView::OnWake() {
  BaseUIComponent::OnWake();
  _closeButton->SetPosition(-4 - ViewConfiguration::SafeAreaRight(), _closeButton->Y());
  _closeButton->OnClick([this] { Host().Destroy(); });
  AnchoredRect& place = _browser->Host().Rectangle();  // text below a notch couldn't be read
  place.SetOffsets(place.OffsetMin() + Vec2(ViewConfiguration::SafeAreaLeft(), 0),
                   place.OffsetMax() - Vec2(ViewConfiguration::SafeAreaRight(), 0));
  _browser->MakeDialog = [this](const std::string& text, bool mayRefuse) -> Node& {
    return ShowDialog(text, mayRefuse);
  };
  WebPage& page = _browser->Page;
  page.ShowChoices = [this](const std::vector<WebPage::Choice>& choices) { ShowChoiceList(choices); };
  page.Finished.Subscribe(*this, [this](int, const std::string& address) { OnFinished(address); });
  page.Failed.Subscribe(*this, [](int code, const std::string& why) {
    constexpr int CANCELLED = -999, REPLACED = 102;
    if (code != CANCELLED && code != REPLACED) Log::Error(code, " : ", why);
  });
  page.Refused.Subscribe(*this,
                         [](const std::string&) { Log::Error("a page linked to something that is not a web page"); });
}

void YRWebView::ShowPage(const std::string& uri) {
  if (IsHttpsAt(uri, UserSettings::Host)) AddCustomHeader("X-Session-ID", UserSettings::SessionID);
  else AddCustomHeader("X-Session-ID", {});
  _browser->Page.Load(uri);
}

void YRWebView::ShowZamuLoginPage() { ShowPage(LoginPage("connect")); }

void YRWebView::AddCustomHeader(const std::string& key, const std::optional<std::string>& value) {
  if (value) _browser->Page.SetHeader(key, *value);
  else _browser->Page.RemoveHeader(key);
}

/// Logs the address without query and fragment, which may contain login codes.
void YRWebView::OnFinished(const std::string& address) {
  Log::Debug(address.substr(0, address.find_first_of("?#")));
  if (address == LoginPage("success")) return SuccessMolnAuth();
  if (address != LoginPage("failure")) return;
  Log::Error("moln auth fail.");
  FailMolnAuth();
}

/// Shows a dialog of the web page in a window of the game, in front of the page only.
Node& YRWebView::ShowDialog(const std::string& text, bool mayRefuse) {
  auto& window = UIComponentFactory::Make<YRConfirmWindow>(mayRefuse ? "ui/PageQuestion" : "ui/PageNotice");
  window.Initialize();
  window.SetText(Text::Escape(text));
  const auto answer = [this, &window](bool yes) {
    window.Host().Destroy();
    _browser->Page.AnswerDialog(yes);
  };
  window.OnExcute = [answer] { answer(true); };
  window.OnCancel = [answer] { answer(false); };
  window.Host().SetParent(&_browser->Host());
  return window.Host();
}

void YRWebView::ShowChoiceList(const std::vector<WebPage::Choice>& choices) {
  if (_choices) _choices->Destroy();
  auto& list = UIComponentFactory::Make<PageChoices>("ui/PageChoices");
  _choices = list.Host();
  list.Host().SetParent(&_browser->Host());
  list.Show(choices, [this](int place) {
    _choices->Destroy();
    _browser->Page.Choose(place);
  });
}

REGISTER_COMPONENT(PageChoices);
REGISTER_COMPONENT(YRWebView);

}  // namespace Halvo
