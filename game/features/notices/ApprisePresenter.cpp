#include "game/features/notices/ApprisePresenter.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/GardenPanels.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {
namespace {

constexpr auto CURTAIN = SceneCanvas::Apprise::Lock, WINDOW = SceneCanvas::Apprise::Base;

/// Bonus whose items have already flown to the player. Outlives the scene, which is opened again in each area.
std::weak_ptr<LoginBonusGetData> rewarded;

}  // namespace

void ApprisePresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("ShowPanel", *this, &ApprisePresenter::ShowPanel);
  methods.Add("ShowFirstAccessPanel", [this] { ShowPanel(true); });
  methods.Add("ShowPanelFromTutorialEnd", *this, &ApprisePresenter::ShowPanelFromTutorialEnd);
  methods.Add("IsEndTutorialApprise", [this] { return _isOpen && _form == Form::TutorialEnd; });
  methods.Add("CloseView", *this, &ApprisePresenter::CloseView);
  methods.Add("AskAnew", [this] {  // presents may have been received; during the guided tour all other data is current
    if (!_isOpen) return;
    _form == Form::Normal ? RequestAppriseData() : void(Start(*this, RequestGiftList()));
  });
  methods.Add("RequestGiftList", [this] { Start(*this, RequestGiftList()); });  // a present has expired
  methods.Add("CloseAppriseScene", [this] { Main().CloseScene(ProjectScene::Apprise()); });
}

void ApprisePresenter::OnInitialize() {
  _view->Initialize(SceneName());
  _ways->Initialize(Main(), *_view);
  _ways->CloseView = [this] { CloseView(false, true); };
  _view->OnClose = [this] { CloseView(false, true); };
  _view->OnChangePage = [this](const std::string& page) { OnChangePage(page); };
  _view->OnAction = [this](const NoticeAction& action) { Start(*_ways, _ways->Open(action)); };
  _view->OnReceiveAll = [this] { Start(*this, RequestGiftReceiveAll(false)); };

  AppriseInformationView& news = _view->InformationView();
  news.BlogButton().OnClick([this] { Pipe(ProjectScene::CommonUI(), "OpenStaffBlog"); });
  news.ReadAnnounce = [this](const std::string& code) { Send(AnnounceReadCommand{.Code = code}, [] {}); };

  AppriseGiftView& gifts = _view->GiftView();
  gifts.GiftGetOnClick = [this](const std::string& code) { Start(*this, RequestGiftReceive(code)); };
  gifts.BulkGetButton().OnClick([this] { Start(*this, RequestGiftReceiveAll(true)); });
  gifts.BackListButton().OnClick([this] {
    _view->GiftView().ShowList();
    Start(*this, RequestGiftList());
  });
  gifts.HistoryButton().OnClick([this] {
    Send(GiftHistoryListCommand(), {*this, [this](const auto& reply) { _view->GiftView().SetHistoryData(reply); }});
  });
  _view->GetItemWindow().CancelButton().OnClick([this] { CloseReceived(); });
  _view->GetBulkItemWindow().CancelButton().OnClick([this] { CloseReceived(); });
  _view->TotalLoginBonusView().CloseButton().OnClick([this] { CloseMilestone(); });
  _view->LoginBonusView().OnItemClick = [this](const std::shared_ptr<BaseItemData>& item) {
    const Vec2 place{ViewConfiguration::SafeAreaLeft() - ViewConfiguration::SafeAreaFeelingRight() + 7,
                     ViewConfiguration::SafeAreaBottom() * -0.1f - 3};
    Pipe(ProjectScene::CommonUI(), "ShowItemWindow", item, place);
  };
}

// ---- Opening

