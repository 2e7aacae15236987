#include "game/ui/toolkit/UIUtility.h"

namespace Halvo {

static std::map<std::string, WeakRef<BaseUIComponent>, std::less<>> headerObjects;

void UIUtility::SetHeaderObject(std::string_view type, BaseUIComponent& component) {
  headerObjects.insert_or_assign(std::string(type), component);
}

void UIUtility::ResetHeaderObject() { headerObjects.clear(); }

BaseUIComponent* UIUtility::GetHeaderObject(std::string_view type) {
  const auto found = headerObjects.find(type);
  return found == headerObjects.end() ? nullptr : found->second.Get();
}

Node* UIUtility::GetHeaderObjectTransform(std::string_view type) {
  const BaseUIComponent* const object = GetHeaderObject(type);
  return object ? &object->Host() : nullptr;
}

Vec2 UIUtility::GetHeaderObjectAnchoredPosition(std::string_view type) {
  const BaseUIComponent* const object = GetHeaderObject(type);
  return object ? object->UIRect().Position() : Vec2();
}

Vec3 UIUtility::GetHeaderObjectPosition(std::string_view type) {
  const Node* const node = GetHeaderObjectTransform(type);
  return node ? node->WorldPosition() : Vec3();
}

bool UIUtility::IsTargetWithAsterisk(std::string_view asteriskCode, std::string_view code) {
  const size_t asterisk = asteriskCode.find('*');
  if (asterisk == asteriskCode.npos) return asteriskCode == code;
  const std::string_view start = asteriskCode.substr(0, asterisk), end = asteriskCode.substr(asterisk + 1);
  return end.find('*') == end.npos && code.starts_with(start) && code.ends_with(end);
}

}  // namespace Halvo
