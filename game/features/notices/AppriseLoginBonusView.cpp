#include "game/features/notices/AppriseLoginBonusView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/SoundManager.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/URLConfiguration.h"
#include "game/core/services/VeskClock.h"
#include "game/features/notices/AppriseInformationView.h"
#include "game/framework/SceneCanvas.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"
#include "game/platform/AnalyticsManager.h"
#include "game/platform/AttributionManager.h"
#include "game/ui/effects/YREffectManager.h"
#include "game/ui/toolkit/Pictures.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {
namespace {

constexpr int ROW = 3;          // number of days in each row
constexpr Vec2 STEP{64, 74};    // distance between two days
constexpr float FIRST_ROW = 6;  // space above the first row, for its labels

void PlayGlitter(const YRImage& stamp) {
  const float scale = ViewConfiguration::EffectCanvasScale * 0.7f;
  const int order = SceneCanvasManager::Instance().GetSortingOrder(ProjectScene::Apprise().ToString(),
                                                                   int(SceneCanvas::Apprise::Base));
  YREffectManager::Instance().Play(EffectType::CommonGlitterbutton, SortingLayerDefine::FrontUI, order, &stamp.Host(),
                                   {0, stamp.Height() / -2, 0}, {scale, scale});
  SoundManager::Instance().PlaySe(SoundConstant::SoundSorceShine);
}

}  // namespace

// ---- Day

void LoginBonusItem::SetData(const LoginBonusItemData& item, int day, WeakRef<ITextureLoader> loader) {
  _dayLabel->SetText(StringUtility::join(day, "日目"));
  _labelTab->SetColor(item.Tag == "recommend" ? 0xFFADD3 : 0x78DBAD);
  _itemThumbnail->SetValueText(item.Value, TextAnchor::LowerRight, 8);
  _itemThumbnail->LoadItem(item, loader);
}

void LoginBonusItem::HasItem(float delay, bool doEffect) {
  Node& stamp = _getIcon->Host();
  HideGet();
  _getIcon->SetColor(0xFFFFFF, 0).Show();
  stamp.SetScale({1.36f, 1.36f});
  Motion::Fade(_getIcon->ImageComponent(), 1, 0.1f).Delay(delay);
  Motion::Scale(stamp, {1, 1}, 0.34f).With(Ease::OutBack).Delay(delay).BindTo(*this).OnStart([this, doEffect] {
    if (doEffect && Host().ActiveInTree()) PlayGlitter(*_getIcon);
  });
}

void LoginBonusItem::HideGet() {
  Motion::Cancel(_getIcon->Host());
  Motion::Cancel(_getIcon->ImageComponent());
  _getIcon->Hide();
}

// ---- Page of one bonus

void BaseLoginBonusView::SetData(std::shared_ptr<LoginBonusData> bonus, const std::string& picture,
                                 WeakRef<ITextureLoader> loader) {
  _bonus = std::move(bonus);
  if (!picture.empty()) {
    Pictures::Replace(*_backgroundImage, {URLConfiguration::GetInformationImageURL(picture, "loginbonus")}, loader);
  }
  const std::string& url = _bonus->Url;
  _detailButton->Host().SetActive(!url.empty());
  _detailButton->OnClick([this, url] { OnLinkClick(url); });
  _termText->SetText(TermText(_bonus->Term.get()));
  if (_scroll) MakeDays(_bonus->List.size());
  for (size_t i = 0; i < _days.size(); ++i) {
    _days[i]->Host().SetActive(i < _bonus->List.size());
    if (i >= _bonus->List.size()) continue;
    _days[i]->SetData(*_bonus->List[i], int(i + 1), loader);
    _days[i]->OnTappedHandler = [this, item = _bonus->List[i]] { OnItemClick(item); };
  }
  if (_nextBalloon) ShowNext(loader);
}

/// Creates the days and scrolls to today's row.
void BaseLoginBonusView::MakeDays(size_t count) {
  while (_days.size() < count) {
    const size_t i = _days.size();
    auto& day = UIComponentFactory::Make<LoginBonusItem>("notice/Day");
    day.AddTo(*_grid);
    day.SetPosition(float(i % ROW) * STEP.x, -FIRST_ROW - float(i / ROW) * STEP.y);
    _days.push_back(day);
  }
  const size_t rows = (count + ROW - 1) / ROW;
  const float height = FIRST_ROW + float(rows) * STEP.y, hidden = height - _scroll->Height();
  _scroll->SetViewportSize(_scroll->Width(), height, true);
  const float today = float(_bonus->Step / ROW) * STEP.y;
  if (hidden > 0) _scroll->SetVerticalScrollPosition(1 - std::clamp(today / hidden, 0.0f, 1.0f));
}

void BaseLoginBonusView::ShowNext(WeakRef<ITextureLoader> loader) {
  const size_t next = size_t(_bonus->Step) + 1;
  const bool isComplete = next >= _bonus->List.size();
  const double end = _bonus->Term ? _bonus->Term->End : 0;  // time at which the last day begins
  const bool isLastDay = end > 0 && end <= double(Time::ToMilliseconds(VeskClock::UtcNow()));
  _nextBalloon->Host().SetActive(!isComplete && !isLastDay);
  _endBalloon->Host().SetActive(isComplete);
  if (isComplete) return;
  const auto item = _bonus->List[next];
  _nextThumbnail->SetValueText(item->Value, TextAnchor::Lower, 10);
  _nextThumbnail->LoadItem(*item, loader);
  _nextButton->OnClick([this, item] { OnItemClick(item); });
}

