#pragma once
#include "game/features/quest/QuestModel.h"
#include "game/features/quest/QuestView.h"
#include "game/framework/SubPresenter.h"

namespace Halvo {

/// One matter of quests. All share what is known of them, and the panels.
class QuestSubPresenter : public SubPresenter {
 public:
  void Initialize(IMainPresenter& main, QuestView& view, std::shared_ptr<QuestModel> model) {
    SubPresenter::Initialize(main, view.Loader());
    _view = view;
    _model = std::move(model);
    OnInitialize();
  }

 protected:
  /// The panels are made later: what they call belongs into View().Actions now.
  virtual void OnInitialize() {}
  QuestView& View() const { return *_view; }
  QuestModel& Model() const { return *_model; }

 private:
  WeakRef<QuestView> _view;
  std::shared_ptr<QuestModel> _model;
};

}  // namespace Halvo
