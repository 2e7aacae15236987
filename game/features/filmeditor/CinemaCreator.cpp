#include "game/features/filmeditor/CinemaCreator.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/content/ContentLoader.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

// ---- Windows and buttons

void CinemaCreator::Initialize(Halvo::ContentLoader* loader) {
  constexpr float OVER_THE_FRAMES = 13;  // room for the frames' numbers
  _loader = loader;
  _container = UIComponentFactory::Instance().CreateHorizontalLayout(YRAlignment::Top, false, false);
  _container->SetPadding({.Paddings = {1}});
  _scroll->SetContent(*_container);
  _container->SetPosition(0, -OVER_THE_FRAMES);
  _scroll->OnValueChangedHandler = [this] { ShowSeenFrames(); };
  BindTools();
  BindFiles();
  BindLoading();
}

void CinemaCreator::BindTools() {
  _behaviorEditSelectorView->Initialize();
  _behaviorEditSelectorView->HideAction = [this] { _lockLayer->Hide(); };
  _behaviorEditSelectorView->CloseButton().OnClick([this] { _behaviorEditSelectorView->Hide(); });

  _cinemaInformationEditView->Initialize();
  _cinemaInfoButton->OnClick([this] { Open(*_cinemaInformationEditView); });
  _cinemaInformationEditView->CloseButton().OnClick([this] { Close(*_cinemaInformationEditView); });

  _behaviorItemsEditView->Initialize();
  _behaviorItemsEditView->CloseButton().OnClick([this] { Close(*_behaviorItemsEditView); });

  _hideUIButton->OnClick([this] {
    const bool isShown = _menuPane->IsActive();
    for (BaseUIComponent* const pane :
         {_menuPane.Get(), _timelinePane.Get(), static_cast<BaseUIComponent*>(_behaviorEditPane.Get())}) {
      isShown ? pane->Hide() : pane->Show();
    }
    _hideUIButton->SetText(isShown ? "だす" : "かくす");
  });

  _closeConfirmView->Initialize();
  _closeButton->OnClick([this] { Open(*_closeConfirmView); });
  _closeConfirmView->OnCancel = [this] { Close(*_closeConfirmView); };
}

void CinemaCreator::Open(BaseUIComponent& view) {
  _lockLayer->Show();
  view.Show();
}

void CinemaCreator::Close(BaseUIComponent& view) {
  view.Hide();
  _lockLayer->Hide();
}

void CinemaCreator::Hide() {
  Close(*_closeConfirmView);
  BaseUIComponent::Hide();
}

void CinemaCreator::SetNpcDic(OrderedMap<std::string> dic) {
  dic[CinemaToolConstant::SELF] = CinemaToolConstant::SELF_NAME;
  CinemaConstants().TargetDictionary = std::move(dic);
}

void CinemaCreator::InitView() {
  const auto film = std::make_shared<ScenarioGambitData>();
  film->Type = "area";
  film->AreaCode = _areaId;
  UpdateInformation(film);
  UpdateTimeline(film, true);
}

void CinemaCreator::UpdateCameraPos(int x, int y) {
  if (_cinemaBehaviorEditView) _cinemaBehaviorEditView->UpdateCameraPos(x, y);
}
void CinemaCreator::UpdateCameraSize(int size) {
  if (_cinemaBehaviorEditView) _cinemaBehaviorEditView->UpdateCameraSize(size);
}

void CinemaCreator::UpdateInformation(Film data) {
  _data = std::move(data);
  _data->AreaCode = _areaId;
  _cinemaInformationEditView->UpdateData(_data);
}

// ---- Timeline

void CinemaCreator::UpdateTimeline(Film data, bool isFirst) {
  _data = std::move(data);
  if (isFirst) {
    _data->Scenes.emplace_back();
    _selected = nullptr;
    if (_cinemaBehaviorEditView) _cinemaBehaviorEditView->Hide();
  }
  _container->ResetAll();
  _frameList.clear();
  for (size_t i = 0; i < _data->Scenes.size(); ++i) {
    CinemaTimelineFrame& frame = MakeFrame(int(i));
    _container->Add(frame);
    _frameList.push_back(frame);
  }
  RefreshRow(isFirst);
}

CinemaTimelineFrame& CinemaCreator::MakeFrame(int index) {
  auto& frame = *_cinemaTimelineFrameTemplate->Clone().Get<CinemaTimelineFrame>();
  frame.Initialize();
  const auto to = [this](auto method) {
    return [this, method](FilmStep step, int frame, int place) { (this->*method)(std::move(step), frame, place); };
  };
  frame.EditButtonTapped = to(&CinemaCreator::EditButtonTapped);
  frame.DeleteButtonTapped = to(&CinemaCreator::DeleteEditButton);
  frame.MoveLeftButtonTapped = to(&CinemaCreator::MoveLeftEditButton);
  frame.MoveRightButtonTapped = to(&CinemaCreator::MoveRightEditButton);
  frame.CopyButtonTapped = to(&CinemaCreator::CopyEditButton);
  frame.InsertFrameTapped = [this](int after) { InsertTimelineFrame(after); };
  frame.PasteEditButtonTapped = [this](int into) { PasteEditButton(into); };
  frame.UpdateTimelineFrame = [this] { RefreshRow(false); };
  frame.SetFrameIndex(index);
  frame.UpdateFrame(_data->Scenes[size_t(index)]);
  return frame;
}

