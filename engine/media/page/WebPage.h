#pragma once
// Web pages inside the game, drawn off screen.
#include <memory>
#include <string>
#include <vector>

#include "engine/async/Event.h"
#include "engine/base/Geometry.h"
#include "engine/data/Picture.h"

namespace Engine {

/// One page. A browser stands behind it from the first Load on; its processes end with the page, or when it is closed.
/// It may be destroyed by its own listeners. Places are units of the page, from its lower left corner.
class WebPage {
 public:
  enum class Key { Enter, Backspace, Delete, Tab, Escape, Left, Right, Up, Down, Home, End, PageUp, PageDown };

  explicit WebPage(int width = 568, int height = 320);
  ~WebPage();

  /// What keeps pages from being shown here. Empty: nothing. Else all loading fails.
  static std::string UnavailableReason();

  /// Only addresses that begin with http: or https: are opened. Others, also those of links, are Refused.
  void Load(const std::string& address);
  /// HTML that the program brings itself, as if it came from that address.
  void LoadText(const std::string& html, const std::string& address = "about:blank");
  /// What was loaded last, if anything was.
  void Reload();
  void Close();
  bool IsOpen() const { return _browser != nullptr; }

  /// Goes with all requests to the host that is loaded next, and to no other. Replaces the one of the same name.
  /// Throws std::invalid_argument if it can't be sent.
  void SetHeader(const std::string& name, const std::string& value);
  void RemoveHeader(const std::string& name);
  void SetUserAgent(const std::string& name);

  /// The frame has so many pixels for each unit.
  void SetSize(int width, int height, float density = 1);
  void Press(int finger, Vec2 at);
  void Move(int finger, Vec2 at);
  void Release(int finger, Vec2 at);
  void Wheel(Vec2 at, float notches);  // away from the player
  void Type(const std::string& text);
  void Type(Key key);
  /// What an input method has not decided on yet. Typing replaces it.
  void Compose(const std::string& text);

  /// The newest one. Empty until there is one.
  const Picture& Frame() const { return _frame; }
  Event<> Drawn;
  /// Whether it shows something of what was loaded. Before that it is blank.
  bool HasContent() const { return _begun; }

  Event<int, std::string> Finished;  // status, address
  Event<int, std::string> Failed;    // code, reason
  Event<std::string> Refused;        // address
  /// What it says, and whether "no" is an answer too. It stands still until somebody gives one.
  Event<std::string, bool> DialogOpened;
  void AnswerDialog(bool yes);
  struct Choice {
    std::string Name;
    int Place;
    bool Chosen;
  };
  /// Shows what a list on the page offers. Without this each touch goes on to the next one.
  std::function<void(const std::vector<Choice>&)> ShowChoices;
  /// Ends the offer. Below 0 the list stays as it was.
  void Choose(int place);
  Event<bool> TextFieldFocused;  // whether there is a field now that takes what is typed

  /// Where cookies and what else pages store are kept. Else they last as long as a page is open.
  static void SetStorageFolder(const std::string& folder);
  /// Those of all pages.
  static void ClearCookies();

 private:
  class Browser;
  struct Header {
    std::string name, value, origin;  // the origin is empty until something is loaded
  };
  Browser* Open();
  void Lose();

  int _width, _height;
  float _density = 1;
  std::string _agent, _address, _html;
  std::vector<Header> _headers;
  Picture _frame;
  bool _begun = false;
  std::unique_ptr<Browser> _browser;
  Owner _life;
};

}  // namespace Engine
