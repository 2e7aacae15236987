#pragma once
// Timeline of a film: frames in a row, each with the steps that begin at the same time.
#include "engine/scene/Layout.h"
#include "game/protocol/commands/CutScenes.h"
#include "game/ui/toolkit/YRBaseButton.h"
#include "game/ui/toolkit/YRLayouts.h"

namespace Halvo {

using FilmStep = std::shared_ptr<ScenarioGambitSceneData>;

/// Element with a submenu of small buttons, which is created when it first opens.
class CinemaTimelineMenu : public BaseUIComponent {
 public:
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _subMenuButton);
    field("subMenu", _subMenuTemplate);
  }

 protected:
  using Actions = std::vector<std::pair<const char*, Callback<void()>>>;  // actions by the names of their buttons
  void SetActions(Actions actions);

  WeakRef<YRBaseButton> _button, _subMenuButton;

 private:
  void Toggle();

  std::shared_ptr<Template> _subMenuTemplate;
  WeakRef<BaseUIComponent> _subMenuContainer;
  Actions _actions;
};

/// Button of a step. Pink if the step is incomplete, yellow if it is selected.
class CinemaTimelineEditButton final : public CinemaTimelineMenu {
 public:
  Callback<void()> OnTapped, OnDelete, OnMoveLeft, OnMoveRight, OnCopy;

  void Initialize();
  void UpdateData(const ScenarioGambitSceneData& step);
  bool InValid() const { return _inValid; }
  std::string Text() const { return _button->BaseLabel->Text(); }
  void Select();
  void Unselect();

 private:
  void Tint();
  bool _inValid = false;
};

/// Button below a frame that adds a step. Its submenu can also add a frame.
class CinemaTimelineAddButton final : public CinemaTimelineMenu {
 public:
  Callback<void()> OnAdd, OnPaste, OnInsertFrame;
  void Initialize();
};

class CinemaTimelineFrame final : public BaseUIComponent {
 public:
  using StepEvent = Callback<void(FilmStep step, int frame, int index)>;
  StepEvent EditButtonTapped, DeleteButtonTapped, MoveLeftButtonTapped, MoveRightButtonTapped, CopyButtonTapped;
  Callback<void(int frame)> InsertFrameTapped, PasteEditButtonTapped;
  Callback<void()> UpdateTimelineFrame;  // called when the frame's size has changed

  std::vector<WeakRef<CinemaTimelineEditButton>> ButtonList;

  void Initialize();
  void SetFrameIndex(int index);
  void UpdateFrame(const ScenarioGambitScene& steps);
  /// Returns whether any step is incomplete.
  bool CheckValue() const;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _container, _frameLabel, _addButton);
    field("editButton", _editButtonTemplate);
  }

 private:
  void AddStep();
  CinemaTimelineEditButton& Make(const FilmStep& step, int index);

  WeakRef<YRVerticalLayout> _container;
  WeakRef<YRText> _frameLabel;
  WeakRef<CinemaTimelineAddButton> _addButton;
  std::shared_ptr<Template> _editButtonTemplate;
  int _index = -1;
  ScenarioGambitScene _dataList;
};

}  // namespace Halvo
