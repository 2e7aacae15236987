#pragma once
#include "game/features/notices/NoticeWays.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/ModalOpener.h"

namespace Halvo {

/// Presenter of the notices. Opened by their icon, and by itself at the first login of a day and after the tutorial.
/// Then a guided tour shows everything new.
class ApprisePresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return ProjectScene::Apprise().ToString(); }
  void OnInitialize() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }
  void Publish(MethodTable& methods) override;

  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view, _ways);
  }

 private:
  using News = std::shared_ptr<InformationNewsData>;
  using Drops = DataList<DropData>;

  // ---- Opening and closing
  void ShowPanel(bool isFirstAccess);
  void ShowPanelFromTutorialEnd();
  void ShowNow(bool isFirstAccess, bool isLoading);
  void ShowGuide(bool isWithPresents);
  void CloseView(bool doMotion, bool doResetSelfMode);
  News GetNews() const { return Ask(ProjectScene::InformationUI(), "GetInformationNews", News()); }
  void ShowNews(bool isFirstAccess);
  void OnChangePage(const std::string& page);

  // ---- Requests
  void RequestAppriseData();
  void RequestAnnounceList();
  Task<> RequestGiftList();
  Task<> RequestGiftReceive(std::string code);
  Task<> RequestGiftReceiveAll(bool showsResult);
  void ShowReceived(GiftGetItemWindow& window);
  void CloseReceived();
  void QueueDrops(const Drops& drops);
  void CloseMilestone();

  WeakRef<AppriseView> _view;
  WeakRef<NoticeWays> _ways;
  ScreenLock _areaLock;      // lock over the area
  ScreenLock _receivedLock;  // lock below the window with received items
  ModalOpener _milestone;
  ScopedSubscription _opening;
  enum class Form { Normal, FirstAccess, TutorialEnd } _form = Form::Normal;
};

}  // namespace Halvo
