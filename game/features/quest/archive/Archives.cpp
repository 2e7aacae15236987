#include "game/features/quest/archive/Archives.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/AreaAvatarStatus.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/SoundManager.h"
#include "game/framework/EnsureSuccess.h"
#include "game/protocol/BindingCommand.h"
#include "game/ui/toolkit/Hints.h"
#include "game/ui/windows/Prices.h"

namespace Halvo {

static const std::string BINDING = "Quest.UpdateStatus";
static constexpr const char* MANUAL = "memorialevent";

void Archives::OnInitialize() {
  QuestActions& actions = View().Actions;
  actions.OnTappedArchiveButton = {*this, [this] { OnTappedArchiveButton(); }};
  actions.OnTappedArchiveListButton = {*this, [this] { OpenArchiveListPanel(); }};
  PrepareWindows();
  Main().Binding(UserStatusBindingCommand(BINDING, {*this, [this](auto& status) {
                                                      if (status) OnBindUpdateUserStatus(*status);
                                                    }}));
}

void Archives::Publish(MethodTable& methods) {
  methods.Add("OpenArchivePanel", *this, &Archives::OpenArchivePanel);
  methods.Add("OpenArchiveListPanel", *this, &Archives::OpenArchiveListPanel);
  methods.Add("OnCheckArchiveTimeUp", *this, &Archives::OnCheckArchiveTimeUp);
  methods.Add("OpenFirstArchiveAttentionView", *this, &Archives::OpenFirstArchiveAttentionView);
}

void Archives::Close() { Main().Unbinding(BINDING); }

void Archives::PrepareWindows() {
  const auto buyGems = [this] { OpenBehindLoading(ProjectScene::GemShop(), "Open"); };
  const auto buySand = [this] { ShowDedazavShop(); };
  _archiveListView->OnTappedArchiveItem = [this](const std::shared_ptr<AreaMapInfoData>& event) {
    OnTappedArchiveItem(*event);
  };
  _archiveListView->GemBar().RightButton->OnClick(buyGems);
  _archiveListView->TimeSandBar().RightButton->OnClick(buySand);
  _archiveListView->AttentionButton().OnClick([this] { ShowAttention(); });
  Hints::Connect(_archiveListView->FaqButton(), Main(), MANUAL, SceneCanvas::Quest::Base);
  _archiveAttentionView->CloseButton().OnClick([this] { _attention.Close(); });

  for (ArchiveOfferView* const offer :
       std::initializer_list<ArchiveOfferView*>{_archiveEntryView.Get(), _archiveContinueView.Get()}) {
    offer->Initialize();
    offer->GemBar().RightButton->OnClick(buyGems);
    offer->BuyGemButton().OnClick(buyGems);
    const bool isContinue = offer == _archiveContinueView.Get();
    offer->OnStart = [this, isContinue](const ArchiveDays& days, bool isTesselCoin) {
      Confirm({Model().CurrentArchiveItemData, days, isTesselCoin}, isContinue);
    };
  }
  _archiveEntryView->OnClose = [this] {
    if (_offer == _archiveEntryView.Get()) HideOffer(true);  // the sale can also end when the dialog has closed
  };
  _archiveContinueView->CloseButton().OnClick(
      [this] { ShowArchiveEndView(Model().CurrentArchiveItemData->DisplayTitle(), ArchiveEndReason::EndedByPlayer); });

  const auto goBack = [this] { _question.Close(); };
  _archiveEntryConfirmView->CancelButton().OnClick(goBack);
  _archiveEndView->BackButton().OnClick(goBack);
  _archiveEndView->CloseButton().OnClick(goBack);
  _archiveEndView->SubmitButton().OnClick([this] { Start(*this, RequestArchiveClose()); });
}

void Archives::OnBindUpdateUserStatus(const UserStatusData& status) {
  const int gems = Prices::Gems(status);
  _archiveListView->SetBalance(gems, status.TimeSand);
  _archiveEntryView->SetBalance(gems, status.TimeSand);
  _archiveContinueView->SetBalance(gems, status.TimeSand);
}

void Archives::CloseWindows() {
  _request.Cancel();
  HideOffer(false);
  _question.Close();
  _attention.Close();
}

// ---- Panels

/// Opens the reopened event, or the list if there is none. Does nothing if the list is open already.
void Archives::OnTappedArchiveButton() {
  if (Model().ArchiveData) OpenArchivePanel();
  else if (Model().CurrentType != QuestLabel::ArchiveList) OpenArchiveListPanel();
}

void Archives::OpenArchivePanel() {
  _panels->OpenPanel(QuestLabel::Archive);
  if (Model().CurrentType == QuestLabel::Archive) ShowEndIfCleared();
}

void Archives::OpenArchiveListPanel() {
  if (!_panels->TogglePanel(QuestLabel::ArchiveList)) return;
  Pipe(ProjectScene::InformationUI(), "SetEventIconMode", std::string(QuestLabel::ArchiveList), false);
  const auto& list = Model().ArchiveListData;
  const bool isSaleOver = list && list->Sale && list->Sale->ExistSale() && list->Sale->ExpireSale();
  if (list && !isSaleOver) {
    _panels->ShrinkRankingButton(*_archiveListView);
    return ShowArchiveListPanel();
  }
  _request = Start(*this, LoadArchiveList());
}

Task<> Archives::LoadArchiveList() {
  constexpr double UNTIL_COVERED = 0.4;
  const LoadingScreenLock waiting(Main());
  co_await Seconds(UNTIL_COVERED);
  auto list = co_await Try(Send(ArchiveListCommand()));
  if (!list) _panels->CloseQuestView(true, true);
  Model().ArchiveListData = list.Take();
  View().SetPanel(QuestLabel::ArchiveList, *_archiveListView);
  _archiveListView->UpdateData(*Model().ArchiveListData, Main().ContentLoader());
  _panels->InitializeTab(*_archiveListView);
  Pipe(ProjectScene::Main(), "RequestUserInformationGet");
  ShowArchiveListPanel();
}

void Archives::ShowArchiveListPanel() {
  View().SetCurrentType(QuestLabel::ArchiveList);
  _archiveListView->ShowUIMotion();
  _panels->OnEventChange();
  if (!LocalPreferences::IsVerifiedFirstArchive.Get()) Hints::Open(Main(), MANUAL);
}

void Archives::ShowAttention() { _attention.Open(*_archiveAttentionView, SceneCanvas::Quest::Base); }

void Archives::OpenFirstArchiveAttentionView() {
  ShowAttention();
  LocalPreferences::IsVerifiedFirstArchive.Set(true);
}

// ---- Opening a past event

void Archives::OnTappedArchiveItem(const AreaMapInfoData& event) {
  if (event.Quest && event.Quest->Term && Model().ArchiveData) return OpenArchivePanel();
  _request = Start(*this, ShowArchiveEntryView(event.EventId));
}

bool Archives::WasAskedJustNow() const {
  constexpr double PAUSE = 1.001;
  const auto& last = _lastExcuteArchiveConditionGetCommandTime;
  return last && World::Now(Clock::Real) - *last < PAUSE;
}

Task<Archives::Conditions> Archives::RequestArchiveConditionGet(std::string eventId) {
  if (WasAskedJustNow()) co_return nullptr;
  _lastExcuteArchiveConditionGetCommandTime = World::Now(Clock::Real);
  co_return co_await Send(ArchiveConditionGetCommand{.EventId = std::move(eventId)});
}

Task<> Archives::ShowArchiveEntryView(std::string eventId) {
  ScreenLock lock(SceneCanvas::Quest::Base, ModalOpener::DIM);
  const Conditions conditions = co_await RequestArchiveConditionGet(std::move(eventId));
  if (!conditions) co_return;
  if (const auto& list = Model().ArchiveListData) {
    list->Sale = conditions->Sale;
    _archiveListView->ShowSale(list->Sale.get());
  }
  _archiveEntryView->UpdateData(*conditions);
  ShowOffer(*_archiveEntryView, conditions, std::move(lock));
}

void Archives::ShowOffer(ArchiveOfferView& offer, Conditions conditions, ScreenLock lock) {
  Model().CurrentArchiveItemData = std::move(conditions);
  _offer = offer;
  _offerLock = std::move(lock);
  offer.ShowUIMotion();
}

void Archives::HideOffer(bool doMotion) {
  _offerLock.Release();
  _question.Close();
  if (const auto offer = std::exchange(_offer, nullptr)) offer->HideUIMotion(doMotion);
}

void Archives::Confirm(ArchiveOrder order, bool isContinue) {
  _archiveEntryConfirmView->UpdateData(order, Model().ArchiveData != nullptr, isContinue);
  _archiveEntryConfirmView->SubmitButton().OnClick([this, order] { Start(*this, RequestArchiveOpen(order)); });
  _question.Open(*_archiveEntryConfirmView, SceneCanvas::Quest::Front);
}

Task<> Archives::RequestArchiveOpen(ArchiveOrder order) {
  constexpr double UNTIL_COVERED = 0.3, JOY = 4;
  LoadingScreenLock waiting(Main());
  _panels->CloseQuestView(false, true);
  co_await Seconds(UNTIL_COVERED);
  try {
    co_await EnsureSuccess(
        Send(ArchiveOpenCommand{
            .EventId = order.Event->EventId, .Days = order.Days->Days, .IsTesselCoin = order.IsTesselCoin}),
        Main());
  } catch (const RequestError& refused) {
    if (refused.IsOutcomeUnknown()) throw;
    ShowErrorToast("延長期限がきれました");
    co_return PipeWakeIfNotRunning(ProjectScene::InformationUI(), "RequestInformationGet");
  }
  waiting.Release();
  OnArchiveOpen();
  co_await Seconds(JOY);
  Pipe(ProjectScene::Area(), "QuestClearZoomOutAvatar");
}

void Archives::OnArchiveOpen() const {
  Pipe(ProjectScene::Main(), "RequestUserInformationGet");
  Pipe(ProjectScene::InformationUI(), "OnArchiveOpen");
  PipeWakeIfNotRunning(ProjectScene::InformationUI(), "RequestInformationGet");
  Pipe(ProjectScene::AreaUI(), "ResetPlantList");
  Pipe(ProjectScene::AreaUI(), "RequestPlantList", std::string("recommend_plant"), 1);
  SoundManager::Instance().PlaySe(SoundConstant::SoundSorceClearQuest);
  Pipe(ProjectScene::Area(), "QuestArchiveOpen");
}

/// Opens the shop that sells time sand.
void Archives::ShowDedazavShop() {
  _panels->CloseQuestView(false, true);
  const ProjectScene& shop = ProjectScene::DedazavShop();
  Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", AreaAvatarStatus::Shop);
  OpenShopBehindLoading(
      shop, [&shop] { return PipeCommand(shop, "OpenShop", PipeCommand::List("npc_dedazav", nullptr, "", "", "")); },
      {*this, [this] { Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", AreaAvatarStatus::Normal); }});
}

REGISTER_COMPONENT(Archives);

}  // namespace Halvo
