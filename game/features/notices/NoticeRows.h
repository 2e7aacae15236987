#pragma once
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// Rows below each other, in a list that goes down. They are made when somebody looks: those that can be seen at once,
/// the rest a few in each frame, so that a long list opens as fast as a short one.
class NoticeRows final : public BaseUIComponent {
 public:
  using Maker = std::function<BaseUIComponent&(size_t number)>;

  /// In place of those before, unless they say the same.
  void Fill(size_t count, std::string content, Maker make);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _edge, _gap);
  }

 private:
  Task<> Grow(size_t count, Maker make);

  Ref<YRScroll> _scroll;
  float _edge = 8, _gap = 6;  // above and below all rows, and between them
  std::string _content;
  Slot _growing;
};

}  // namespace Halvo
