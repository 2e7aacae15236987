// Gallery page with time bars, swiped items and a question.
#include "engine/data/Resources.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/VeskClock.h"
#include "game/gallery/ToolkitPage.h"
#include "game/ui/toolkit/YRLoopSlideController.h"
#include "game/ui/toolkit/YRPopupWindow.h"
#include "game/ui/toolkit/YRTimeBar.h"

namespace Gallery {

class Terms final : public BaseUIComponent {
 public:
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    field("days", _days);
    field("minutes", _minutes);
    field("seconds", _seconds);
    field("strip", _strip);
    field("plate", _plate);
    field("question", _question);
    field("answer", _answer);
  }
  void OnStart() override;

 private:
  static void Begin(YRTimeBar& bar, int left, int whole);
  void Answer(const char* words);

  WeakRef<YRTimeBar> _days, _minutes, _seconds;
  WeakRef<YRLoopSlideController> _strip;
  WeakRef<BaseUIComponent> _plate;
  WeakRef<YRPopupWindow> _question;
  WeakRef<YRText> _answer;
};

void Terms::OnStart() {
  constexpr int MINUTE = 60, DAY = 24 * 60 * MINUTE;
  Begin(*_days, 3 * DAY + MINUTE, 5 * DAY);
  Begin(*_minutes, 12 * MINUTE, 20 * MINUTE);
  Begin(*_seconds, 15, 20);

  constexpr std::pair<const char*, const char*> STORY[]{
      {"tulip-4", "チューリップが さいた"}, {"lamb", "ひつじが たべた"}, {"fish", "さかなは みていた"}};
  ElementList plates;
  for (auto& [picture, words] : STORY) {
    BaseUIComponent& plate = *_plate->Host().Clone().Get<BaseUIComponent>();
    plate.Host().Find("picture")->Get<YRImage>()->SetImage(Resources::Get<Sprite>(std::string("garden/") + picture));
    plate.Host().Find("words")->Get<YRText>()->SetText(words);
    plate.Show();
    plates.push_back(plate);
  }
  _strip->SetItemList(std::move(plates));
  _strip->Initialize(_strip->Width(), _strip->Height(), 250);
  _strip->Duration = 0.3f;

  _question->OnSubmitAction = [this] { Answer("いってらっしゃい！"); };
  _question->OnCancelAction = [this] { Answer("おなかが すくよ？"); };
  _question->SubmitButton->OnClick({*this, [this] { _question->OnSubmit(); }});
  _question->CancelButton->OnClick({*this, [this] { _question->OnCancel(); }});
}

void Terms::Begin(YRTimeBar& bar, int left, int whole) {
  const double now = double(Time::ToMilliseconds(VeskClock::UtcNow()));
  TermData term;
  term.End = now + left * 1000.;
  term.Start = term.End - whole * 1000.;
  bar.SetRestTime(term);
}

void Terms::Answer(const char* words) { _answer->SetText(words); }

REGISTER_COMPONENT(Terms);

}  // namespace Gallery
