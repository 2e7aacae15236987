#include "game/avatar/animals/AnimalLayerConfiguration.h"

namespace Halvo {
namespace {

using Layers = std::vector<std::string_view>;

// Parts of the legs, back to front.
const Layers RIGHT_LEG{"rightFoot", "rightLegLower", "rightLegUpper"},
    LEFT_LEG{"leftFoot", "leftLegLower", "leftLegUpper"}, RIGHT_ARM{"rightHand", "rightArmLower", "rightArmUpper"},
    LEFT_ARM{"leftHand", "leftArmLower", "leftArmUpper"};

struct Order {
  Layers List;
  void Add(bool isThere, const Layers& layers) {
    if (isThere) List.insert(List.end(), layers.begin(), layers.end());
  }
};

/// Returns the position of a layer until an action moves it.
Vec2 Place(std::string_view layer) {
  constexpr std::pair<std::string_view, Vec2> PLACES[]{{"shadow", {-0.003f, 0.001f}},
                                                       {"rightFoot", {0.037f, 0.177f}},
                                                       {"rightLegLower", {0.1395f, 0.132f}},
                                                       {"rightLegUpper", {0.1395f, 0.132f}},
                                                       {"rightHand", {-0.166f, 0.219f}},
                                                       {"rightArmLower", {-0.0805f, 0.125f}},
                                                       {"rightArmUpper", {-0.0805f, 0.125f}},
                                                       {"leftFoot", {0.1395f, 0.132f}},
                                                       {"leftLegLower", {0.1395f, 0.132f}},
                                                       {"leftLegUpper", {0.1395f, 0.132f}},
                                                       {"leftHand", {-0.0805f, 0.125f}},
                                                       {"leftArmLower", {-0.0805f, 0.125f}},
                                                       {"leftArmUpper", {-0.0805f, 0.125f}},
                                                       {"tail", {0.2235f, 0.178f}},
                                                       {"body", {-0.1915f, 0.309f}},
                                                       {"neck", {-0.0765f, 0.266f}},
                                                       {"rightEar", {-0.244f, 0.5485f}},
                                                       {"head", {-0.2965f, 0.496f}},
                                                       {"eye", {-0.222f, 0.344f}},
                                                       {"mouth", {-0.2205f, 0.2375f}}};
  const auto place = std::ranges::find(PLACES, layer, &std::pair<std::string_view, Vec2>::first);
  return place == std::end(PLACES) ? Vec2{-0.042f, 0.497f} : place->second;  // position of headgear
}

std::vector<std::string> Moving(std::string_view side, std::initializer_list<std::string_view> more) {
  std::vector<std::string> names;
  for (const char* part : {"head", "body", "rightEar", "leftEar", "rightArmUpper", "rightArmLower", "rightHand",
                           "leftArmUpper", "leftArmLower", "leftHand", "rightLegUpper", "rightLegLower", "rightFoot",
                           "leftLegUpper", "leftLegLower", "leftFoot", "tail", "shadow", "neck"}) {
    names.push_back(std::string(side) + part);
  }
  for (const std::string_view part : more) names.push_back(std::string(side) + std::string(part));
  return names;
}

}  // namespace

void AnimalAvatarLayerConfiguration::Arrange(const Layers& layers) {
  _list.clear();
  for (const std::string_view layer : layers) {
    const std::string name = (layer == "shadow" ? "f_" : std::string(_type.substr(0, 1)) + "_") + std::string(layer);
    _list.push_back({name, Place(layer)});
    _list.push_back({name + "_tex", {}, name + "/"});
  }
}

AnimalAvatarFrontLayerConfiguration::AnimalAvatarFrontLayerConfiguration() {
  _type = "front";
  _actionLayer = Moving("f_", {"eye", "mouth"});
  ApplyFlag({});
}

void AnimalAvatarFrontLayerConfiguration::ApplyFlag(const AnimalAvatarFlag& flag) {
  Order order{{"shadow", "headOutBack"}};
  order.Add(!flag.F_RightLegToFront, RIGHT_LEG);
  order.Add(!flag.F_RightArmToFront, RIGHT_ARM);
  order.Add(!flag.F_LeftLegToFront, LEFT_LEG);
  order.Add(!flag.F_LeftArmToFront, LEFT_ARM);
  order.Add(!flag.F_TailToFront, {"tail"});
  order.Add(!flag.F_NeckToFront, {"neck"});
  order.Add(true, {"body"});
  order.Add(flag.F_RightLegToFront, RIGHT_LEG);
  order.Add(flag.F_RightArmToFront, RIGHT_ARM);
  order.Add(flag.F_LeftLegToFront, LEFT_LEG);
  order.Add(flag.F_LeftArmToFront, LEFT_ARM);
  order.Add(flag.F_TailToFront, {"tail"});
  order.Add(flag.F_NeckToFront, {"neck"});
  order.Add(!flag.F_RightEarToFront, {"rightEar"});
  order.Add(flag.F_LeftEarToBack, {"leftEar"});
  order.Add(true, {"head", "eye", "mouth"});
  order.Add(flag.F_RightEarToFront, {"rightEar"});
  order.Add(!flag.F_LeftEarToBack, {"leftEar"});
  order.Add(true, {"headOutFront"});
  Arrange(order.List);
}

AnimalAvatarBackLayerConfiguration::AnimalAvatarBackLayerConfiguration() {
  _type = "back";
  _actionLayer = Moving("b_", {});  // the shadow belongs to the front view, which never moves it
  ApplyFlag({});
}

void AnimalAvatarBackLayerConfiguration::ApplyFlag(const AnimalAvatarFlag& flag) {
  Order order{{"shadow", "headOutBack"}};
  order.Add(flag.B_RightEarToBack, {"rightEar"});
  order.Add(!flag.B_LeftEarToFront, {"leftEar"});
  order.Add(true, {"head"});
  order.Add(!flag.B_RightEarToBack, {"rightEar"});
  order.Add(flag.B_LeftEarToFront, {"leftEar"});
  order.Add(true, {"headOutFront"});
  order.Add(!flag.B_NeckToFront, {"neck"});
  order.Add(!flag.B_LeftLegToFront, LEFT_LEG);
  order.Add(!flag.B_LeftArmToFront, LEFT_ARM);
  order.Add(!flag.B_RightLegToFront, RIGHT_LEG);
  order.Add(!flag.B_RightArmToFront, RIGHT_ARM);
  order.Add(flag.B_TailToBack, {"tail"});
  order.Add(true, {"body"});
  order.Add(flag.B_LeftLegToFront, LEFT_LEG);
  order.Add(flag.B_LeftArmToFront, LEFT_ARM);
  order.Add(flag.B_RightLegToFront, RIGHT_LEG);
  order.Add(flag.B_RightArmToFront, RIGHT_ARM);
  order.Add(!flag.B_TailToBack, {"tail"});
  order.Add(flag.B_NeckToFront, {"neck"});
  Arrange(order.List);
}

}  // namespace Halvo
