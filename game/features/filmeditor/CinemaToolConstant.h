#pragma once
#include "game/foundation/qnkit/ComponentSingleton.h"
#include "game/protocol/commands/CutScenes.h"

namespace Halvo {

/// What the film editor knows of films: the words that it offers, with their labels in the order of its lists, and how
/// each thing that happens is written down.
class CinemaToolConstant final : public QNKit::ComponentSingleton<CinemaToolConstant> {
 public:
  using Dictionary = OrderedMap<std::string>;  // labels by code

  static constexpr const char* SELF = "self";  // the player's own avatar among the targets
  static constexpr const char* SELF_NAME = "自トブ";

  Dictionary BehaviorDictionary, ActionDictionary;
  Dictionary TargetDictionary;  // who takes part: set by the editor, grows with everybody who joins
  Dictionary ExpressionDictionary, CameraTypeDictionary, NameLabelColorDictionary, BalloonTypeDictionary,
      UITypeDictionary, EffectTypeDictionary, InfoTypeDictionary, DirectionDictionary;
  OrderedMap<std::vector<std::string>> ValidateDictionary;  // which keys each kind of behaviour has

  CinemaToolConstant();

  /// What a field offers, by the key with which it asks: "action", "target", "cameraType". Empty for any other key.
  const Dictionary& GetDictionary(std::string_view key) const;
  /// The code itself if its list lacks it.
  std::string GetLabel(std::string_view key, const std::string& code) const;

  /// One behaviour as a JSON object. Empty if its kind is unknown: then there is nothing to write.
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
