#include "game/features/quest/ranking/RankingGroupViews.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"

namespace Halvo {

// ---- Row

void RankingGroupInfoView::UpdateData(const RankingGetRankData& rank, const RankingPicturesRef& pictures) {
  constexpr float FACE = 34;
  _rankText->SetText(RankText(rank.Rank));
  _pointText->SetText(PointText(rank.Point));
  _rewards->UpdateData(rank.Rewards, pictures);
  if (std::exchange(_player, rank.UserCode) != rank.UserCode) pictures->LoadPortrait(*_userThumbnail, _player, FACE);
}

// ---- Standings

void RankingGroupRunningView::Initialize(RankingPicturesRef pictures) {
  _pictures = std::move(pictures);
  _userListScroll->OnValueChangedHandler = [this](Vec2) { ShowSeen(); };
}

void RankingGroupRunningView::UpdateGroupData(const RankingGetData& data, const std::string& selfCode) {
  constexpr float TOP = 0.5f, GAP = 4, BOTTOM = 8, ABOVE_THE_PLAYER = 44;
  for (Place& place : _places) {
    if (!place.Row) continue;
    if (place.IsSelf) place.Row->Host().Destroy();
    else _idle.push_back(place.Row);
  }
  _places.clear();
  const auto height = [](const Template& row) { return row.Original().RectangleOrNull()->Size().y; };
  const float other = height(*_otherInfo), own = height(*_selfInfo);
  float y = TOP, focus = 0;
  for (const auto& rank : data.Ranking) {
    const bool isSelf = rank->UserCode == selfCode;
    if (isSelf) focus = y - ABOVE_THE_PLAYER;
    _places.push_back({rank, isSelf, y, y + (isSelf ? own : other), {}});
    y = _places.back().Bottom + GAP;
  }
  const float all = y - GAP + BOTTOM, hidden = all - _userListScroll->Height();
  _scrollContainer->SetSize(_scrollContainer->Width(), all);
  _userListScroll->SetViewportSize(_scrollContainer->Width(), all, true);
  if (hidden > 0) _userListScroll->SetVerticalScrollPosition(1 - std::clamp(focus / hidden, 0.f, 1.f));
  ShowSeen();
}

void RankingGroupRunningView::ShowSeen() {
  const float top = _userListScroll->ContentPosition().y, bottom = top + _userListScroll->Height();
  const auto isSeen = [&](const Place& place) { return place.Bottom > top && place.Top < bottom; };
  for (Place& place : _places) {
    if (place.Row && place.IsSelf) place.Row->Host().SetActive(isSeen(place));
    if (!place.Row || place.IsSelf || isSeen(place)) continue;
    _idle.push_back(place.Row);
    place.Row = {};
  }
  for (const bool isKnown : {true, false}) {  // reuse rows that already show these players first
    for (Place& place : _places) {
      if (place.Row || !isSeen(place)) continue;
      place.Row = isKnown ? Known(place) : Any(place);
      if (!place.Row) continue;
      place.Row->SetPosition(0, -place.Top);
      place.Row->UpdateData(*place.Rank, _pictures);
      place.Row->Show();
    }
  }
  for (auto& row : _idle) row->Hide();
}

WeakRef<RankingGroupInfoView> RankingGroupRunningView::Known(const Place& place) {
  const auto found = std::ranges::find(_idle, place.Rank->UserCode, [](auto& row) { return row->Player(); });
  if (place.IsSelf || found == _idle.end()) return {};
  const auto row = *found;
  _idle.erase(found);
  return row;
}

WeakRef<RankingGroupInfoView> RankingGroupRunningView::Any(const Place& place) {
  if (place.IsSelf || _idle.empty()) {
    return *(place.IsSelf ? _selfInfo : _otherInfo)->Clone(&_scrollContainer->Host()).Get<RankingGroupInfoView>();
  }
  const auto row = _idle.back();
  _idle.pop_back();
  return row;
}

// ---- Rewards

void RankingGroupRewardView::UpdateData(const RankingRewardListDetailData& data, const RankingPicturesRef& pictures) {
  _rankText->SetText(data.Rank);
  _rewards->UpdateData(data.List, pictures);
}

static bool IsSameItem(const std::shared_ptr<BaseItemData>& one, const std::shared_ptr<BaseItemData>& other) {
  return one->Code == other->Code && one->Value == other->Value;
}

DataList<RankingRewardListDetailData> RankingGroupRewardListView::ArrangeData(
    const DataList<RankingRewardListDetailData>& ranks) {
  if (ranks.size() == 1) return ranks;  // keeps the rank's text as the server sent it
  DataList<RankingRewardListDetailData> ranges;
  for (size_t first = 0, next; first < ranks.size(); first = next) {
    for (next = first + 1; next < ranks.size(); ++next) {
      if (!std::ranges::equal(ranks[first]->List, ranks[next]->List, IsSameItem)) break;
    }
    auto& range = *ranges.emplace_back(std::make_shared<RankingRewardListDetailData>());
    range.Rank = next == first + 1 ? StringUtility::join(next, "位") : StringUtility::join(first + 1, "〜", next, "位");
    range.List = ranks[first]->List;
  }
  return ranges;
}

void RankingGroupRewardListView::UpdateData(const RankingRewardListData& data) {
  constexpr float LEFT = 16.5f, RIGHT = 128.5f, TOP = 6, ROW = 65, BOTTOM = 8;
  _scrollContent->RemoveAllChildren();
  float y = TOP, height = 0;
  bool isLeft = true;
  for (const auto& detail : ArrangeData(data.Rewards)) {
    auto& cell = *_rewardViewTmp->Clone(&_scrollContent->Host()).Get<RankingGroupRewardView>();
    cell.UpdateData(*detail, _pictures);
    cell.SetPosition(isLeft ? LEFT : RIGHT, -y);
    height = y + cell.Height();
    if (!isLeft) y += ROW;
    isLeft = !isLeft;
  }
  _scrollContent->SetSize(_scroll->Width(), height + BOTTOM);
  _scroll->SetViewportSize(_scrollContent->Width(), _scrollContent->Height(), true);
}

REGISTER_COMPONENT(RankingGroupInfoView);
REGISTER_COMPONENT(RankingGroupRunningView);
REGISTER_COMPONENT(RankingGroupRewardView);
REGISTER_COMPONENT(RankingGroupRewardListView);

}  // namespace Halvo
