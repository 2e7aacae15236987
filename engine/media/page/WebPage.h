#pragma once
// Web pages inside the game, drawn off screen.
#include <memory>
#include <string>

#include "engine/async/Event.h"
#include "engine/base/Geometry.h"
#include "engine/data/Picture.h"

namespace Engine {

/// One page, with a browser behind it whose processes end with it. It may be destroyed by its own listeners.
/// Places are pixels of the frame, from its lower left corner.
class WebPage {
 public:
  enum class Key { Enter, Backspace, Delete, Tab, Escape, Left, Right, Up, Down, Home, End };

  WebPage(int width, int height);
  ~WebPage();

  /// Only addresses that begin with http: or https: are opened. Others, also those of links, are Refused.
  void Load(const std::string& address);
  /// Goes with all requests to the host that is loaded next, and to no other. Replaces the one of the same name.
  /// Throws std::invalid_argument if it can't be sent.
  void SetHeader(const std::string& name, const std::string& value);
  void RemoveHeader(const std::string& name);
  void SetUserAgent(const std::string& name);

  void SetSize(int width, int height);
  void Press(int finger, Vec2 at);
  void Move(int finger, Vec2 at);
  void Release(int finger, Vec2 at);
  void Type(const std::string& text);
  void Type(Key key);

  /// The newest one. Empty until there is one.
  const Picture& Frame() const;
  Event<> Drawn;

  Event<int, std::string> Finished;  // status, address
  Event<int, std::string> Failed;    // code, reason
  Event<std::string> Refused;        // address

  /// Where cookies and what else pages store are kept. Else they last as long as a page is open.
  static void KeepIn(const std::string& folder);
  /// Those of all pages.
  static void ClearCookies();

 private:
  class Browser;
  std::unique_ptr<Browser> _browser;
};

}  // namespace Engine
