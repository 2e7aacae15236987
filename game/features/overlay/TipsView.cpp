#include "game/features/overlay/TipsView.h"

#include "engine/base/Random.h"
#include "engine/data/Resources.h"
#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/VeskClock.h"
#include "game/foundation/qnkit/Utility.h"
#include "game/framework/MotionParameter.h"

namespace Halvo {

bool TipsData::IsShowable() const {
  const int64_t now = Time::ToMilliseconds(VeskClock::UtcNow());
  return Start.value_or(now) <= now && now <= End.value_or(now);
}

void TipsView::OnWake() {
  BaseUIComponent::OnWake();
  Hide();
  if (const auto text = Resources::Get<std::string>("texts/tips")) _texts = FromJson<Texts>(*text);
}

// ---- Choosing tips

bool TipsView::ShowTipsIfNeeded(TipsType tipsType) {
  const std::string code = LocalPreferences::StoryQuestCode.Get();  // like "story00_01_v2"
  const auto parts = Strings::Split(code, '_');
  const bool isFirst = code.empty() && tipsType == TipsType::TesselLogin;
  const bool isWanted = tipsType != TipsType::None && tipsType != TipsType::AwakeApp &&
                        tipsType != TipsType::AreaDesign && tipsType != TipsType::Trunkroom;
  if (!isFirst && (parts.size() < 2 || !isWanted)) {
    Hide();
    return false;
  }
  _showList.clear();
  if (isFirst) {
    AddNormal(10);
    _showList.insert(_showList.begin(), "tipsTips000");
  } else {
    const bool isSecondVersion = parts.size() == 3 && parts[2] == "v2";
    const auto* const story = _texts.Beginners.Find(std::string(parts[0]) + (isSecondVersion ? "_v2" : ""));
    Choose(tipsType, story, ParseNumber<int>(parts[1]).value_or(0));
  }
  _tipsNo = 0;
  UpdateTips();
  return true;
}

void TipsView::Choose(TipsType tipsType, const std::vector<Block>* story, int step) {
  if (tipsType == TipsType::DebugAll) {
    for (auto& [key, tip] : _texts.Tips) _showList.push_back(key);
    return;
  }
  if (tipsType == TipsType::Fishing) {
    AddNormal(5);
    std::vector<std::string> others = std::exchange(_showList, {});
    AddGroup("fishing");
    QNKit::Utility::Shuffle(_showList);
    _showList.insert(_showList.end(), others.begin(), others.end());
    return;
  }
  const bool isEvent = tipsType == TipsType::MoveAreaToEvent || tipsType == TipsType::MoveAreaToOnTime;
  const bool isSave = tipsType == TipsType::AreaSave || tipsType == TipsType::ReplaceAreaDesign;
  if (story) {
    for (const Block& block : *story) {
      if (!block.From || step >= *block.From) Append(block.Tips);
    }
    if (isEvent) _showList.insert(_showList.begin(), "eventTips000");
    return;
  }
  AddNormal(10);
  if (isEvent || isSave) {
    AddGroup(isEvent ? "event" : "areaSave");
    QNKit::Utility::Shuffle(_showList);
  }
  if (!isSave) AddBonus();
  if (tipsType == TipsType::MoveAreaToOther) Insert(3, "helpTips001");
  AddSmile();
}

void TipsView::Append(std::string_view keys) {
  for (const std::string_view key : Strings::Words(keys)) _showList.emplace_back(key);
}

void TipsView::AddGroup(std::string_view name) {
  if (const auto* const group = _texts.Groups.Find(name)) Append(*group);
}

void TipsView::AddNormal(size_t count) {
  AddGroup("normal");
  QNKit::Utility::Shuffle(_showList);
  _showList.resize(std::min(count, _showList.size()));
}

/// Inserts a tip at a random position among the first `below` ones.
void TipsView::Insert(size_t below, std::string tip) {
  const auto places = std::min(int64_t(below), int64_t(_showList.size()) - 1);
  _showList.insert(_showList.begin() + Random::Between(0, std::max<int64_t>(places, 1) - 1), std::move(tip));
}

void TipsView::AddBonus() {
  if (IsFishingAbundance()) Insert(2, "boostTips001");
  if (IsSquirrelAbundance()) Insert(2, "boostTips003");
  if (MultipleTimeTargetCode().starts_with("material_harvest_")) Insert(2, "boostTips000");
}

/// Adds a joke in one of a hundred cases.
void TipsView::AddSmile() {
  if (Random::Fraction() <= 0.99f) return;
  std::vector<std::string> others = std::exchange(_showList, {});
  AddGroup("smile");
  QNKit::Utility::Shuffle(_showList);
  _showList.resize(1);
  _showList.insert(_showList.end(), others.begin(), others.end());
}

// ---- Showing tips

void TipsView::OnTapped() {
  if (!IsActive() || _showList.empty()) return;
  _tipsNo = (_tipsNo + 1) % _showList.size();
  UpdateTips();
}

/// Shows the current tip, or the next one that is valid now.
void TipsView::UpdateTips() {
  const auto find = [this] { return _texts.Tips.Find(_showList[_tipsNo]); };
  for (size_t looked = 0; looked < _showList.size() && !(find() && find()->IsShowable()); ++looked) {
    _tipsNo = (_tipsNo + 1) % _showList.size();
  }
  const TipsData* const tip = _showList.empty() ? nullptr : find();
  if (!tip || !tip->IsShowable()) return Hide();

  _titleText->SetText(tip->Title);
  _titleIcon->SetImage(Resources::Get<Sprite>(tip->Icon));
  _discriptionText->SetText(tip->Text);
  Node& title = _titleObject->Host();
  Motion::Cancel(title);
  title.SetScale({1.08f, 1.08f});
  Motion::Scale(title, {1, 1}, 0.2f).With(MotionParameter::Instance().UIBtnOverEase);
  Show();
}

REGISTER_COMPONENT(TipsView);

}  // namespace Halvo
