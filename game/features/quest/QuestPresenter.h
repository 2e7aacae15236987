#pragma once
#include "game/features/quest/QuestClear.h"
#include "game/features/quest/QuestPanels.h"
#include "game/features/quest/QuestProgress.h"
#include "game/features/quest/QuestShortcuts.h"
#include "game/features/quest/archive/Archives.h"
#include "game/features/quest/ranking/QuestRanking.h"
#include "game/features/quest/spot/SpotQuests.h"
#include "game/framework/BasePresenter.h"

namespace Halvo {

/// Presenter of the quest scene. Connects its sub-presenters with each other.
class QuestPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return ProjectScene::Quest().ToString(); }
  bool IsOpen() const override { return !_model->CurrentType.empty(); }
  void OnInitialize() override;
  void Close() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }
  void Publish(MethodTable& methods) override;

  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view, _panels, _progress, _clear, _shortcuts, _spots, _archives, _ranking);
  }

 private:
  std::vector<QuestSubPresenter*> Topics() const {
    return {_panels.Get(), _progress.Get(), _clear.Get(),  _shortcuts.Get(),
            _spots.Get(),  _archives.Get(), _ranking.Get()};
  }

  WeakRef<QuestView> _view;
  WeakRef<QuestPanels> _panels;
  WeakRef<QuestProgress> _progress;
  WeakRef<QuestClear> _clear;
  WeakRef<QuestShortcuts> _shortcuts;
  WeakRef<SpotQuests> _spots;
  WeakRef<Archives> _archives;
  WeakRef<QuestRanking> _ranking;
  std::shared_ptr<QuestModel> _model = std::make_shared<QuestModel>();
};

}  // namespace Halvo
