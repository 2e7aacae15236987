#include "game/features/quest/ranking/RankingMessageView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/VeskClock.h"
#include "game/features/quest/QuestPanelFormat.h"

namespace Halvo {

static constexpr int DATE_SIZE = 10;

void RankingMessageView::ShowCounting(bool isGroup, const RankingGetTermData* term) {
  const auto result = term ? term->Result : nullptr;
  ShowTitle(isGroup ? "グループランキング集計中" : "ランキング集計中", {-1, -9.5f},
            result ? "ランキング発表：" + DateUtility::EndTerm(result->Start, DATE_SIZE, "", true) + "頃" : "");
  ShowBalloon("ちょっと\n待っててね！", false);
  ShowPeople(false);
}

void RankingMessageView::ShowPreparing(const RankingGetTermData* term) {
  const auto entry = term ? term->Entry : nullptr;
  ShowTitle("グループランキング準備中", {0, -10.5f},
            entry ? "参加締切：" + DateUtility::EndTerm(entry->End, DATE_SIZE, "まで", true) : "");
  ShowBalloon("ランキングポイントGETで\n参加できるよ！", true);
  ShowPeople(false);
}

void RankingMessageView::ShowInvitation() {
  ShowTitle("全体ランキング開催中", {-1, -25.5f}, "");
  ShowBalloon("ランキングポイントGETで\n参加できるよ！", true);
  ShowPeople(false);
}

void RankingMessageView::ShowMissed() {
  ShowTitle("グループランキングの\n参加期限が過ぎました", {0, -17}, "");
  ShowBalloon("次回ランキングに\n参加してね！", false);
  ShowPeople(true);
}

void RankingMessageView::ShowTitle(const char* text, Vec2 place, std::string term) {
  constexpr float WIDTH = 252, ONE_LINE = 46, TWO_LINES = 60;
  const bool isLong = std::string_view(text).find('\n') != std::string_view::npos;
  _disableTitle->SetSize(WIDTH, isLong ? TWO_LINES : ONE_LINE).SetPosition(place);
  _disableTitleText->SetText(text);
  _disableTermText->SetText(std::move(term));
}

void RankingMessageView::ShowBalloon(const char* text, bool isInvitation) {
  constexpr float EDGES = 32;
  constexpr float TAIL = 12, SHORT_TAIL = 8;        // width of the tail on the left side
  constexpr float NEARER = 0.92f, NEAREST = 0.86f;  // line spacing, reduced by 10 and 17 hundredths of the font size
  _disableBallonText->TextComponent().LineSpacing = isInvitation ? NEAREST : NEARER;
  _disableBallonText->SetText(text);
  const float width = _disableBallonText->TextPreferredWidth() + EDGES;
  if (isInvitation) {
    constexpr float MIN = 139;
    const float wider = std::max(0.f, width - MIN);
    _disableBallon->SetImage(QuestSprite("ranking-balloon"))
        .SetImageType(Fill::Sliced)
        .SetSize(MIN + wider, 55)
        .SetPosition(28 + wider / 2, -90.5f);
    _disableBallonText->SetColor(0xE99031).Rotate(0).SetOffsetMin(SHORT_TAIL, 3).SetOffsetMax(0, -11);
  } else {
    constexpr Vec2 SIZE{91, 68};
    const Vec2 size = SIZE * std::max(1.f, width / SIZE.x);
    _disableBallon->SetImage(QuestSprite("ranking-balloon-small"))
        .SetImageType(Fill::Simple)
        .SetSize(size.x, size.y)
        .SetPosition(69.5f, -91);
    _disableBallonText->SetColor(0x99784C).Rotate(16).SetOffsetMin(TAIL, 0).SetOffsetMax(0, 0);
  }
}

void RankingMessageView::ShowPeople(bool isSad) {
  _disableViz->SetImage(QuestSprite(isSad ? "vav-sad" : "vav"));
  _disableViz->SetSize(isSad ? 86 : 87, isSad ? 121 : 122).SetPosition(isSad ? -76.5f : -75.5f, 7.5f);
  _disableRovuvu->SetImage(isSad ? QuestSprite("non-sad") : Resources::Get<Sprite>("ui/non"));
  _disableRovuvu->SetSize(isSad ? 33 : 35, isSad ? 33 : 39);
}

REGISTER_COMPONENT(RankingMessageView);

}  // namespace Halvo
