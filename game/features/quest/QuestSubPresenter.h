#pragma once
#include "game/features/quest/QuestModel.h"
#include "game/features/quest/QuestView.h"
#include "game/framework/SubPresenter.h"

namespace Halvo {

/// Presenter for one part of the quest scene. All parts share one model and one view.
class QuestSubPresenter : public SubPresenter {
 public:
  void Initialize(IMainPresenter& main, QuestView& view, std::shared_ptr<QuestModel> model) {
    SubPresenter::Initialize(main, view.Loader());
    _view = view;
    _model = std::move(model);
    OnInitialize();
  }

 protected:
  /// Called once the model and the view are set. Panels are created later, so callbacks from them must be set in
  /// View().Actions here.
  virtual void OnInitialize() {}
  QuestView& View() const { return *_view; }
  QuestModel& Model() const { return *_model; }

 private:
  WeakRef<QuestView> _view;
  std::shared_ptr<QuestModel> _model;
};

}  // namespace Halvo
