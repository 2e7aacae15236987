#include "game/features/garden/GardeningUIView.h"

#include "engine/base/Format.h"
#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

using View = ViewConfiguration;

static constexpr float TITLE_Y = 16, DESCRIPTION_Y = -16, END_HIDDEN_Y = -28;
/// Returns the y of the help button. In some modes the HUD shows a gauge at the upper right, so the button is lower.
static float HintY(SelectMode mode) {
  const bool hasGauge = mode == SelectMode::Water || mode == SelectMode::Harvest || mode == SelectMode::Help;
  return hasGauge ? -92 : -48;
}
static float ButtonY() { return View::IsNotch() ? 4 : 18; }

void GardeningUIView::Initialize() {
  const auto forMode = [this](Callback<void(SelectMode)> GardeningUIView::*call) {
    return [this, call] {
      const SelectMode mode = _mode == SelectMode::ShowPlantList ? SelectMode::Plant : _mode;
      const bool isKnown = IsGardenJob(mode) || (mode == SelectMode::Select && call == &GardeningUIView::OnEnd);
      if (isKnown && this->*call) (this->*call)(mode);
    };
  };
  _decideButton->OnClick(forMode(&GardeningUIView::OnDecide));
  _endButton->OnClick(forMode(&GardeningUIView::OnEnd));
  _itemCountText->Hide();
  HideUIMotion(false);
}

// ---- Modes

void GardeningUIView::SetMode(SelectMode mode, std::shared_ptr<UserItemData> useItemData) {
  _mode = mode;
  _isInstructed = true;
  _change.Cancel();
  if (mode == SelectMode::Normal || mode == SelectMode::ShowFriendsList) return HideUIMotion(true);
  if (IsGardenJob(mode)) _decideButton->Disable();  // enabled once something is selected
  ShowPrice(0);
  if (mode == SelectMode::Plant || mode == SelectMode::Item) return ChangeModeUI(std::move(useItemData));
  if (mode == SelectMode::Select) return;
  SettingModeUI(useItemData.get());
  ShowUIMotion();
}

/// Slides the old mode out before the texts change.
void GardeningUIView::ChangeModeUI(std::shared_ptr<UserItemData> item) {
  const auto& motion = MotionParameter::Instance();
  const float seconds = motion.UIHideDuration - 0.04f;
  const auto leave = [&](BaseUIComponent& part, float y) {
    Motion::Cancel(part.Host());
    Motion::MoveY(part.Host(), y, seconds).With(motion.UIHideEase).Delay(0.1f);
  };
  leave(*_decideButton, HiddenButtonY());
  leave(*_endButton, END_HIDDEN_Y - View::SafeAreaBottom());
  leave(*_descriptionContainer, _descriptionContainer->Height());
  if (_mode == SelectMode::Item) leave(*_modeImage, _modeImage->Height() + 4);
  _change = After(*this, seconds + 0.1f, [this, item = std::move(item)] {
    SettingModeUI(item.get());
    ShowUIMotion();
  });
}

void GardeningUIView::SettingModeUI(const UserItemData* item) {
  UseItemCategory.clear();
  switch (_mode) {
    case SelectMode::ShowPlantList:
      Setup("  植える", _plantModeButtonIcon, _plantModeImage, "植物を選択しよう！");
      break;
    case SelectMode::Plant: Setup("  植える", _plantModeButtonIcon, _plantModeImage, "畑に植えよう！"); break;
    case SelectMode::Water:
      Setup("     水をあげる", _waterModeButtonIcon, _waterModeImage,
            "植物を選んで水やりしよう！<size=10><color=#FF7C79>\n"
            "※満水状態にすると最低1個以上レア素材が入手できます</color></size>");
      break;
    case SelectMode::Harvest:
      Setup("   収穫する", _harvestModeButtonIcon, _harvestModeImage, "植物を選んで収穫しよう！");
      break;
    case SelectMode::Help:
      Setup("     お手伝い", _waterModeButtonIcon, _waterModeImage,
            "植物を選んでお手伝いしよう！<size=10><color=#FF7C79>\n"
            "※1庭3回、1日30回お手伝いできます</color></size>");
      break;
    case SelectMode::Item:
      if (item) SettingItemUI(*item);
      break;
    default: return;
  }
  if (_mode != SelectMode::ShowPlantList && _mode != SelectMode::Item) _itemCountText->Hide();
}

void GardeningUIView::SettingItemUI(const UserItemData& item) {
  UseItemCategory = item.Category;
  _decideButton->SetText("使う");
  if (item.Category == "boost") {
    Setup("使う", _boostModeButtonIcon, _boostModeImage,
          "植物に使うとすぐ成長します！<size=10>\n<color=#FF7C79>※収穫状態の植物には使用できません</color></size>");
  } else if (item.Category == "luck") {
    Setup("使う", _luckModeButtonIcon, _luckModeImage,
          "レア素材が必ず収穫できるようになります！<size=10><color=#FF7C79>\n※1つ+お水回数分 レア確定</color></size>");
  } else if (item.Category == "shizukusan") {
    Setup("使う", _shizukusanModeButtonIcon, _shizukusanModeImage,
          "植物に使うと満水になります！<size=10><color=#FF7C79>\n※成長状態に関係なく使用できます</color></size>");
  } else {
    return;
  }
  _itemCountText->Show();
  _itemCountText->SetText(StringUtility::join("x", item.Quantity));
  _itemCountText->SetSize(_itemCountText->TextPreferredWidth(), _itemCountText->Height());
  _itemCountText->SetPosition(item.Quantity < 1000 ? -1.4f : -2.4f, 12.7f);
}

