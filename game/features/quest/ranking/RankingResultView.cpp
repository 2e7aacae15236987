#include "game/features/quest/ranking/RankingResultView.h"

#include "engine/render/Camera.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/features/quest/QuestPanelFormat.h"
#include "game/features/quest/ranking/RankingOverallViews.h"

namespace Halvo {

static void MoveY(BaseUIComponent& part, float y) { part.SetPosition(part.X(), y); }

// ---- Overall and group result

void RankingResultView::UpdateOverallResultData(const RankingGetRankData& rank) {
  const RankColor& color = RankColor::Of(rank.Color);
  _title->SetImage(QuestSprite("ranking-title-overall"));
  _background->SetImage(color.GetSprite("ranking-card")).SetSize(286, 205);
  _rankLabel->SetImage(color.GetSprite("medal")).Show();
  _non->Show();
  _vizBalloon->DisableHorizontalFlip().SetPosition(246, -64);  // beside the points
  _rovuvuBottom->DisableHorizontalFlip().SetPosition(212, -164);
  _rewardsLabel->SetText("ランク報酬");
  MoveY(*_rewardsContainer, -114);
  _rewardsContainer->SetSize(_rewardsContainer->Width(), 76);

  const bool hasRewards = UpdateData(rank, 20);
  const float x = color.IsLowest() ? _rankContainer->Width() / 2 - 17.5f : 0;
  _rankContainer->SetPosition(x, hasRewards ? -57 : -80);  // below the medal
  MoveY(*_rankLabel, hasRewards ? -30 : -52);
  MoveY(*_pointContainer, hasRewards ? -91 : -118);
  if (!color.IsLowest()) return;
  _rankText->Hide();
  _rankIcon->Hide();
}

void RankingResultView::UpdateGroupResultData(const RankingGetRankData& rank) {
  _title->SetImage(QuestSprite("ranking-title-group"));
  _background->SetImage(QuestSprite(rank.Rank == 1 ? "ranking-card-group-top" : "ranking-card-group"))
      .SetSize(273, 205);
  _rankLabel->Hide();
  _non->Hide();
  _vizBalloon->EnableHorizontalFlip().SetPosition(-16, -112);  // above the character
  _rewardsLabel->SetText("グループ順位報酬");
  _rewardsContainer->SetSize(_rewardsContainer->Width(), 78);

  const bool hasRewards = UpdateData(rank, 22);
  _rovuvuTop->Hide();
  _rovuvuBottom->EnableHorizontalFlip().Show();
  _rovuvuBottom->SetPosition(hasRewards ? 31 : 58, -166);
  _rankContainer->SetPosition(0, hasRewards ? -47 : -51);
  MoveY(*_pointContainer, hasRewards ? -85.5f : -91.5f);
  MoveY(*_rewardsContainer, hasRewards ? -110 : -114);
}

bool RankingResultView::UpdateData(const RankingGetRankData& rank, int fontSize) {
  constexpr float FACE = 50;
  _pictures->LoadPortrait(*_userThumbnail, rank.UserCode, FACE);
  _pointText->SetText(PointText(rank.Point));
  _rankText->SetFontSize(fontSize);
  UpdateRank(rank.Rank);
  _showVizBalloon = _rewardsContainer->UpdateData(rank.Rewards, _pictures);
  for (YRImage* const part : {_rovuvuTop.Get(), _vizBalloon.Get()}) part->Host().SetActive(_showVizBalloon);
  _rewardsLabel->Host().SetActive(_showVizBalloon);
  _rovuvuBottom->Host().SetActive(!_showVizBalloon);
  return _showVizBalloon;
}

void RankingResultView::UpdateRank(int32_t rank) {
  const bool isFirst = rank == 1;
  _rankIcon->Host().SetActive(isFirst);
  _rankText->SetText(RankText(rank)).Show();
  _rankText->SetSize(_rankText->TextPreferredWidth() + 2, _rankText->Height());
  _rankText->SetPosition(isFirst ? 72 : 42, _rankText->Y());
  _rankContainer->SetSize(_rankText->X() + _rankText->Width(), _rankContainer->Height());
}

// ---- Picture for sharing

void RankingResultView::SetShareMode(bool on) {
  _shareButton->Host().SetActive(!on);
  _vizBalloon->Host().SetActive(!on && _showVizBalloon);
  _shareBackground->Host().SetActive(on);
  _eventSignForShare->Host().SetActive(on && !_eventTitleForShare->Text().empty());
}

/// Renders outside the screen, so the resolution doesn't depend on the display.
TextureRef RankingResultView::TakePicture(const std::string& event) {
  constexpr float PIXELS_PER_UNIT = 3;
  _eventTitleForShare->SetText(event);
  SetShareMode(true);
  Node& frame = _shareBackground->Host();
  const Box area = frame.Rectangle().Area();
  const Vec2 middle = area.Centre();
  Node& eye = Node::Create("certificate camera");
  eye.SetWorldPosition(frame.ToWorld({middle.x, middle.y}));
  auto& camera = eye.Add<Camera>();
  camera.HalfHeight = frame.ToWorld({middle.x, middle.y + area.h / 2}).y - eye.WorldPosition().y;
  const Picture picture = camera.Render(int(area.w * PIXELS_PER_UNIT), int(area.h * PIXELS_PER_UNIT), &Host());
  eye.DestroyNow();
  SetShareMode(false);
  return Texture::From(picture);
}

void RankingShareView::UpdateImage(TextureRef picture) {
  _areaTex = std::move(picture);
  _photoImage->SetImage(_areaTex);
}

void RankingShareView::SetBusy(bool isBusy) {
  for (YRThickButton* const button : {_shareButton.Get(), _saveButton.Get()})
    isBusy ? button->Disable() : button->Enable();
}

void RankingShareView::Hide() {
  BaseUIComponent::Hide();
  UpdateImage(nullptr);
}

REGISTER_COMPONENT(RankingResultView);
REGISTER_COMPONENT(RankingShareView);

}  // namespace Halvo
