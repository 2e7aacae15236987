#pragma once
#include "game/foundation/qnkit/ComponentSingleton.h"
#include "game/protocol/commands/CutScenes.h"

namespace Halvo {

/// Constants of the film editor: the values that each field offers, with their labels, and the JSON keys of each kind
/// of step.
class CinemaToolConstant final : public QNKit::ComponentSingleton<CinemaToolConstant> {
 public:
  using Dictionary = OrderedMap<std::string>;  // labels by code

  static constexpr const char* SELF = "self";  // target that stands for the player's avatar
  static constexpr const char* SELF_NAME = "自トブ";

  Dictionary BehaviorDictionary, ActionDictionary;
  Dictionary TargetDictionary;  // characters of the film; set by the editor, which adds those who join
  Dictionary ExpressionDictionary, CameraTypeDictionary, NameLabelColorDictionary, BalloonTypeDictionary,
      UITypeDictionary, EffectTypeDictionary, InfoTypeDictionary, DirectionDictionary;
  OrderedMap<std::vector<std::string>> ValidateDictionary;  // JSON keys by kind of step

  CinemaToolConstant();

  /// Returns the values for a field such as "action", "target" or "cameraType". Empty if the key is unknown.
  const Dictionary& GetDictionary(std::string_view key) const;
  /// Returns the label of a value, or the code itself if the value is unknown.
  std::string GetLabel(std::string_view key, const std::string& code) const;

  /// Returns a step as a JSON object, or an empty string if its kind is unknown.
  std::string GetParam(const ScenarioGambitSceneData& data) const;
  static std::string CreateKeyValueParam(std::string_view key, std::string_view value);
  static std::string CreateKeyValueParam(std::string_view key, std::same_as<bool> auto value) {
    return Pair(key, value ? "true" : "false");
  }
  static std::string CreateKeyValueParam(std::string_view key, double value);
  static std::string CreateKeyValueParam(std::string_view key, int32_t value);

 private:
  static std::string Pair(std::string_view key, const std::string& value);
};

inline CinemaToolConstant& CinemaConstants() { return CinemaToolConstant::Instance(); }

}  // namespace Halvo