void GardeningUIView::Setup(std::string label, const SpriteRef& icon, const SpriteRef& title, std::string description) {
  _decideButton->SetText(std::move(label));
  _buttonIcon->SetImage(icon);
  _modeImage->SetImage(title);
  SetDescriptionTxt(std::move(description));
}

void GardeningUIView::SetDescriptionTxt(std::string text) {
  _descriptionText->SetText(std::move(text));
  const float width = _descriptionText->TextPreferredWidth();
  _descriptionContainer->SetSize(width > 280 ? width + 24 : 280, 24);
  const float height = _descriptionText->TextPreferredHeight() > 24 ? 48 : 24;
  _descriptionContainer->SetSize(_descriptionContainer->Width(), height)
      .SetPosition(_descriptionContainer->X(), height);
}

// ---- Showing and hiding

float GardeningUIView::HiddenButtonY() const { return -_decideButton->Height() - View::SafeAreaBottom(); }

void GardeningUIView::StopMotions() {
  for (const BaseUIComponent* part : std::initializer_list<const BaseUIComponent*>{
           _decideButton.Get(), _endButton.Get(), _modeImage.Get(), _modeHintButton.Get()}) {
    Motion::Cancel(part->Host());
  }
}

void GardeningUIView::ShowUIMotion() {
  const auto& motion = MotionParameter::Instance();
  const auto come = [&](BaseUIComponent& part, float y) {
    Motion::MoveY(part.Host(), y, motion.UIShowDuration).With(motion.UIShowGapEase).Delay(0.2f);
  };
  StopMotions();
  const bool isJob = IsGardenJob(_mode);
  if (isJob) come(*_decideButton, ButtonY());
  if (isJob || _mode == SelectMode::ShowPlantList) {
    come(*_modeHintButton, HintY(_mode));
    come(*_modeImage, TITLE_Y);
    if (_isInstructed) come(*_descriptionContainer, DESCRIPTION_Y);
  }
  if (_mode != SelectMode::ShowPlantList) come(*_endButton, ButtonY());
}

void GardeningUIView::HideUIMotion(bool doMotion) {
  const auto& motion = MotionParameter::Instance();
  _change.Cancel();
  StopMotions();
  Motion::Cancel(_descriptionContainer->Host());
  const auto leave = [&](BaseUIComponent& part, float y) {
    if (doMotion) Motion::MoveY(part.Host(), y, motion.UIHideDuration - 0.04f).With(motion.UIHideEase).Delay(0.1f);
    else part.SetPosition(part.X(), y);
  };
  leave(*_decideButton, HiddenButtonY());
  leave(*_endButton, END_HIDDEN_Y - View::SafeAreaBottom());
  leave(*_modeImage, _modeImage->Height() + 4);
  leave(*_modeHintButton, _modeHintButton->Height() + 4);
  leave(*_descriptionContainer, _descriptionContainer->Height());
  if (!doMotion) _modeImage->SetPosition(_modeImage->X() - View::SafeAreaFeelingLeft(), _modeImage->Y());
}

void GardeningUIView::ShowPrice(int zoru) {
  _priceContainer->Host().SetActive(zoru > 0);
  _priceText->SetText(Format::N0(zoru));
}

void GardeningUIView::ShowDiscription() {
  const auto& motion = MotionParameter::Instance();
  _isInstructed = true;
  Motion::Cancel(_descriptionContainer->Host());
  Motion::MoveY(_descriptionContainer->Host(), DESCRIPTION_Y, motion.UIShowDuration).With(motion.UIShowGapEase);
}

void GardeningUIView::HideDiscription() {
  const auto& motion = MotionParameter::Instance();
  const float y = _descriptionContainer->Height();
  _isInstructed = false;
  Motion::Cancel(_descriptionContainer->Host());
  Motion::MoveY(_descriptionContainer->Host(), y, motion.UIHideDuration - 0.04f).With(motion.UIHideEase);
}

void GardeningUIView::AlertItemMaxCount() {
  if (!_itemCountText->IsActive()) return;
  Node& count = _itemCountText->Host();
  Motion::Cancel(count);
  Motion::Scale(count, {1.3f, 1.3f}, 0.16f).With(Ease::OutCubic).OnEnd([&count] {
    Motion::Scale(count, {1, 1}, 0.24f).With(Ease::OutBack);
  });
}

REGISTER_COMPONENT(GardeningUIView);

}  // namespace Halvo
