#pragma once
#include "engine/media/page/PageView.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Web page in front of everything else, with a close button. Sends credentials only to the hosts for which they are
/// meant.
class YRWebView final : public BaseUIComponent {
 public:
  Callback<void()> SuccessMolnAuth, FailMolnAuth;  // called with the result of a login

  /// Returns whether this is the address of a web page.
  static bool IsPage(std::string_view uri) { return uri.starts_with("https://") || uri.starts_with("http://"); }
  void ShowPage(const std::string& uri);
  /// Shows the login page of the account service, with the headers that have been added.
  void ShowZamuLoginPage();
  /// Adds a header for the host that is shown next. Without a value, removes it.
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
  Node& ShowDialog(const std::string& text, bool mayRefuse);
  void ShowChoiceList(const std::vector<WebPage::Choice>& choices);

  WeakRef<PageView> _browser;
  WeakRef<YRThickButton> _closeButton;
  WeakRef<Node> _choices;
};

}  // namespace Halvo
