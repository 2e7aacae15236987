#include "game/features/map/AreaListPopup.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/content/ContentLoader.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SetVisible.h"

namespace Halvo {

void AreaListPopup::Initialize(WeakRef<ContentLoader> loader) {
  _contentLoader = std::move(loader);
  _minizo->Host().SetRotation(4);
  HideUIMotion();
}

void AreaListPopup::HideUIMotion() {
  _loading.Cancel();
  Motion::Cancel(CanvasGroup());
  CanvasGroup().Alpha = 0;
  Hide();
}

void AreaListPopup::UpdateAndShow(const AreaMapInfoData& area, bool isEventLock, const std::string& currentStory) {
  const auto& motion = MotionParameter::Instance();
  const float seconds = motion.AreaPopUpDuration + 0.1f;
  Show();
  UpdateData(area, isEventLock, currentStory);
  Motion::Cancel(Host());
  Host().SetScale({1.08f, 1.08f});
  Motion::Scale(Host(), {1, 1}, seconds).With(motion.AreaPopUpEase);
  SetPosition(0, 6);
  Motion::MoveY(Host(), 0, seconds).With(motion.AreaPopUpEase);
  Motion::Cancel(_minizo->Host());
  _minizo->SetPosition(-6.8f, 1.7f);
  if (!isEventLock) Motion::MoveY(_minizo->Host(), 9.7f, 0.24f).With(Ease::OutQuad).Loops(4).Delay(0.3f);
  Motion::Cancel(CanvasGroup());
  CanvasGroup().Alpha = 0;
  Motion::Fade(CanvasGroup(), 1, 0.32f).With(Ease::OutCubic);
}

// ---- Content

/// Returns the word "ストーリー" and its number in two lines, without the rest of the title.
static std::string StoryLabel(const std::string& title) {
  const std::string word = "ストーリー";
  size_t end = title.find(' ');
  if (end == title.npos) end = title.find("　");
  std::string label = title.substr(0, end);
  for (size_t at = 0; (at = label.find(word, at)) != label.npos;) {
    at += word.size();
    label.insert(at, "\n");
  }
  return label;
}

static std::string PinkText(const std::string& text) { return StringUtility::ColorTag(YRColor::PinkFF7C79, text); }

void AreaListPopup::UpdateData(const AreaMapInfoData& area, bool isEventLock, const std::string& currentStory) {
  const AreaMapInfoQuestData* const quest = area.Quest.get();
  std::string end;
  if (area.Type == "onTimeEvent") {
    ShowLabel(&_event, "イベント開催中");
    ShowProgress(quest, area.Term.get(), isEventLock);
    if (!area.IsArchive) end = PinkText("※この浮島はおもいで諸島には移動しません。");
  } else if (area.Type == "event") {
    const bool isOpen = quest && quest->Term;
    ShowLabel(isOpen ? &_archive : nullptr);
    ShowProgress(isOpen ? quest : nullptr, isOpen ? quest->Term.get() : nullptr, isEventLock);
    if (area.AreaTerm) {
      const auto day = Time::Split(DateTimeUtility::ToJSTDateTimeFromUTCMillisec(area.AreaTerm->End));
      end = PinkText(
          StringUtility::join("公開期間：", day.Year, "/", Format::D2(day.Month), "/", Format::D2(day.Day), "まで"));
    }
  } else {
    const bool isOn = area.Type == "story" && quest && quest->Step > 0 && quest->Total > 0;
    ShowLabel(isOn ? &_base : nullptr, StoryLabel(currentStory));
    ShowProgress(isOn ? quest : nullptr, nullptr, false);
    _labelText->SetPosition(-12, -5);
  }
  ShowEnd(std::move(end));
  std::string name = area.Name;
  std::erase(name, '\n');
  _areaTitleText->SetText(std::move(name));
  _areaDescriptionText->SetText(area.Description);
  ShowLock(area);
  _areaImage->SetColor(0xFFFFFF, 0);
  _loading = Start(*this, LoadPicture(area.Code));
}

void AreaListPopup::ShowLabel(const Kind* kind, std::string text) {
  SetVisible(*_labelBack, kind);
  SetVisible(*_labelFront, kind);
  SetVisible(*_minizo, kind);
  _labelText->SetText(kind ? std::move(text) : "");
  if (!kind) return;
  _minizo->SetImage(kind->Minizou);
  _labelFront->SetImage(kind->LabelFront);
  _labelBack->SetImage(kind->LabelBack);
}

/// Shows the quest's progress and term. Without progress, the label and the term move into its place.
void AreaListPopup::ShowProgress(const AreaMapInfoQuestData* quest, const TermData* term, bool isEventLock) {
  const bool isOn = quest && quest->Step > 0 && quest->Total > 0 && !isEventLock, hasTerm = term && term->End > 0;
  SetVisible(*_questNumberImage, isOn);
  if (isOn) _questNumberText->SetText(StringUtility::join(quest->Step, "/", quest->Total));
  _labelText->SetPosition(isOn ? -12 : -32, 3);
  _term->SetPosition(isOn ? -17 : -37, 10);
  SetVisible(*_term, hasTerm);
  if (hasTerm) _term->UpdateData(*term);
  else _term->StopTimer();
}

void AreaListPopup::ShowEnd(std::string text) {
  const float y = text.empty() ? 22 : 27;  // y of the buttons
  _submitButton->SetPosition(-85, y);
  _cancelButton->SetPosition(77, y);
  SetVisible(*_endDescriptionText, !text.empty());
  _endDescriptionText->SetText(std::move(text));
}

void AreaListPopup::ShowLock(const AreaMapInfoData& area) {
  SetVisible(*_areaLockContainer, area.IsLocked);
  area.IsLocked ? _submitButton->Disable() : _submitButton->Enable();
  if (!area.IsLocked) return;
  _areaLockText->SetText("解放条件：" + (area.Conditions.empty() ? "" : area.Conditions.front()->Description));
  constexpr float LINE = 14, FRAME = 10, TOP = -150;
  const float lines = LINE * float(1 + std::ranges::count(_areaLockText->Text(), '\n'));
  _areaLockText->SetSize(_areaLockText->Width(), lines + 4);
  _areaLockContainer->SetSize(_areaLockText->X() + _areaLockText->TextPreferredWidth(), lines + FRAME);
  _areaLockContainer->SetPosition(_areaLockContainer->X(), lines > LINE ? TOP + 4 : TOP);
}

Task<> AreaListPopup::LoadPicture(std::string code) {
  if (!_contentLoader) co_return;
  const auto picture = co_await Try(_contentLoader->LoadAreaListSprite("thumb_area_thumbnail_" + code));
  if (!picture || !*picture.Value) co_return;
  _areaImage->SetImage(*picture.Value);
  Motion::Fade(_areaImage->ImageComponent(), 1, 0.24f);
}

REGISTER_COMPONENT(AreaListPopup);

}  // namespace Halvo