void ApprisePresenter::ShowPanel(bool isFirstAccess) {
  constexpr double UNTIL_COVERED = 0.3;
  if (_isOpen) return CloseView(false, true);
  _isOpen = true;
  _form = isFirstAccess ? Form::FirstAccess : Form::Normal;
  _view->GiftView().ShowList();
  ShowNews(isFirstAccess);
  CloseGardenPanels(Main(), true, false, &ProjectScene::Apprise());
  Pipe(ProjectScene::InformationUI(), "ChangeSelectIcon", "news", true, false);
  const bool isLoading = Ask(ProjectScene::CommonUI(), "IsActiveLoading", false);
  if (isLoading) _opening = After(*this, UNTIL_COVERED, [this, isFirstAccess] { ShowNow(isFirstAccess, true); });
  else ShowNow(isFirstAccess, false);
}

void ApprisePresenter::ShowNow(bool isFirstAccess, bool isLoading) {
  if (isLoading) HideLoading(false);
  if (isFirstAccess) _areaLock = ScreenLock(CURTAIN, ModalOpener::DIM);
  if (!isFirstAccess || !isLoading) RequestAppriseData();
  if (isFirstAccess) return ShowGuide(false);
  _view->ShowUIMotion(false);
}

void ApprisePresenter::ShowGuide(bool isWithPresents) {
  _view->StartGuide(isWithPresents);
  _view->ShowUIMotion(true);
  if (!_view->TotalLoginBonusView().HasData()) return;
  _milestone.Open(_view->TotalLoginBonusView(), WINDOW);
  _view->ShowMilestone();
}

/// Opens the guided tour at the end of the tutorial. It receives all presents at once.
void ApprisePresenter::ShowPanelFromTutorialEnd() {
  if (_isOpen) return;
  _isOpen = true;
  _form = Form::TutorialEnd;
  Pipe(ProjectScene::Area(), "SetInformationMode");  // SetNormalMode then returns to playing mode
  Pipe(ProjectScene::InformationUI(), "ChangeSelectIcon", "news", true, true);
  ShowNews(true);
  _view->GiftView().BulkGetButton().Hide();
  const auto show = [this] {
    if (_isOpen) ShowGuide(true);
  };
  LockLocalFadeScreen(int(CURTAIN), 0.44f, 0, 0.5f, 0.24f, {*this, show});
}

void ApprisePresenter::ShowNews(bool isFirstAccess) {
  const News news = GetNews();
  if (!news) return;
  _view->UpdateNotification(*news, isFirstAccess);
  if (!news->Loginbonus || rewarded.lock() == news->Loginbonus) return;
  rewarded = news->Loginbonus;
  Drops drops;
  const LoginBonusGetData& bonus = *news->Loginbonus;
  for (const auto& kind : {bonus.Beginner, bonus.Normal, bonus.Special, bonus.Comeback}) {
    if (kind && size_t(kind->Step) < kind->List.size()) drops.push_back(kind->List[size_t(kind->Step)]->ToDrop());
  }
  if (!drops.empty()) QueueDrops(drops);
}

/// Marks a page's news as seen, in the record that the icons share.
void ApprisePresenter::OnChangePage(const std::string& page) {
  const News news = GetNews();
  if (!news || page == AppriseView::GIFT) return;
  if (page == AppriseView::LOGIN_BONUS) news->Loginbonus = nullptr;
  else news->Announce = nullptr, news->Pickup = nullptr;
  if (page == AppriseView::INFORMATION && _form != Form::Normal) RequestAnnounceList();
}

// ---- Closing

