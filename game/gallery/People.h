#pragma once
// Players' avatars for pages of the gallery.
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "game/avatar/AvatarView.h"

namespace Gallery {

using namespace Engine;

/// Makes avatars load from the build's files for the content host, so that the pages need no server.
void UseLocalContent();

/// Creates avatar data for pages that show the player.
std::shared_ptr<Halvo::AvatarData> MakeAvatarData(std::string code);

/// Base of avatars on a page that react to buttons.
class Figure : public Component {
 public:
  virtual void Perform(const std::string& what) = 0;
};

/// Avatar with the look that the layout describes, or a random one.
class Person final : public Figure {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    field("wears", _items, Optional);
    field("parts", _parts, Optional);
    field("colours", _colours, Optional);
    field("facing", _facing, Optional);
    field("does", _action, Optional);
    field("size", _size, Optional);
    field("anyone", _isRandom, Optional);
  }
  void OnStart() override;

  /// `what`: an action, "turn", "sit", "stand", "walk", "run" or "talk"; "change" creates another random look.
  void Perform(const std::string& what) override;
  bool IsWearing(const std::string& item) const;
  /// Puts the item on, or takes it off.
  void ToggleItem(const std::string& item);

 private:
  void ChooseRandomLook();
  Task<> Dress();

  std::vector<std::string> _items;
  std::vector<int> _parts;    // face, eyes, eyebrows, nose, mouth, front hair, back hair, beard, marks on the skin
  std::vector<int> _colours;  // skin, hair, eyes, lips, cheeks
  int _facing = 0;
  std::string _action = "stand";
  float _size = 100;
  bool _isRandom = false;
  std::shared_ptr<Halvo::AvatarData> _data;
  WeakRef<Halvo::AvatarView> _view;
  ScopedSubscription _dressing;
};

/// Makes avatars perform an action when the node's button is tapped.
class Tell final : public Component {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    field("who", _who);
    field("to", _what);
  }
  void OnWake() override;

 private:
  std::vector<WeakRef<Figure>> _who;
  std::string _what;
};

struct Wearable {
  std::string Title, Code;
  void Describe(auto& field) {
    field("title", Title);
    field("code", Code);
  }
};

/// List with a row for each item that an avatar can try on.
class Wardrobe final : public Component {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    field("who", _who);
    field("row", _row);
    field("things", _things);
  }
  void OnWake() override;
  void OnUpdate(float) override;

 private:
  WeakRef<Person> _who;
  WeakRef<Node> _row;
  std::vector<Wearable> _things;
  std::vector<WeakRef<Image>> _rows;
};

}  // namespace Gallery