void BaseLoginBonusView::ShowGetEffect() {
  constexpr float FIRST = 0.12f, NEXT = 0.09f;
  if (!_bonus) return;
  for (int i = 0; i <= _bonus->Step && size_t(i) < _days.size(); ++i) {
    _days[size_t(i)]->HasItem(FIRST + NEXT * float(i), i == _bonus->Step);
  }
}

void BaseLoginBonusView::HideGet() {
  for (auto& day : _days) day->HideGet();
}

// ---- All bonuses

void AppriseLoginBonusView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _kinds = {{"Base", _baseView, _baseButton},
            {"Beginner", _beginnerView, _beginnerButton},
            {"Special", _specialView, _specialButton},
            {"Comeback", _comebackView, _comebackButton}};
  for (const Kind& kind : _kinds) {
    kind.View->OnItemClick = [this](std::shared_ptr<BaseItemData> item) { OnItemClick(std::move(item)); };
    kind.View->OnLinkClick = [this](const std::string& url) { OnLinkClick(url); };
    kind.Button->OnClick([this, code = kind.Code] { ChangeView(code); });
  }
}

void AppriseLoginBonusView::SetData(const LoginBonusGetData& data, bool isFirstAccess) {
  constexpr float GAP = 6;
  const auto picture = [](auto& bonus, auto field) { return bonus ? (*bonus).*field : std::string(); };
  SetKind(0, data.Normal, picture(data.Normal, &LoginBonusData::Image));
  SetKind(1, data.Beginner, picture(data.Beginner, &LoginBonusData::Image));
  SetKind(2, data.Special, picture(data.Special, &LoginBonusData::Code));
  SetKind(3, data.Comeback, picture(data.Comeback, &LoginBonusData::Code));
  float x = _baseButton->X();
  for (const Kind& kind : _kinds) {
    kind.Button->Host().SetActive(kind.IsRunning || &kind == &_kinds[0]);
    kind.Button->SetPosition(x, kind.Button->Y());
    if (kind.Button->IsActive()) x += kind.Button->Width() + GAP;
  }
  if (isFirstAccess && data.Beginner && data.Beginner->Step == 6) AttributionManager::TrackLoginDay7();
  const auto track = [](const char* event, const std::shared_ptr<LoginBonusData>& bonus) {
    if (!bonus) return;
    AnalyticsManager::Instance().TrackWithProperties(event, {{"ログボ日数", std::to_string(bonus->Step + 1)}});
  };
  track(AnalyticsManager::Event_LoginBonus_Beginner, data.Beginner);
  track(AnalyticsManager::Event_LoginBonus_Comeback, data.Comeback);
}

void AppriseLoginBonusView::SetKind(size_t kind, const std::shared_ptr<LoginBonusData>& bonus,
                                    const std::string& picture) {
  _kinds[kind].IsRunning = bonus != nullptr;
  if (bonus) _kinds[kind].View->SetData(bonus, picture, _textureLoader);
}

std::vector<std::string> AppriseLoginBonusView::Codes() const {
  std::vector<std::string> codes;
  for (const size_t kind : {1, 3, 2, 0}) {
    if (_kinds[kind].IsRunning) codes.push_back(_kinds[kind].Code);
  }
  return codes;
}

void AppriseLoginBonusView::ChangeView(const std::string& code, double stampsDelay) {
  _stamps.Cancel();
  for (Kind& kind : _kinds) {
    const bool isChosen = kind.Code == code && kind.Button->IsActive();
    isChosen ? kind.Button->Select() : kind.Button->Unselect();
    kind.View->Host().SetActive(isChosen);
    if (!isChosen) continue;
    kind.IsChecked = true;
    kind.View->HideGet();
    _stamps = After(*this, stampsDelay, [view = kind.View] { view->ShowGetEffect(); });
  }
}

bool AppriseLoginBonusView::IsChecked(const std::string& code) const {
  const auto kind = std::ranges::find(_kinds, code, &Kind::Code);
  return kind != _kinds.end() && kind->IsChecked;
}

void AppriseLoginBonusView::Reset() {
  for (const Kind& kind : _kinds) kind.View->HideGet();
}

// ---- Milestones

void TotalLoginBonusView::UpdateData(DataList<LoginBonusCumulativeData> milestones) {
  _milestones = std::move(milestones);
  _shown = 0;
}

void TotalLoginBonusView::ShowNext(WeakRef<ITextureLoader> loader) {
  const LoginBonusCumulativeData& milestone = *_milestones[_shown];
  _congratulationText->SetText("祝" + Format::N0(milestone.Days) + "日ログイン！");
  _itemNameText->SetText(milestone.List.empty() ? "" : milestone.List[0]->Name);
  _itemThumbnail->UnsetImage();
  if (!milestone.List.empty()) {
    _itemThumbnail->SetValueText(milestone.List[0]->Value, TextAnchor::Lower, 10);
    _itemThumbnail->LoadItem(*milestone.List[0], loader);
  }
  Motion::Cancel(Host());
  Hide();
  Host().SetScale({0.7f, 0.7f});
  const float delay = _shown++ == 0 ? 0 : 0.15f;
  Motion::Scale(Host(), {1, 1}, 0.26f).With(Ease::OutBack).Delay(delay).OnStart([this] { Show(); });
}

REGISTER_COMPONENT(LoginBonusItem);
REGISTER_COMPONENT(BaseLoginBonusView);
REGISTER_COMPONENT(AppriseLoginBonusView);
REGISTER_COMPONENT(TotalLoginBonusView);

}  // namespace Halvo