void ApprisePresenter::CloseView(bool, bool doResetSelfMode) {
  if (!std::exchange(_isOpen, false)) return;
  const bool isTutorialEnd = _form == Form::TutorialEnd;
  if (doResetSelfMode) Pipe(ProjectScene::Area(), "SetNormalMode");
  Pipe(ProjectScene::InformationUI(), "ChangeSelectIcon", "news", false, isTutorialEnd);
  if (_form == Form::FirstAccess)
    LoadingScreenLock(Main(), TipsType::None, false).Detach();  // the area continues behind the loading screen
  else if (_opening.Active()) HideLoading();  // the loading screen was shown for this panel, which won't open now
  _opening.Cancel();
  _areaLock.Release();
  if (isTutorialEnd) UnlockLocalFadeScreen(int(CURTAIN));
  CloseReceived();
  _milestone.Close();
  _view->GiftView().BulkGetButton().Show();
  _view->HidePanel();
  const float delay = _form == Form::Normal ? 0 : isTutorialEnd ? 1 : 1.4f;
  Pipe(ProjectScene::GlobalUI(), "StartReservationDropItem", delay);
  Pipe(ProjectScene::InformationUI(), "EndFirstAppriseNews");
  Pipe(ProjectScene::Area(), "FirstAccessOnTheDay");
}

void ApprisePresenter::CloseMilestone() {
  if (_view->TotalLoginBonusView().HasData()) _view->ShowMilestone();
  else _milestone.Close();
}

// ---- Requests

/// Loads the announcements. The server then counts them as seen.
void ApprisePresenter::RequestAnnounceList() {
  Send(AnnounceListCommand(), {*this, [this](const auto& reply) { _view->InformationView().SetData(reply); }});
}

void ApprisePresenter::RequestAppriseData() {
  RequestAnnounceList();
  Send(AnnounceLpListCommand(), {*this, [this](const auto& reply) { _view->SetupPickupView(*reply); }});
  Start(*this, RequestGiftList());
  Send(LoginBonusGetCommand(), {*this, [this](const auto& reply) { _view->SetupLoginBonusView(*reply, false); }});
}

Task<> ApprisePresenter::RequestGiftList() {
  const auto reply = co_await Send(GiftListCommand());
  const int count = int(reply->List.size());
  reply->Notification = count;
  Main().SetGiftCount(count);
  _view->UpdateTabNotification(AppriseView::GIFT, count);
  _view->GiftView().SetData(reply);
  Pipe(ProjectScene::InformationUI(), "OnReceiveGift", reply);
}

Task<> ApprisePresenter::RequestGiftReceive(std::string code) {
  GiftReceiveCommand command;
  command.Code = std::move(code);
  const auto reply = co_await Send(std::move(command));
  if (_isOpen && !reply->Drops.empty()) {
    _view->ShowReceived(*reply->Drops[0]);
    ShowReceived(_view->GetItemWindow());
  }
  QueueDrops(reply->Drops);
  co_await RequestGiftList();
}

Task<> ApprisePresenter::RequestGiftReceiveAll(bool showsResult) {
  const auto reply = co_await Send(GiftReceiveAllCommand());
  const bool hasItems = !reply->Drops.empty();  // false if all presents had expired
  if (_isOpen && showsResult && hasItems) ShowReceived(_view->GetBulkItemWindow());
  QueueDrops(reply->Drops);
  co_await RequestGiftList();
}

void ApprisePresenter::ShowReceived(GiftGetItemWindow& window) {
  _view->PlaceOverPanel(window);
  _receivedLock = ScreenLock(WINDOW, 0, true);  // keeps the panel bright and the area dim
  window.Show();
}

void ApprisePresenter::CloseReceived() {
  for (auto* const window : {&_view->GetItemWindow(), &_view->GetBulkItemWindow()}) window->Hide();
  _receivedLock.Release();
}

/// Lets received items fly to the player: when the notices close, or now if they have closed.
void ApprisePresenter::QueueDrops(const Drops& drops) {
  Pipe(ProjectScene::GlobalUI(), "ReservationDropItem", drops);
  if (!_isOpen) Pipe(ProjectScene::GlobalUI(), "StartReservationDropItem", 0.f);
  Pipe(ProjectScene::GlobalUI(), "RequestNotificationCheck", true, DataList<BaseItemData>(drops.begin(), drops.end()));
}

REGISTER_COMPONENT(ApprisePresenter);

}  // namespace Halvo
