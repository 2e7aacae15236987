#pragma once
#include "engine/media/page/WebPage.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Input.h"
#include "engine/ui/Pointer.h"

namespace Engine {

class ComponentRegistry;

/// Shows a web page in its rectangle, at one page unit per canvas unit. Touches and the mouse wheel go to the page, and
/// after a touch the keyboard does, too.
///
/// If it is hidden for some time, its browser is closed. When it is shown again, the page is loaded anew.
class PageView final : public Graphic, public PointerListener, public TextInputListener {
 public:
  WebPage Page;
  /// Creates a window for an alert or a question of the page. The window has to call Page.AnswerDialog() and then
  /// destroy itself. If this isn't set, a plain window is used.
  std::function<Node&(const std::string& text, bool mayRefuse)> MakeDialog;

  void Describe(auto& field) { Graphic::Describe(field); }
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnLateUpdate(float) override;
  void Paint(Painter& painter, const Brush& brush) override;

  unsigned HandledEvents() const override { return Down | Up | Drag | PointerListener::Wheel; }
  void OnDown(const Pointer& pointer) override;
  void OnUp(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;
  void OnWheel(const Pointer& pointer, float notches) override;

  void OnKey(const InputEvent& key) override;
  void OnText(const std::string& typed) override;
  void OnCompose(const InputEvent& word) override;
  void OnFocusLost(bool cancelled) override;

 private:
  struct Format {
    int width = 0, height = 0;  // in units
    float density = 1;
    bool Near(const Format& other) const;
  };
  void Fit();
  Vec2 ToPage(const Pointer& pointer) const;
  void UpdateKeyboard();
  void OnFailed(const std::string& why);
  void Notify(std::string text);
  void Ask(const std::string& text, bool mayRefuse);

  TextureRef _frame = std::make_shared<Texture>();
  Sprite _seen{.Source = _frame};
  Format _format, _wanted;
  bool _hasTextField = false;
  std::string _composing;
  Vec2 _touched;
  WeakRef<Node> _notice;  // shown while there is no page to see
  WeakRef<Node> _dialog;
  ScopedSubscription _end;
};

void RegisterPageTypes(ComponentRegistry& kinds);

}  // namespace Engine
