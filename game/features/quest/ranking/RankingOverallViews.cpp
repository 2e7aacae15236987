#include "game/features/quest/ranking/RankingOverallViews.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/features/quest/QuestPanelFormat.h"
#include "game/framework/MotionParameter.h"

namespace Halvo {

static constexpr float FACE = 34;

// ---- Colours

const RankColor& RankColor::Of(std::string_view key) {
  static constexpr RankColor ALL[]{
      {"gold", "金ランク", 14, 16}, {"silver", "銀ランク", 35, 22}, {"bronze", "銅ランク", 62, 30}},
      LOWEST{"futaba", "ふたばランク", 97, 87};
  const auto found = std::ranges::find(ALL, key, &RankColor::Key);
  return found == std::end(ALL) ? LOWEST : *found;
}

SpriteRef RankColor::GetSprite(std::string_view what) const { return QuestSprite(StringUtility::join(what, "-", Key)); }

// ---- Players

void RankingOverallOtherInfoView::UpdateData(const RankingGetRankData& rank, const RankingGetNextGroupData*,
                                             const RankingPicturesRef& pictures) {
  const bool isLowest = RankColor::Of(rank.Color).IsLowest();
  _rankText->SetText(isLowest ? "" : RankText(rank.Rank));
  _pointText->SetText(PointText(rank.Point));
  _pointText->SetPosition(isLowest ? 31 : 82, _pointText->Y());
  pictures->LoadPortrait(*_userThumbnail, rank.UserCode, FACE);
}

static std::string UpMessage(const RankingGetNextGroupData* next) {
  if (!next || next->NeedPoint < 1) return "";
  const std::string goal = next->Color == "first" ? "1位" : RankColor::Of(next->Color).Name;
  return StringUtility::join("約", StringUtility::Digit3Separator(next->NeedPoint), "ptで", goal, "にUP！");
}

void RankingOverallSelfInfoView::UpdateData(const RankingGetRankData& rank, const RankingGetNextGroupData* next,
                                            const RankingPicturesRef& pictures) {
  const RankColor& color = RankColor::Of(rank.Color);
  _rankText->SetText("全体順位：" + RankText(rank.Rank));
  _pointText->SetText(PointText(rank.Point));
  pictures->LoadPortrait(*_userThumbnail, rank.UserCode, FACE);
  _background->SetImage(color.GetSprite("ranking-card"));
  _rank->SetImage(color.GetSprite("medal"));
  color.IsLowest() ? _rankTextBackground->Hide() : _rankTextBackground->Show();
  _rewards->UpdateData(rank.Rewards, pictures);
  _upMessage->SetText(UpMessage(next));
}

// ---- Hill

void RankingOverallRunningView::UpdateOverallData(const RankingGetData& data, const std::string& selfCode) {
  constexpr size_t MAX = 3;
  constexpr float TOP = 9.5f, GAP = 4, ABOVE_THE_PLAYER = 6;
  UpdateNextRankView(data.NextGroup.get());
  _userListContainer->RemoveAllChildren();
  _rankMapArrow->Hide();
  float y = TOP;
  for (const auto& rank : data.Ranking | std::views::take(MAX)) {
    const bool isSelf = rank->UserCode == selfCode;
    if (isSelf) {
      PlaceArrow(rank->Color, data.CurrentGroup.get());
      if (!RankColor::Of(rank->Color).IsLowest()) y += ABOVE_THE_PLAYER;
    }
    auto& row =
        *(isSelf ? _selfInfo : _otherInfo)->Clone(&_userListContainer->Host()).Get<RankingOverallOtherInfoView>();
    row.UpdateData(*rank, data.NextGroup.get(), _pictures);
    row.SetPosition(row.X(), -y);
    y += row.Height() + GAP;
  }
}

void RankingOverallRunningView::PlaceArrow(const std::string& color, const RankingGetCurrentGroupData* group) {
  const RankColor& band = RankColor::Of(color);
  const bool isAlone = !group || group->Count < 2;
  const float part = isAlone ? 0 : std::clamp(float(group->Rank - 1) / float(group->Count - 1), 0.f, 1.f);
  _rankMapArrow->SetPosition(_rankMapArrow->X(), -(band.Top + part * band.Height));
  _rankMapArrow->Show();
}

void RankingOverallRunningView::UpdateNextRankView(const RankingGetNextGroupData* next) {
  const bool hasWon = !next || next->Color == "first";
  _nextRankRewardLabel->Host().SetActive(!hasWon);
  _upMessage->Host().SetActive(!hasWon);
  _victoryMessage->Host().SetActive(hasWon);
  if (!hasWon) _nextRankRewardLabel->SetText(StringUtility::join(RankColor::Of(next->Color).Name, "報酬"));
  _rewards->UpdateData(hasWon ? DataList<BaseItemData>() : next->Rewards, _pictures);
}

/// Moves the arrow towards the hill and back, repeatedly.
void RankingOverallRunningView::PlayArrow() {
  constexpr float TO = 17, SECONDS = 1.2f, REST = 1.6f;
  Node& arrow = _rankMapArrow->Host();
  Motion::Cancel(arrow);
  Motion::MoveX(arrow, TO, SECONDS).Delay(REST).With(MotionParameter::Instance().UIArrowEase).OnEnd([this] {
    PlayArrow();
  });
}

void RankingOverallRunningView::Show() {
  BaseUIComponent::Show();
  PlayArrow();
}

void RankingOverallRunningView::Hide() {
  constexpr float AT_REST = 14;
  BaseUIComponent::Hide();
  Motion::Cancel(_rankMapArrow->Host());
  _rankMapArrow->SetPosition(AT_REST, _rankMapArrow->Y());
}

// ---- Rewards

void RankingOverallRewardListView::UpdateData(const RankingRewardListData& data, bool showBackButton) {
  showBackButton ? _backButton->Show() : _backButton->Hide();
  const std::pair<const char*, WeakRef<RankingRewards>> rows[]{{"gold", _goldContainer},
                                                               {"silver", _silverContainer},
                                                               {"bronze", _bronzeContainer},
                                                               {"futaba", _futabaContainer}};
  for (auto& [color, row] : rows) {
    const auto detail = std::ranges::find(data.Rewards, color, &RankingRewardListDetailData::Rank);
    row->Host().SetActive(detail != data.Rewards.end());
    if (row->IsActive()) row->UpdateData((*detail)->List, _pictures);
  }
}

REGISTER_COMPONENT(RankingOverallOtherInfoView);
REGISTER_COMPONENT(RankingOverallSelfInfoView);
REGISTER_COMPONENT(RankingOverallRunningView);
REGISTER_COMPONENT(RankingOverallRewardListView);

}  // namespace Halvo
