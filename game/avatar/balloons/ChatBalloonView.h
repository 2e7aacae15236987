#pragma once
#include "engine/render/text/WorldText.h"
#include "game/avatar/balloons/FloatingBalloon.h"

namespace Halvo {

/// One chat message above an avatar.
class ChatBalloonView final : public Component {
 public:
  /// Shows `text` and calls `complete` 8 seconds later.
  void SetText(const std::string& text, Callback<void(ChatBalloonView&)> complete);
  void SetShowArrow(bool isShow) { _arrow->Host().SetActive(isShow); }
  void SetSortingOrder(int order);
  void SetSortingLayer(const std::string& layer);

  /// Position of an avatar's messages on the screen.
  struct StackPlacement {
    Vec3 List, Head;                // stack of messages and head of the avatar, in world units
    Vec2 Screen;                    // position of the stack in pixels
    float LeftMargin, RightMargin;  // distances from the stack to the screen's edges
    float Unit;                     // height of a message in pixels
    float Scale;
  };
  void UpdatePosition(int balloonNo, const StackPlacement& placement);
  /// Returns the width of the message relative to its height.
  float Length() const;

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _background, _arrow, _talkText);
  }

 private:
  WeakRef<SpriteRenderer> _background, _arrow;
  WeakRef<WorldText> _talkText;
  Vec2 _size;
  ScopedSubscription _disposer;
};

/// The last three chat messages of an avatar. The newest is at the bottom, with an arrow. If messages of several
/// avatars would overlap, later speakers move up.
class ChatBalloonListView final : public FloatingBalloon {
 public:
  void SetText(const std::string& text);
  void DeleteText(ChatBalloonView& balloon);
  void Clean() override;
  void UpdatePosition(Vec3 localPosition, Vec2 localScale) override;
  /// Places the messages of all avatars together, since they depend on each other. Runs at most once per frame.
  void OnLateUpdate(float) override;
  void SetSortingLayer(const std::string& layer) override;
  void SetSortingOrder(int order) override { Group().Order = order + 2; }
  const std::vector<WeakRef<ChatBalloonView>>& Balloons() const { return _chatBalloonList; }
  /// Returns the covered rectangle in pixels.
  const Box& ScreenBounds() const { return _screenBounds; }

  void Describe(auto& field) {
    FloatingBalloon::Describe(field);
    FIELDS(field, _chatBalloonViewTemplate);
  }

 private:
  void UpdateLayout();
  void AvoidOverlap(ChatBalloonView::StackPlacement& placement, float highest);

  WeakRef<Node> _chatBalloonViewTemplate;
  std::vector<WeakRef<ChatBalloonView>> _chatBalloonList;  // messages, newest first
  Vec3 _avatar;                                            // position of the avatar
  Vec2 _avatarScale;
  Box _screenBounds;
  static inline bool _isLayoutOutdated = false;  // whether an avatar with messages or the camera has moved
};

/// Three pulsing dots while a player is typing.
class ChatTypingBalloonView final : public FloatingBalloon {
 public:
  void UpdatePosition(Vec3 localPosition, Vec2 localScale) override;
  void StartAnime();
  void Show() override;
  void Hide() override;
  void SetSortingOrder(int order) override { Group().Order = order + 3; }

  void Describe(auto& field) {
    FloatingBalloon::Describe(field);
    FIELDS(field, _dot0, _dot1, _dot2);
  }

 private:
  void StopAnime();
  WeakRef<SpriteRenderer> _dot0, _dot1, _dot2;
};

}  // namespace Halvo
