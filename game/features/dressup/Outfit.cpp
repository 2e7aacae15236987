#include "game/features/dressup/Outfit.h"

#include "game/avatar/ui/UIAvatarView.h"

namespace Halvo {

bool Outfit::Wears(const BodyData& body, const std::string& code) {
  return std::ranges::find(body.Item, code) != body.Item.end() || (body.Faceparts && body.Faceparts->Contains(code));
}

bool Outfit::IsEmpty(const BodyData& body) {
  return body.Item.empty() && (!body.Faceparts || body.Faceparts->UsedCount() == 0);
}

Outfit::Limit Outfit::LimitOf(const BodyData& body, const std::string& code) {
  const auto has = [&](size_t max, auto is) {
    return size_t(std::ranges::count_if(body.Item, is)) + size_t(is(code)) <= max;
  };
  const auto begins = [](std::string_view kind) {
    return [=](const std::string& item) { return item.starts_with(kind); };
  };
  if (!has(2, begins("cloth_head"))) return Limit::Head;
  if (!has(1, begins("cloth_other_avatareffect"))) return Limit::Effect;
  if (!has(6, begins("cloth_other"))) return Limit::Other;
  if (!has(1, [](const std::string& item) { return item.find("hand_fix") != item.npos; })) return Limit::HandFix;
  return Limit::None;
}

void Outfit::PutOn(AvatarData& avatar, const std::string& code) {
  // Two pieces for the head can be worn together. All other pieces replace the one in their place.
  if (code.starts_with("cloth_head")) avatar.Body->Item.push_back(code);
  else UIAvatarView::SetFittingItem(code, avatar);
}

void Outfit::TakeOff(BodyData& body, const std::string& code) {
  if (!IsFacepart(code)) std::erase(body.Item, code);
  else if (body.Faceparts) body.Faceparts->Remove(code);
}

void Outfit::TakeOffAll(BodyData& body) {
  body.Item.clear();
  body.Faceparts = std::make_shared<FacepartsData>();
}

Outfit::Limit Outfit::Toggle(AvatarData& avatar, const std::string& code) {
  if (Wears(*avatar.Body, code)) {
    TakeOff(*avatar.Body, code);
    return Limit::None;
  }
  const Limit limit = LimitOf(*avatar.Body, code);
  if (limit == Limit::None) PutOn(avatar, code);
  return limit;
}

}  // namespace Halvo
