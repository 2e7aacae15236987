#pragma once
#include "game/features/filmeditor/CinemaBehaviorEditView.h"
#include "game/features/filmeditor/CinemaTimeline.h"
#include "game/features/filmeditor/CinemaViews.h"
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/windows/YRConfirmWindow.h"

namespace Halvo {

class ContentLoader;

/// Film editor: a timeline of frames, a panel for the selected step, and windows for everything else. Its owner plays
/// the films and supplies the area and its characters.
class CinemaCreator final : public BaseUIComponent {
 public:
  using Film = std::shared_ptr<ScenarioGambitData>;

  Callback<void(FilmStep)> OnTappedPreviewButton, OnTappedParamaterButton;
  Callback<void(const std::string& file)> OnSaved;

  // ---- For the owner
  void Initialize(Halvo::ContentLoader* loader);
  void SetAreaId(std::string areaId) { _areaId = std::move(areaId); }
  /// Sets the characters that can act, by code.
  void SetNpcDic(OrderedMap<std::string> dic);
  /// Starts a new film.
  void InitView();
  void UpdateCameraPos(int x, int y);
  void UpdateCameraSize(int size);
  void Hide() override;
  YRBaseButton& LoadSourceButton() const { return *_loadSourceButton; }
  YRBaseButton& PlayButton() const { return *_playButton; }
  YRBaseButton& HideUIButton() const { return *_hideUIButton; }
  YRBaseButton& ResetPositionButton() const { return *_resetPositionButton; }
  YRConfirmWindow& CloseConfirmView() const { return *_closeConfirmView; }
  const std::vector<WeakRef<CinemaTimelineFrame>>& FrameList() const { return _frameList; }
  const Film& Data() const { return _data; }

  // ---- Timeline
  void UpdateTimeline(Film data, bool isFirst);
  void UpdateInformation(Film data);
  void EditButtonTapped(FilmStep step, int frame, int index);
  void ShowBehaviorEditView(FilmStep step, int frame, int index);
  void SelectTimelineItem(int frame, int index);
  void DeleteEditButton(FilmStep step, int frame, int index);
  void MoveLeftEditButton(FilmStep step, int frame, int index) { Move(std::move(step), frame, index, frame - 1); }
  void MoveRightEditButton(FilmStep step, int frame, int index) { Move(std::move(step), frame, index, frame + 1); }
  void CopyEditButton(FilmStep step, int, int) { _copyData = std::move(step); }
  void PasteEditButton(int frame);
  void InsertTimelineFrame(int frame);

  // ---- Handlers of the panel
  void OnTappedSelectorButton(const std::string& type, const std::string& currentKey,
                              BehaviorEditSelectorView::Handler onSelected);
  void OnTappedOptionEditButton(const std::string& editCode, FilmStep step);

  // ---- Saving and loading
  /// Returns whether any step is incomplete.
  bool CheckValue() const;
  std::string OutputJson();
  std::string GetTimeline() const;
  bool CheckOutputPath() const;
  void ShowErrorView(std::string errorStr);
  void OnLoadFilmData(Film data);
  void ShowLoadFilmDataConfirmView(const std::string& cinemaAreaCode, const std::string& currentAreaCode);
  void OnSubmitLoadFilmData();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _behaviorEditPane, _behaviorEditSelectorView, _cinemaInformationEditView,
           _behaviorItemsEditView, _loadFilmView, _loadFilmConfirmView, _cinemaJsonView, _cinemaToolErrorView,
           _closeConfirmView, _lockLayer, _errorLockLayer, _cinemaInfoButton, _loadSourceButton, _saveFilmButton,
           _closeButton, _hideUIButton, _playButton, _resetPositionButton, _menuPane, _timelinePane);
    field("frame", _cinemaTimelineFrameTemplate);
    field("behavior", _cinemaBehaviorEditViewTemplate);
  }

 private:
  // Windows open above the lock layer, which blocks all other touches.
  void Open(BaseUIComponent& view);
  void Close(BaseUIComponent& view);

  void BindTools();
  void BindFiles();
  void BindLoading();
  bool Has(int frame) const { return _data && frame >= 0 && size_t(frame) < _data->Scenes.size(); }
  CinemaTimelineFrame& MakeFrame(int index);
  void Rebuild(int frame);
  void RefreshRow(bool isPositionReset);
  void ShowSeenFrames();
  void Move(FilmStep step, int frame, int index, int to);
  void MakePanel();
  void FitPanel();
  void RefreshSelected();

  /// Writes a file with this extension, or shows why that failed.
  void Save(const char* ending, const std::function<std::string()>& make);
  Task<> LoadByCode(std::string code);
  void LoadLocalFile();
  void Take(std::string text);

  WeakRef<YRScroll> _scroll;
  WeakRef<YRHorizontalLayout> _container;
  std::shared_ptr<Template> _cinemaTimelineFrameTemplate, _cinemaBehaviorEditViewTemplate;
  std::vector<WeakRef<CinemaTimelineFrame>> _frameList;
  WeakRef<BehaviorEditPane> _behaviorEditPane;
  WeakRef<CinemaBehaviorEditView> _cinemaBehaviorEditView;  // null until a step is selected
  WeakRef<BehaviorEditSelectorView> _behaviorEditSelectorView;
  WeakRef<CinemaInformationEditView> _cinemaInformationEditView;
  WeakRef<BehaviorItemsEditView> _behaviorItemsEditView;
  WeakRef<LoadFilmView> _loadFilmView;
  WeakRef<LoadFilmConfirmView> _loadFilmConfirmView;
  WeakRef<CinemaJsonView> _cinemaJsonView;
  WeakRef<CinemaToolErrorView> _cinemaToolErrorView;
  WeakRef<YRConfirmWindow> _closeConfirmView;
  WeakRef<YRImage> _lockLayer, _errorLockLayer;
  WeakRef<YRBaseButton> _cinemaInfoButton, _loadSourceButton, _saveFilmButton, _closeButton, _hideUIButton, _playButton,
      _resetPositionButton;
  WeakRef<BaseUIComponent> _menuPane, _timelinePane;

  WeakRef<Halvo::ContentLoader> _loader;
  Film _data;
  Film _offered;  // loaded film that the user has yet to accept
  FilmStep _copyData;
  FilmStep _selected;  // step that the panel shows
  std::string _areaId;
  ScopedSubscription _loading;
};

}  // namespace Halvo
