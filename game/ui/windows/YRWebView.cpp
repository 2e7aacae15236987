#include "game/ui/windows/YRWebView.h"

#include "engine/scene/Kinds.h"
#include "game/core/services/Log.h"
#include "game/core/services/URLConfiguration.h"
#include "game/core/services/UserSettings.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {
namespace {

std::string LoginPage(std::string_view name) {
  return StringUtility::join("https://", URLConfiguration::APIUrl(), "/zamu/", name);
}

/// The page lies on this host, and nobody can listen on the way there.
bool IsSecretlyAt(std::string_view uri, std::string_view host) {
  constexpr std::string_view SCHEME = "https://";
  if (host.empty() || !uri.starts_with(SCHEME)) return false;
  uri.remove_prefix(SCHEME.size());
  return uri.substr(0, uri.find_first_of("/?#\\")) == host;
}

}  // namespace

void YRWebView::OnWake() {
  BaseUIComponent::OnWake();
  _closeButton->SetPosition(-4 - ViewConfiguration::SafeAreaRight(), _closeButton->Y());
  _closeButton->OnClick([this] { Host().Destroy(); });
  WebPage& page = _browser->Page;
  page.Finished.Subscribe(*this, [this](int, const std::string& address) { OnFinished(address); });
  page.Failed.Subscribe(*this, [](int code, const std::string& why) {
    constexpr int CANCELLED = -999, REPLACED = 102;
    if (code != CANCELLED && code != REPLACED) Log::Error(code, " : ", why);
  });
  page.Refused.Subscribe(*this, [](const std::string&) { Log::Error("a page led to something that is no page"); });
}

void YRWebView::ShowPage(const std::string& uri) {
  if (IsSecretlyAt(uri, UserSettings::Host)) AddCustomHeader("X-Session-ID", UserSettings::SessionID);
  else AddCustomHeader("X-Session-ID", {});
  _browser->Page.Load(uri);
}

void YRWebView::ShowZamuLoginPage() { ShowPage(LoginPage("connect")); }

void YRWebView::AddCustomHeader(const std::string& key, const std::optional<std::string>& value) {
  if (value) _browser->Page.SetHeader(key, *value);
  else _browser->Page.RemoveHeader(key);
}

/// What follows the path may be a code that opens the account.
void YRWebView::OnFinished(const std::string& address) {
  Log::Debug(address.substr(0, address.find_first_of("?#")));
  if (address == LoginPage("success")) return SuccessMolnAuth();
  if (address != LoginPage("failure")) return;
  Log::Error("moln auth fail.");
  FailMolnAuth();
}

LAYOUT_KIND(YRWebView);

}  // namespace Halvo
