#include "game/features/abundance/AbundanceView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"
#include "game/framework/MotionParameter.h"

namespace Halvo {
namespace {

constexpr double MINUTE = 60'000, HOUR = 60 * MINUTE;

std::string Pink(std::string_view text) { return StringUtility::ColorTag(YRColor::PinkFF7C79, text); }

}  // namespace

double TimeLeft(double end) { return end - double(Time::ToMilliseconds(VeskClock::UtcNow())); }

std::string TimeLeftText(double milliseconds) {
  if (milliseconds > HOUR) return StringUtility::join(int64_t(milliseconds / HOUR), "時間");
  return milliseconds > MINUTE ? DateUtility::formatDisitColon(int(milliseconds / 1000)) : "";
}

void AbundanceBonusView::UpdateData(const AbundanceDetailEventData& event) {
  const bool isLong = event.EffectTime > HOUR;
  _bonusTimeText->SetText(StringUtility::join(
      StringUtility::SizeTag(16, "+"), int64_t(event.EffectTime / (isLong ? HOUR : MINUTE)), isLong ? "時間" : "分"));
  const std::string end = event.Term ? DateUtility::EndTerm(event.Term->End, 7, "", false) : "";
  _termText->SetText(end.empty() ? "" : "期間\n" + end + "\nまで");
}

void AbundanceDetailView::ShowUIMotion() {
  if (!_activeLabel->IsActive()) return;
  Node& label = _activeLabel->Host();
  Motion::Cancel(label);
  label.SetScale({0.74f, 0.74f});
  Motion::Scale(label, {1, 1}, 0.32f).With(MotionParameter::Instance().UIBtnOverEase);
}

void AbundanceDetailView::UpdateData(const AbundanceDetailData& details) {
  UpdateStatus(details);
  _termText->SetText(StringUtility::join("発動時間 ", details.BaseTime / MINUTE, "分"));
}

static std::string RunningText(double left) {
  const std::string time = TimeLeftText(left);
  if (!time.empty()) return "終了まであと" + Pink(time);
  return Pink(left > 0 ? "まもなく終了！" : "終了しました");
}

static std::string FillingText(int missing) {
  if (missing <= 0) return Pink("発動できるよ！");
  const std::string count = StringUtility::SizeTag(18, std::to_string(missing));
  return StringUtility::SizeTag(10, "収穫物あと" + count + "個で発動！");
}

void AbundanceDetailView::UpdateStatus(const AbundanceData& status) {
  const double left = TimeLeft(status.Expire);
  const int missing = status.Max - status.Current;
  _activeLabel->Host().SetActive(status.IsActive && left > 0);
  _startButton->Host().SetActive(!status.IsActive);
  missing > 0 ? _startButton->Disable() : _startButton->Enable();
  _statusText->SetText(status.IsActive ? RunningText(left) : FillingText(missing));
}

void AbundanceDetailView::UpdateBonus(const AbundanceDetailData& details) {
  if (details.Event) _bonusView->UpdateData(*details.Event);
  _bonusView->Host().SetActive(details.Event && details.IsEvent && (!details.IsActive || details.IsEventApplied));
}

void AbundanceStartDecorationView::ShowUIMotion() {
  Show();
  _title->Initialize();
  _title->SetSortingOrder(ProjectScene::Abundance(), 0);
  _title->SetAnimation("show", false);
}

REGISTER_COMPONENT(AbundanceBonusView);
REGISTER_COMPONENT(AbundanceDetailView);
REGISTER_COMPONENT(AbundanceStartDecorationView);
REGISTER_COMPONENT(AbundanceView);

}  // namespace Halvo
