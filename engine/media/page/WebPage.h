#pragma once
// Web pages within the game, drawn off screen.
#include <memory>
#include <string>
#include <vector>

#include "engine/async/Event.h"
#include "engine/base/Geometry.h"
#include "engine/data/Picture.h"

namespace Engine {

/// A web page. Its browser processes start with the first Load(), and end when the page is closed or destroyed. Its own
/// listeners may destroy it. Positions are in units of the page, from its lower left corner.
class WebPage {
 public:
  enum class Key { Enter, Backspace, Delete, Tab, Escape, Left, Right, Up, Down, Home, End, PageUp, PageDown };

  explicit WebPage(int width = 568, int height = 320);
  ~WebPage();

  /// Returns why web pages can't be shown on this system, in which case all loading fails. Empty if they can.
  static std::string UnavailableReason();

  /// Opens an http or https address. For all other addresses, including those of links, `Refused` is raised instead.
  void Load(const std::string& address);
  /// Shows `html` as if it came from `address`.
  void LoadText(const std::string& html, const std::string& address = "about:blank");
  /// Loads the last page again, if there was one.
  void Reload();
  void Close();
  bool IsOpen() const { return _browser != nullptr; }

  /// Adds a header to all requests to the host that is loaded next, but to no other host. Replaces a header of the same
  /// name. Throws std::invalid_argument if the header isn't valid.
  void SetHeader(const std::string& name, const std::string& value);
  void RemoveHeader(const std::string& name);
  void SetUserAgent(const std::string& name);

  /// `density`: pixels of the frame per unit.
  void SetSize(int width, int height, float density = 1);
  void Press(int finger, Vec2 at);
  void Move(int finger, Vec2 at);
  void Release(int finger, Vec2 at);
  void Wheel(Vec2 at, float notches);  // positive: away from the player
  void Type(const std::string& text);
  void Type(Key key);
  /// Shows text that an input method is still composing. Type() replaces it.
  void Compose(const std::string& text);

  /// Returns the latest picture of the page, or an empty one.
  const Picture& Frame() const { return _frame; }
  Event<> Drawn;
  /// Returns whether any part of the page can be seen. Before that its frames are blank.
  bool HasContent() const { return _hasContent; }

  Event<int, std::string> Finished;  // HTTP status, address
  Event<int, std::string> Failed;    // error code, reason
  Event<std::string> Refused;        // address
  /// Raised with the text of an alert or a question; true if the player may refuse. The page waits until AnswerDialog()
  /// is called.
  Event<std::string, bool> DialogOpened;
  void AnswerDialog(bool yes);
  struct Choice {
    std::string Name;
    int Place;
    bool Chosen;
  };
  /// Called to show the options of a drop-down list. If it isn't set, each touch selects the next option.
  std::function<void(const std::vector<Choice>&)> ShowChoices;
  /// Selects an option and closes the list. A negative index leaves the selection unchanged.
  void Choose(int place);
  Event<bool> TextFieldFocused;  // whether a text field has the focus now

  /// Sets the folder for cookies and other data of pages. Without it, they last only while a page is open.
  static void SetStorageFolder(const std::string& folder);
  /// Deletes the cookies of all pages.
  static void ClearCookies();

 private:
  class Browser;
  struct Header {
    std::string name, value, origin;  // `origin` is empty until something is loaded
  };
  Browser* Open();
  void ForgetPicture();

  int _width, _height;
  float _density = 1;
  std::string _agent, _address, _html;
  std::vector<Header> _headers;
  Picture _frame;
  bool _hasContent = false;
  std::unique_ptr<Browser> _browser;
  Owner _life;
};

}  // namespace Engine
