#pragma once
#include "game/features/information/NewsSigns.h"
#include "game/features/information/QuestSigns.h"
#include "game/features/information/SignTaps.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/BaseView.h"

namespace Halvo {

class InformationUIView final : public BaseView {
 public:
  InformationListView& List() const { return *_list; }
  void Initialize(const std::string& sceneName) override {
    BaseView::Initialize(sceneName);
    _list->Initialize(UITextureLoader());
  }
  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _list);
  }

 private:
  WeakRef<InformationListView> _list;
};

/// Presenter of the icons at the left edge. It stays open for the whole run.
class InformationUIPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return ProjectScene::InformationUI().ToString(); }
  void OnInitialize() override;
  void Close() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }
  void WaitToRequest() override;
  void Publish(MethodTable& methods) override;

  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view, _quests, _news, _taps);
  }

 private:
  void OnNotificationCheck(std::shared_ptr<NotificationInformationUIData> data);
  void PublishAbundance(MethodTable& methods);

  WeakRef<InformationUIView> _view;
  WeakRef<QuestSigns> _quests;
  WeakRef<NewsSigns> _news;
  WeakRef<SignTaps> _taps;
  std::shared_ptr<InformationUIModel> _model = std::make_shared<InformationUIModel>();
};

}  // namespace Halvo
