#pragma once
#include "engine/media/page/PageView.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// A web page over everything, with a button that closes it. Credentials go only to the hosts that they are for.
class YRWebView final : public BaseUIComponent {
 public:
  Callback<void()> SuccessMolnAuth, FailMolnAuth;  // how a login has ended

  /// Whether it is an address of the web.
  static bool IsPage(std::string_view uri) { return uri.starts_with("https://") || uri.starts_with("http://"); }
  void ShowPage(const std::string& uri);
  /// Where players log in to the account service. What is added to the page before goes along.
  void ShowZamuLoginPage();
  /// For the host that is shown next. None removes it.
  void AddCustomHeader(const std::string& key, const std::optional<std::string>& value);
  void SetUserAgent(const std::string& agent) { _browser->Page.SetUserAgent(agent); }

  void OnWake() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    field("browser", _browser);
    field("closeButton", _closeButton);
  }

 private:
  void OnFinished(const std::string& address);
  Node& Ask(const std::string& text, bool mayRefuse);
  void Offer(const std::vector<WebPage::Choice>& choices);

  WeakRef<PageView> _browser;
  WeakRef<YRThickButton> _closeButton;
  WeakRef<Node> _offer;
};

}  // namespace Halvo
