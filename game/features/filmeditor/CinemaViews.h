#pragma once
// Small windows of the film editor.
#include "game/protocol/commands/CutScenes.h"
#include "game/ui/toolkit/YRInputField.h"

namespace Halvo {

class TextEditComponent;

/// Edits the code and the title of the film.
class CinemaInformationEditView final : public BaseUIComponent {
 public:
  void Initialize();
  void UpdateData(std::shared_ptr<ScenarioGambitData> data);
  YRBaseButton& CloseButton() const { return *_closeButton; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _closeButton, _idInputField, _titleInputField);
  }

 private:
  WeakRef<YRBaseButton> _closeButton;
  WeakRef<YRInputField> _idInputField, _titleInputField;
  std::shared_ptr<ScenarioGambitData> _data;
};

/// Edits the clothes and items of a character who joins, one code on each line.
class BehaviorItemsEditView final : public BaseUIComponent {
 public:
  Callback<void()> OnUpdateData;

  void Initialize();
  void UpdateData(std::shared_ptr<ScenarioGambitSceneData> data);
  YRBaseButton& CloseButton() const { return *_closeButton; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _closeButton, _textEdit);
  }

 private:
  WeakRef<YRBaseButton> _closeButton;
  WeakRef<TextEditComponent> _textEdit;
  std::shared_ptr<ScenarioGambitSceneData> _data;
};

/// Shows the film as JSON, and saves it to a folder.
struct CinemaJsonView final : BaseUIComponent {
  WeakRef<YRInputField> _jsonInputField, _outputPathInputField;
  WeakRef<YRBaseButton> _copyButton, _saveJsonButton, _saveBinButton, _closeButton;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _jsonInputField, _outputPathInputField, _copyButton, _saveJsonButton, _saveBinButton, _closeButton);
  }
};

/// Opens a film of the game by its code, or a file.
struct LoadFilmView final : BaseUIComponent {
  WeakRef<YRInputField> _cinemaCodeInputField, _localPathInputField;
  WeakRef<YRBaseButton> _loadFilmButton, _selectFilmButton, _closeButton;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _cinemaCodeInputField, _localPathInputField, _loadFilmButton, _selectFilmButton, _closeButton);
  }
};

/// Asks whether to open a film of another area.
class LoadFilmConfirmView final : public BaseUIComponent {
 public:
  WeakRef<YRBaseButton> SubmitButton, CloseButton;
  void UpdateData(const std::string& cinemaAreaCode, const std::string& currentAreaCode);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _cinemaAreaCodeText, _currentAreaCodeText, SubmitButton, CloseButton);
  }

 private:
  WeakRef<YRText> _cinemaAreaCodeText, _currentAreaCodeText;
};

class CinemaToolErrorView final : public BaseUIComponent {
 public:
  WeakRef<YRBaseButton> SubmitButton, CloseButton;
  void UpdateData(std::string errorStr) { _errorText->SetText(std::move(errorStr)); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _errorText, SubmitButton, CloseButton);
  }

 private:
  WeakRef<YRText> _errorText;
};

}  // namespace Halvo
