#include "game/features/main/start/PresetAvatars.h"

namespace Halvo {

struct Look {
  std::string_view Code;
  ColorData Color;
  PartData Part;
};

static const Look* Find(std::string_view code) {
  const auto look = [](std::string_view name, std::array<int, 8> c, std::array<int, 12> p) {
    Look made{name, {}, {}};
    const int* next = c.data();
    const auto fill = [&next](std::string_view, int32_t& field) { field = *next++; };
    made.Color.Describe(fill);
    next = p.data();
    made.Part.Describe(fill);
    return made;
  };
  // Colours: beard, cheek, eye, eyebrow, eyeshadow, hair, lip, skin.
  // Parts: beard, eye, eyebrow, face, hairBack, hairFront, mole1, mole2, mouth, nose, skin, option.
  static const Look LOOKS[]{
      look("avatar1", {-1, 6, 25, 14, -1, 14, -1, 0}, {-1, 88, 30, 0, 37, 39, -1, -1, 51, 47, 0, -1}),
      look("avatar2", {-1, 8, 19, 24, 4, 24, 11, 0}, {-1, 87, 30, 0, 40, 28, -1, -1, 51, 46, 0, -1}),
      look("avatar3", {-1, -1, 16, 26, -1, 26, -1, 2}, {-1, 90, 43, 0, 34, 30, -1, -1, 51, 48, 0, -1}),
      look("female0", {-1, 3, 11, 14, -1, 14, -1, 0}, {-1, 37, 27, 0, 31, 5, -1, -1, 40, 21, 0, -1}),
      look("female1", {-1, 3, 13, 18, 4, 18, 2, 0}, {-1, 49, 30, 0, 40, 30, -1, -1, 20, 17, 0, -1}),
      look("female2", {-1, 2, 15, 17, 0, 17, -1, 6}, {-1, 55, 31, 1, 44, 28, -1, -1, 46, 3, 0, -1}),
      look("male0", {-1, -1, 11, 14, -1, 14, -1, 2}, {-1, 36, 30, 0, 37, 39, -1, -1, 29, 21, 0, -1}),
      look("male1", {-1, -1, 13, 18, -1, 18, -1, 2}, {-1, 50, 31, 0, 42, 35, -1, -1, 5, 4, 0, -1}),
      look("male2", {17, -1, 15, 17, -1, 17, -1, 3}, {11, 54, 7, 0, 50, 0, -1, -1, 27, 13, 0, -1}),
  };
  const auto found = std::ranges::find(LOOKS, code, &Look::Code);
  return found == std::end(LOOKS) ? nullptr : found;
}

std::shared_ptr<BodyData> PresetAvatars::GetBodyParts(std::string_view code) {
  const Look* const look = Find(code);
  if (!look) throw std::invalid_argument("there is no avatar " + std::string(code));
  const auto body = std::make_shared<BodyData>();
  body->Color = std::make_shared<ColorData>(look->Color);
  body->Part = std::make_shared<PartData>(look->Part);
  body->Position = std::make_shared<PositionData>();
  body->Item = FIRST_CLOTHES;
  return body;
}

std::shared_ptr<AvatarData> PresetAvatars::ReadSelfUserData(const std::string& code) {
  const auto avatar = std::make_shared<AvatarData>();
  avatar->Code = avatar->Name = code;
  avatar->Direction = Direction::FrontRight;
  avatar->Body = GetBodyParts(code);
  avatar->IsDefault = true;
  return avatar;
}

}  // namespace Halvo
