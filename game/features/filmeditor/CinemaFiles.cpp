// CinemaCreator: saving and loading films.
#include <filesystem>

#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "game/content/ContentLoader.h"
#include "game/core/services/Logger.h"
#include "game/features/filmeditor/CinemaCreator.h"
#include "game/features/filmeditor/FilmText.h"

namespace Halvo {
namespace {

constexpr const char *INCOMPLETE = "シネマデータに不整合があります。", *NOT_FOUND = "ファイルが見つかりませんでした",
                     *NO_FOLDER = "出力先のパスが正しくありません", *NOT_WRITTEN = "ほぞんできませんでした",
                     *NO_NAME = "コードに ファイルの なまえに できない もじが あります",
                     *NO_FILM = "フィルムとして よめませんでした", *UNKNOWN = "しらない ことばが あります： ",
                     *NO_PLACE = "ふきだしの ばしょ（x と y）が\nきまって いません： ";

/// Returns the film as a FlatBuffers table. Leaves out steps without a kind, and empty frames.
std::string WriteTable(const ScenarioGambitData& film) {
  ScenarioGambitData written = film;
  for (auto& scene : written.Scenes) std::erase_if(scene, [](auto& step) { return step->Behavior.empty(); });
  std::erase_if(written.Scenes, [](auto& scene) { return scene.empty(); });
  flatbuffers::FlatBufferBuilder builder;
  builder.Finish(written.ExportFBS(builder));
  return {reinterpret_cast<const char*>(builder.GetBufferPointer()), builder.GetSize()};
}

/// Returns the message of the first balloon without a position, which the table requires.
std::string LineWithoutPlace(const ScenarioGambitData& film) {
  for (auto& scene : film.Scenes) {
    for (auto& step : scene) {
      if (step->Balloon && (!step->Balloon->X || !step->Balloon->Y)) return step->Message;
    }
  }
  return {};
}

}  // namespace

// ---- Saving

bool CinemaCreator::CheckValue() const {
  return std::ranges::any_of(_frameList, [](auto& frame) { return frame->CheckValue(); });
}

std::string CinemaCreator::GetTimeline() const { return _data ? WriteFilm(*_data) : std::string(); }

std::string CinemaCreator::OutputJson() {
  if (!CheckValue()) return GetTimeline();
  ShowErrorView(INCOMPLETE);
  return {};
}

bool CinemaCreator::CheckOutputPath() const {
  std::error_code none;
  return std::filesystem::is_directory(_cinemaJsonView->_outputPathInputField->GetInputText(), none);
}

void CinemaCreator::ShowErrorView(std::string errorStr) {
  _cinemaToolErrorView->UpdateData(std::move(errorStr));
  _errorLockLayer->Show();
  _cinemaToolErrorView->Show();
}

void CinemaCreator::BindFiles() {
  auto& view = *_cinemaJsonView;
  _saveFilmButton->OnClick([this] {
    _cinemaJsonView->_jsonInputField->SetInputText(OutputJson());
    Open(*_cinemaJsonView);
  });
  view._closeButton->OnClick([this] { Close(*_cinemaJsonView); });
  view._copyButton->OnClick(
      [this] { Device::Current().SetClipboardText(_cinemaJsonView->_jsonInputField->GetInputText()); });
  view._saveJsonButton->OnClick([this] { Save(".json", [this] { return GetTimeline(); }); });
  view._saveBinButton->OnClick([this] { Save(".bin", [this] { return WriteTable(*_data); }); });

  const auto closeError = [this] {
    _cinemaToolErrorView->Hide();
    _errorLockLayer->Hide();
  };
  _cinemaToolErrorView->SubmitButton->OnClick(closeError);
  _cinemaToolErrorView->CloseButton->OnClick(closeError);
}

void CinemaCreator::Save(const char* ending, const std::function<std::string()>& make) {
  if (!_data) return;
  if (!CheckOutputPath()) return ShowErrorView(NO_FOLDER);
  const std::string name = _data->Id + ending;
  // The code becomes the file's name, and can come from a film that somebody else has written.
  if (name.find('/') != std::string::npos || !Files::IsSafePath(name)) return ShowErrorView(NO_NAME);
  try {
    Files::Write(_cinemaJsonView->_outputPathInputField->GetInputText() + "/" + name, make());
    OnSaved(name);
  } catch (const std::invalid_argument&) {
    ShowErrorView(NO_PLACE + LineWithoutPlace(*_data));
  } catch (const std::exception& why) {
    Log::Error("Failed Save ScenarioGambitFBSData : ", why.what());
    ShowErrorView(NOT_WRITTEN);
  }
}

// ---- Loading

void CinemaCreator::BindLoading() {
  auto& view = *_loadFilmView;
  _loadSourceButton->OnClick([this] { Open(*_loadFilmView); });
  view._closeButton->OnClick([this] { Close(*_loadFilmView); });
  view._loadFilmButton->OnClick([this] {
    _loadFilmView->Hide();
    _loading = Start(*this, LoadByCode(_loadFilmView->_cinemaCodeInputField->GetInputText()));
  });
  view._selectFilmButton->OnClick([this] { LoadLocalFile(); });

  _loadFilmConfirmView->SubmitButton->OnClick([this] { OnSubmitLoadFilmData(); });
  _loadFilmConfirmView->CloseButton->OnClick([this] {
    _offered = nullptr;  // keeps the current film
    Close(*_loadFilmConfirmView);
  });
}

Task<> CinemaCreator::LoadByCode(std::string code) {
  std::optional<std::string> text;
  if (_loader) {
    auto found = co_await Try(_loader->LoadFilmData(std::move(code)));
    if (found) text = std::move(*found.Value);
  }
  _lockLayer->Hide();
  if (text) Take(std::move(*text));
  else ShowErrorView(NOT_FOUND);
}

void CinemaCreator::LoadLocalFile() {
  Close(*_loadFilmView);
  auto text = Files::Read(_loadFilmView->_localPathInputField->GetInputText());
  if (text) Take(std::move(*text));
  else ShowErrorView(NOT_FOUND);
}

/// Opens a film that was read from a file. Keeps the current one if `text` is not valid.
void CinemaCreator::Take(std::string text) {
  const Film film = ReadFilm(std::move(text));
  if (!film) return ShowErrorView(NO_FILM);
  const std::string unknown = FindUnknownBehavior(*film);
  if (!unknown.empty()) return ShowErrorView(UNKNOWN + unknown);
  OnLoadFilmData(film);
}

void CinemaCreator::OnLoadFilmData(Film data) {
  _offered = std::move(data);
  if (_offered->AreaCode != _areaId) return ShowLoadFilmDataConfirmView(_offered->AreaCode, _areaId);
  OnSubmitLoadFilmData();
}

void CinemaCreator::ShowLoadFilmDataConfirmView(const std::string& cinemaAreaCode, const std::string& currentAreaCode) {
  _loadFilmConfirmView->UpdateData(cinemaAreaCode, currentAreaCode);
  Open(*_loadFilmConfirmView);
}

void CinemaCreator::OnSubmitLoadFilmData() {
  const Film film = std::exchange(_offered, nullptr);
  UpdateInformation(film);
  UpdateTimeline(film, true);
  Close(*_loadFilmConfirmView);
}

}  // namespace Halvo