void CinemaCreator::Rebuild(int frame) {
  _frameList[size_t(frame)]->UpdateFrame(_data->Scenes[size_t(frame)]);
  RefreshRow(false);
}

void CinemaCreator::RefreshRow(bool isPositionReset) {
  constexpr float ROOM = 20;
  _container->Refresh();
  _scroll->SetViewportSize(_container->Width(), _container->Height() + ROOM, isPositionReset);
  ShowSeenFrames();
}

/// Deactivates frames outside the visible part, since long films have thousands of buttons.
void CinemaCreator::ShowSeenFrames() {
  const float left = -_scroll->ContentPosition().x, right = left + _scroll->Width();
  for (auto& frame : _frameList) {
    const bool isSeen = frame->X() + frame->Width() >= left && frame->X() <= right;
    if (isSeen != frame->IsActive()) frame->Host().SetActive(isSeen);
  }
}

// ---- Steps of a frame

void CinemaCreator::EditButtonTapped(FilmStep step, int frame, int index) {
  if (!_data) return;
  ShowBehaviorEditView(step, frame, index);
  SelectTimelineItem(frame, index);
}

void CinemaCreator::ShowBehaviorEditView(FilmStep step, int frame, int index) {
  _selected = step;
  if (size_t(frame) == _data->Scenes.size()) _data->Scenes.push_back({step});
  if (Has(frame) && size_t(index) == _data->Scenes[size_t(frame)].size()) _data->Scenes[size_t(frame)].push_back(step);
  if (!_cinemaBehaviorEditView) MakePanel();
  _cinemaBehaviorEditView->Show();
  _cinemaBehaviorEditView->UpdateData(step);
  FitPanel();
}

/// Creates the panel as a child of its pane. Under any other parent the list of kinds, which has a canvas of its own,
/// would cover the screen.
void CinemaCreator::MakePanel() {
  auto& panel = *_cinemaBehaviorEditViewTemplate->Clone(&_behaviorEditPane->Host()).Get<CinemaBehaviorEditView>();
  _cinemaBehaviorEditView = panel;
  panel.OnTappedPreviewButton = OnTappedPreviewButton;
  panel.OnTappedParamaterButton = OnTappedParamaterButton;
  panel.OnTappedSelectorButton = [this](const std::string& type, const std::string& now, auto onSelected) {
    OnTappedSelectorButton(type, now, std::move(onSelected));
  };
  panel.OnTappedOptionEditButton = [this](const std::string& code, FilmStep step) {
    OnTappedOptionEditButton(code, step);
  };
  panel.OnUpdateEditView = [this] { FitPanel(); };
  panel.OnUpdateData = [this] { RefreshSelected(); };
  panel.Initialize();
}

void CinemaCreator::FitPanel() { _behaviorEditPane->SetContent(*_cinemaBehaviorEditView); }

/// Updates the button of the selected step, which may have moved to another frame.
void CinemaCreator::RefreshSelected() {
  for (size_t frame = 0; _data && frame < _data->Scenes.size(); ++frame) {
    const auto& steps = _data->Scenes[frame];
    const auto place = size_t(std::ranges::find(steps, _selected) - steps.begin());
    const auto& buttons = _frameList[frame]->ButtonList;
    if (place < steps.size() && place < buttons.size()) return buttons[place]->UpdateData(*_selected);
  }
}

void CinemaCreator::SelectTimelineItem(int frame, int index) {
  for (auto& one : _frameList) {
    for (auto& button : one->ButtonList) button->Unselect();
  }
  _frameList.at(size_t(frame))->ButtonList.at(size_t(index))->Select();
}

void CinemaCreator::DeleteEditButton(FilmStep, int frame, int index) {
  if (!Has(frame)) return;
  auto& steps = _data->Scenes[size_t(frame)];
  if (size_t(index) < steps.size()) steps.erase(steps.begin() + index);
  Rebuild(frame);
}

void CinemaCreator::Move(FilmStep step, int frame, int index, int to) {
  if (!Has(frame) || !Has(to)) return;
  _data->Scenes[size_t(to)].push_back(step);
  Rebuild(to);
  DeleteEditButton(step, frame, index);
}

void CinemaCreator::PasteEditButton(int frame) {
  if (!_copyData || !Has(frame)) return;
  _data->Scenes[size_t(frame)].push_back(_copyData->Clone());
  Rebuild(frame);
}

void CinemaCreator::InsertTimelineFrame(int frame) {
  if (!Has(frame)) return;
  _data->Scenes.emplace(_data->Scenes.begin() + frame + 1);
  UpdateTimeline(_data, false);
}

// ---- Handlers of the panel

void CinemaCreator::OnTappedSelectorButton(const std::string& type, const std::string& currentKey,
                                           BehaviorEditSelectorView::Handler onSelected) {
  _behaviorEditSelectorView->SetItemData(CinemaConstants().GetDictionary(type), std::move(onSelected));
  _behaviorEditSelectorView->UpdateData(currentKey);
  Open(*_behaviorEditSelectorView);
}

void CinemaCreator::OnTappedOptionEditButton(const std::string& editCode, FilmStep step) {
  if (editCode != "items") return;
  _behaviorItemsEditView->OnUpdateData = [this, step] { _cinemaBehaviorEditView->UpdateData(step); };
  _behaviorItemsEditView->UpdateData(step);
  Open(*_behaviorItemsEditView);
}

REGISTER_COMPONENT(CinemaCreator);

}  // namespace Halvo
