#include "game/features/garden/PlantBalloons.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/URLConfiguration.h"
#include "game/core/services/VeskClock.h"
#include "game/features/garden/AreaUIUtility.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/Pictures.h"
#include "game/ui/toolkit/UIUtility.h"

namespace Halvo {

static constexpr Vec2 HIDDEN_POSITION{0, 150};  // place above the screen
static constexpr int MAX_NAME = 10, FULL_WATER = 3;

// ---- Card of the selected plant

void SelectedPlantInfoBalloon::Initialize(WeakRef<ITextureLoader> textureLoader) {
  _textureLoader = std::move(textureLoader);
  _countText->Hide();
  _modeIcon->Hide();
  ShowError(false);
  _questTaskText->MeshTextCharacterSpacing(-1.28f);
  _questTaskContainer->Hide();
}

void SelectedPlantInfoBalloon::Hide() {
  ShowPositionCoord = {};
  SetPosition(HIDDEN_POSITION);
  IsHide = true;
}

SelectedPlantInfoBalloon& SelectedPlantInfoBalloon::SetPosition(Vec2 tip) {
  constexpr float GAP = 6, HINT = 52;  // HINT: the help button at the right edge
  const bool isIdle = _mode == SelectMode::Select;
  const Vec2 signs = isIdle ? Vec2{112, -250} : Vec2{116, -56}, gauges = isIdle ? Vec2{126, -222} : Vec2{128, -88};
  const auto margin = [top = tip.y + Height()](float low, Vec2 high) {
    constexpr float NEAR = 16;
    return std::lerp(low, high.x, std::clamp((top - high.y) / NEAR + 1, 0.f, 1.f));
  };
  const float width = Width();
  _leftEdge = ViewConfiguration::SafeAreaLeft() + margin(GAP, signs);
  constexpr Vec2 BUTTONS{170, -44};  // the row of round buttons at the upper right reaches further than the gauges
  const float low = isIdle ? GAP : HINT, right = std::max(margin(low, gauges), margin(low, BUTTONS));
  _rightEdge = ViewConfiguration::CanvasWidth() - ViewConfiguration::SafeAreaRight() - right;
  constexpr float MAX_LEAN = 2.5f;  // next to gauges and buttons the whole card stands beside its tip
  const float lean = std::clamp(
      std::max(std::min(_lean, (tip.x - _leftEdge) / width), 1 - (_rightEdge - tip.x) / width), 1 - MAX_LEAN, MAX_LEAN);
  SetPivot({lean, 0});
  // The tip stays clear of the round corners.
  _tip->SetPosition((std::clamp(lean, CORNER, 1 - CORNER) - MIDDLE) * width, _tip->Y());
  BaseUIComponent::SetPosition(tip);
  PlaceError();
  return *this;
}

float SelectedPlantInfoBalloon::HeightAboveTip() const {
  const float band = _errorIcon->IsActive() ? _errorIcon->Height() / 2 : 0,
              mark = _questTaskContainer->IsActive() ? _questTaskContainer->Y() : 0;
  return Height() + std::max(band, mark);
}

void SelectedPlantInfoBalloon::SetMode(SelectMode mode) {
  _mode = mode;
  ShowError(false);
  if (!IsGardenJob(mode) && mode != SelectMode::Select) return;
  _balloon->Show();
  mode == SelectMode::Select ? _modeContainer->Hide() : _modeContainer->Show();
}

void SelectedPlantInfoBalloon::Begin(std::shared_ptr<BaseItemData> plant) {
  _waterTimer.Cancel();
  _harvestTimer.Cancel();
  _modeContainer->Show();
  _errorText->SetText("");
  ShowError(false);
  for (BaseUIComponent* part : std::initializer_list<BaseUIComponent*>{
           _waterLevelText.Get(), _luckText.Get(), _growTimeContainer.Get(), _questTaskContainer.Get()}) {
    part->Hide();
  }
  _nameText->SetText(StringUtility::ApplyEllipsis(plant->Name, MAX_NAME, "…"));
  const bool isOther = !_plantData || _plantData->Code != plant->Code;
  _plantData = std::move(plant);
  IsHide = false;
  if (!isOther) return;
  Pictures::ShowItem(*_thumbnail, *_plantData, _textureLoader);
}

void SelectedPlantInfoBalloon::SetPlantData(std::shared_ptr<GardeningItemData> plant) {
  Begin(plant);
  if (plant->Plant && plant->Plant->Time) ShowGrowTime(AreaUIUtility::GetGrowTime(plant->Plant->Time->Grow));
  if (_mode == SelectMode::Plant) MarkQuest(plant->Code);
}

void SelectedPlantInfoBalloon::SetPlantData(std::shared_ptr<PlantStatusData> plant, bool isSelfArea) {
  Begin(plant);
  std::string drops;
  for (int i = 0; i < FULL_WATER; ++i) {
    drops += i < plant->WaterLevel ? "w " : StringUtility::ColorTag(YRColor::BlackC4C4C4, "w ");
  }
  _waterLevelText->SetText(drops).Show();
  if (!isSelfArea) {
    if (_mode == SelectMode::Help) MarkQuest(plant->Code);
    return;
  }
  _growTime = plant->GrowTime;
  UpdateHarvestTime();
  _luckText->SetYRColor(plant->IsLuck ? YRColor::PinkFF7C79 : YRColor::BlackC4C4C4).Show();
  if (_mode == SelectMode::Water || _mode == SelectMode::Harvest) MarkQuest(plant->Code);
  if (_mode == SelectMode::Item) MarkItemQuest();
}

// ---- Times

void SelectedPlantInfoBalloon::ShowGrowTime(std::string text) {
  _growTimeText->SetText(std::move(text));
  const float width = _growTimeIcon->Width() + _growTimeText->TextPreferredWidth() + 2;
  _growTimeContainer->SetSize(width, _growTimeContainer->Height());
  _growTimeContainer->SetPosition((_balloon->Width() - width) / 2, _growTimeContainer->Y()).Show();
}

void SelectedPlantInfoBalloon::UpdateHarvestTime() {
  const Ticks left = VeskClock::TimeSpanFromNow(_growTime);
  ShowGrowTime(AreaUIUtility::GetRestTime(left));
  _harvestTimer.Cancel();
  if (left <= Ticks(0)) return;
  _harvestTimer = After(*this, 1, [this] {
    UpdateHarvestTime();
    // A message about a growing plant is outdated once the plant is ripe.
    if (VeskClock::TimeSpanFromNow(_growTime) <= Ticks(0)) ForgetError();
  });
}

void SelectedPlantInfoBalloon::UpdateWaterTime() {
  _waterTimer.Cancel();
  const auto left = std::chrono::ceil<std::chrono::seconds>(VeskClock::TimeSpanFromNow(_nextWaterTime)).count();
  if (left <= 0) return ShowError(false);
  _errorText->SetText("次のお水まで " + DateUtility::formatDisitJp(int(left), ""));
  _waterTimer = After(*this, 1, [this] { UpdateWaterTime(); });
}

void SelectedPlantInfoBalloon::ShowError(bool isActive) {
  constexpr float MARK = 14, OVER_THE_BAND = 38;
  _errorText->Host().SetActive(isActive);
  _errorIcon->Host().SetActive(isActive);
  _questTaskContainer->SetPosition(_questTaskContainer->X(), isActive ? OVER_THE_BAND : MARK);
}

/// The message's band is as wide as its text. If it is wider than the card, it is moved to where it is readable.
void SelectedPlantInfoBalloon::PlaceError() {
  constexpr float MIN = 150, ENDS = 20;
  const float words = _errorText->Width(), width = std::max(MIN, words + ENDS);
  const float middle = X() + (MIDDLE - UIRect().Pivot().x) * Width();
  const float wanted = std::max(_leftEdge + width / 2, std::min(middle, _rightEdge - width / 2)) - middle,
              most = std::max(0.f, width - Width()) / 2, aside = std::clamp(wanted, -most, most);
  _errorIcon->SetSize(width, _errorIcon->Height()).SetPosition(aside, _errorIcon->Y());
  _errorText->SetPosition(aside - words / 2, _errorText->Y());
}

void SelectedPlantInfoBalloon::ForgetError() {
  _waterTimer.Cancel();
  ShowError(false);
}

void SelectedPlantInfoBalloon::SetError(const std::string& text, std::optional<double> nextWaterSeconds) {
  _modeContainer->Hide();
  ShowError(true);
  _waterTimer.Cancel();
  _errorText->SetText(text);
  if (nextWaterSeconds) {
    _nextWaterTime =
        VeskClock::UtcNow() + std::chrono::duration_cast<Ticks>(std::chrono::duration<double>(*nextWaterSeconds));
    UpdateWaterTime();
  }
  _errorText->SetSize(_errorText->TextPreferredWidth(), _errorText->Height());
  PlaceError();
}

// ---- What running quests still need

void SelectedPlantInfoBalloon::ShowQuestCount(const EventTaskData& task) {
  const int left = task.Quantity - task.Progress;
  if (left < 1) return;
  _questTaskText->SetText(std::to_string(left));
  _questTaskContainer->Show();
}

void SelectedPlantInfoBalloon::MarkQuest(const std::string& plantCode) {
  for (auto& task : _questProceedTaskData) {
    if (UIUtility::IsTargetWithAsterisk(task->Code, plantCode)) return ShowQuestCount(*task);
  }
}

/// Task codes are prefixes of item codes followed by an asterisk.
void SelectedPlantInfoBalloon::MarkItemQuest() {
  if (!_useItemData) return;
  for (auto& task : _questProceedTaskData) {
    const size_t asterisk = task->Code.find('*');
    if (asterisk == std::string::npos || asterisk != task->Code.rfind('*')) continue;
    if (_useItemData->Code.starts_with(task->Code.substr(0, asterisk))) return ShowQuestCount(*task);
  }
}

// ---- Number of selected plants

void SelectedPlantInfoCount::Initialize() {
  _modeIcon->Hide();
  Hide();
}

void SelectedPlantInfoCount::Show() {
  SetPosition(55, ViewConfiguration::IsNotch() ? 47 : 62);
  IsHide = false;
}

void SelectedPlantInfoCount::Hide() {
  SetPosition(0, -300);
  SetCount(0, {});
  _count = -1;
  IsHide = true;
}

void SelectedPlantInfoCount::SetCount(int count, std::optional<int> max) {
  count < 1 ? _modeContainer->Hide() : _modeContainer->Show();
  std::string text = count < 1 ? "" : std::to_string(count);
  if (max && count >= *max) text = StringUtility::ColorTag(YRColor::PinkFF7C79, text);
  _countText->SetText(std::move(text));
  _countText->SetSize(_countText->TextPreferredWidth(), _countText->Height());
  if (count == _count) return;
  Node& number = _countText->Host();
  const bool isFirst = _count <= 0;
  const float small = isFirst ? 0.6f : 0.86f;
  Motion::Cancel(number);
  number.SetScale({small, small});
  Motion::Scale(number, {1, 1}, isFirst ? 0.18f : 0.14f).With(isFirst ? Ease::OutBack : Ease::OutExpo);
  _count = count;
}

// ---- Plant to be planted

void WillPlantBalloon::SetPlantData(std::shared_ptr<GardeningItemData> plant) {
  using URL = URLConfiguration;
  IsHide = false;
  Pictures::Replace(*_thumbnail, {URL::GetItemThumbnailURL(*plant, true), URL::GetItemThumbnailURL(*plant, false)},
                    _textureLoader, {}, [this] { _thumbnail->SetImage(nullptr); });
}

void WillPlantBalloon::Hide() {
  SetPosition(HIDDEN_POSITION);
  IsHide = true;
}

REGISTER_COMPONENT(SelectedPlantInfoBalloon);
REGISTER_COMPONENT(SelectedPlantInfoCount);
REGISTER_COMPONENT(WillPlantBalloon);

}  // namespace Halvo
