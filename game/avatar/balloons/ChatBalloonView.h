#pragma once
#include "engine/render/text/WorldText.h"
#include "game/avatar/balloons/FloatingBalloon.h"

namespace Halvo {

/// One line of a chat.
class ChatBalloonView final : public Component {
 public:
  /// Calls 8 seconds later.
  void SetText(const std::string& text, Callback<void(ChatBalloonView&)> complete);
  void SetShowArrow(bool isShow) { _arrow->Host().SetActive(isShow); }
  void SetSortingOrder(int order);
  void SetSortingLayer(const std::string& layer);

  /// Where a stack stands on the screen.
  struct StackPlacement {
    Vec3 List, Head;                // the stack and the avatar's head, in the world
    Vec2 Screen;                    // the stack
    float LeftMargin, RightMargin;  // from there to the edges
    float Unit;                     // the height of a line
    float Scale;
  };
  void UpdatePosition(int balloonNo, const StackPlacement& stand);
  /// In heights of a line.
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

/// What an avatar has said in the chat last: up to three lines, the newest below with an arrow. Who speaks later than
/// somebody beside them has the words above.
class ChatBalloonListView final : public FloatingBalloon {
 public:
  void SetText(const std::string& text);
  void DeleteText(ChatBalloonView& balloon);
  void Clean() override;
  void UpdatePosition(Vec3 localPosition, Vec2 localScale) override;
  /// All places depend on each other, so they are found together, once a frame at most.
  void OnLateUpdate(float) override;
  void SetSortingLayer(const std::string& layer) override;
  void SetSortingOrder(int order) override { Group().Order = order + 2; }
  const std::vector<WeakRef<ChatBalloonView>>& Balloons() const { return _chatBalloonList; }
  /// What it covers, in pixels of the screen.
  const Box& ScreenBounds() const { return _covered; }

  void Describe(auto& field) {
    FloatingBalloon::Describe(field);
    FIELDS(field, _chatBalloonViewTemplate);
  }

 private:
  void Place();
  void GiveWay(ChatBalloonView::StackPlacement& stand, float highest);

  WeakRef<Node> _chatBalloonViewTemplate;
  std::vector<WeakRef<ChatBalloonView>> _chatBalloonList;  // the newest first
  Vec3 _avatar;                                            // its place and size
  Vec2 _avatarScale;
  Box _covered;
  static inline bool _hasMoved = false;  // somebody who speaks, or the camera
};

/// Three dots that pulse while somebody types.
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
