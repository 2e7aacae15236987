#include "game/features/filmeditor/FilmText.h"

#include "game/features/filmeditor/CinemaToolConstant.h"

namespace Halvo {
std::string WriteFilm(const ScenarioGambitData& film) {
  const auto pair = [](const char* key, const std::string& value) {
    return CinemaToolConstant::CreateKeyValueParam(key, std::string_view(value)) + ",";
  };
  std::string scenes;
  for (auto& scene : film.Scenes) {
    std::string steps;
    for (auto& step : scene) {
      const std::string one = CinemaConstants().GetParam(*step);
      if (!one.empty()) steps += (steps.empty() ? "" : ",") + one;
    }
    if (!steps.empty()) scenes += (scenes.empty() ? "[" : ",[") + steps + "]";
  }
  return "{" + pair("id", film.Id) + pair("type", film.Type) + pair("title", film.Title) +
         pair("areaCode", film.AreaCode) + "\"scenes\":[" + scenes + "],\"events\":[]}";
}

std::shared_ptr<ScenarioGambitData> ReadFilm(std::string text) {
  const JsonRef json = Engine::Json::Parse(std::move(text));
  if (!json) return nullptr;
  const bool hasScenes = (*json)["scenes"].GetKind() == Engine::Json::Kind::List;
  if (!hasScenes && (*json)["id"].GetKind() != Engine::Json::Kind::Text) return nullptr;
  auto film = ReadResponse<ScenarioGambitData>(*json);
  for (auto& scene : film->Scenes) std::erase(scene, nullptr);
  return film;
}

std::string FindUnknownBehavior(const ScenarioGambitData& film) {
  for (auto& scene : film.Scenes) {
    for (auto& step : scene) {
      if (!CinemaConstants().BehaviorDictionary.Has(step->Behavior)) return step->Behavior;
    }
  }
  return {};
}

}  // namespace Halvo
