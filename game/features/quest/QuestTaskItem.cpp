#include "game/features/quest/QuestTaskItem.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/QuestConstant.h"
#include "game/core/services/SoundManager.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/URLConfiguration.h"
#include "game/features/quest/QuestEffects.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SetVisible.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {
namespace {

using Pair = std::pair<std::string_view, std::string_view>;

constexpr Pair ICONS[]{
    {"plant", "play/tip-plant"},          {"point", "play/tip-plant"},        {"questComplete", "play/tip-plant"},
    {"water", "play/tip-water"},          {"help", "play/tip-water"},         {"harvest", "play/tip-harvest"},
    {"till", "play/task-till"},           {"use", "play/tip-boost"},          {"get", "play/tip-boost"},
    {"gacha", "play/task-gacha"},         {"areaEnter", "play/task-area"},    {"barter", "play/task-area"},
    {"recipeExchange", "play/task-area"}, {"buy", "play/task-shop"},          {"place", "play/task-place"},
    {"areaSave", "play/task-place"},      {"make", "play/tip-cooking"},       {"cooking", "play/tip-cooking"},
    {"craft", "play/tip-craft"},          {"exchange", "play/task-exchange"}, {"sell", "play/task-sell"},
    {"dressup", "play/tip-dressup"},      {"skinset", "play/task-skinset"},   {"coin", "ui/coin"},
};

/// Button texts by task type, except "get" and "make", whose text depends on the item.
constexpr Pair LABELS[]{
    {"abundance", "ほうさく"},
    {"areaEnter", "おでかけ"},
    {"designSave", "お庭帳"},
    {"skinsetSave", "変更する"},
    {"dressupSave", "変更する"},
    {"bodySave", "変更する"},
    {"areaSave", "もようがえ"},
    {"furnitureReplace", "もようがえ"},
    {"place", "もようがえ"},
    {"help", "手伝う"},
    {"water", "水をやる"},
    {"plant", "植える"},
    {"harvest", "収穫する"},
    {"till", "耕す"},
    {"use", "使う"},
    {"sell", "おとどけ"},
    {"sellCoin", "おとどけ"},
    {"exchange", "交換する"},
    {"barter", "交換する"},
    {"buy", "買う"},
    {"gacha", "まわす"},
};

std::string_view Find(std::span<const Pair> table, std::string_view key) {
  const auto found = std::ranges::find(table, key, &Pair::first);
  return found == table.end() ? std::string_view() : found->second;
}

}  // namespace

SpriteRef QuestTaskItem::GetTaskIcon(std::string_view icon) {
  const std::string_view picture = Find(ICONS, icon);
  return picture.empty() ? nullptr : Resources::Get<Sprite>(picture);
}

std::string_view QuestTaskItem::GetShortcutLabel(std::string_view type, std::string_view code,
                                                 std::string_view seriesType) {
  if (type == QuestConstant::TASK_TYPE_GET) {
    if (code.starts_with("material_harvest_")) return "収穫する";
    if (!code.starts_with("material_crystal_")) return "";
    return seriesType == "cooking" ? "料理する" : seriesType == "craft" ? "工作する" : "";
  }
  if (type == QuestConstant::TASK_TYPE_MAKE) {
    if (code.starts_with("cooking")) return "料理する";
    return code.starts_with("furniture") || code.starts_with("cloth") ? "工作する" : "つくる";
  }
  return Find(LABELS, type);
}

std::string QuestTaskItem::ShortcutTypeOf(const EventTaskData& task) {
  if (task.Type != QuestConstant::TASK_TYPE_MAKE) return task.Type;
  return task.Code.starts_with("cooking") ? "cooking" : "craft";
}

// ---- Contents

void QuestTaskItem::Initialize(WeakRef<ITextureLoader> loader, std::shared_ptr<EventTaskData> task, bool isCleared,
                               bool unattained, const QuestPanelFormat& format, const std::string& seriesType) {
  _textureLoader = std::move(loader);
  UpdateData(std::move(task), isCleared, unattained, seriesType);
  if (_separateLine) _separateLine->SetColor(format.SeparateColor);
  _progressBackground->SetColor(format.TaskProgressBackgroundColor);
}

void QuestTaskItem::UpdateData(std::shared_ptr<EventTaskData> task, bool isCleared, bool unattained,
                               const std::string& seriesType) {
  if (!task) return;
  _data = std::move(task);
  ShowIcon();
  _taskText->SetText(_data->Title);
  _hintText->SetText(_data->Info);
  _progressText->SetText(StringUtility::Digit3Separator(_data->Progress) + "/" +
                         StringUtility::Digit3Separator(_data->Quantity));
  _hintContainer->Hide();
  _beforeProgress = _data->Progress;

  const std::string_view label = GetShortcutLabel(_data->Type, _data->Code, seriesType);
  _hasShortcutButton = !label.empty();
  SetVisible(*_shortcutButton, _hasShortcutButton);
  _shortcutButton->SetText(std::string(label));
  SetVisible(*_hintButton, !_data->Info.empty());
  _hintButton->OnClick([this] { SwitchHint(); });
  _hintTouch->OnTappedHandler = [this] { HideHint(); };
  if (unattained) _shortcutButton->Disable();
  if (!isCleared && _data->Progress != _data->Quantity) return;
  ShowProgress(_data->Quantity);
  Complete(false);
}

void QuestTaskItem::ShowIcon() {
  constexpr float SIZE = 40;
  const auto outline = [this] { _taskIcon->ShowOutline(0xFFFFFF, SIZE, SIZE); };
  const std::string& icon = _data->Icon;
  _taskIcon->SetSize(SIZE, SIZE);
  _taskIcon->HideOutline();
  if (const SpriteRef known = GetTaskIcon(icon)) {
    _taskIcon->SetImage(known).SetColor(0xFFFFFF);
    outline();
  } else if (icon.starts_with("task_")) {
    const std::string url = URLConfiguration::GetQuestTaskIconURL(icon);
    Pictures::Show(*_taskIcon, {url, url}, _textureLoader, {*this, outline});
  } else if (const std::string& code = icon.empty() ? _data->Code : icon; !code.empty()) {
    Pictures::ShowItem(*_taskIcon, code, _textureLoader, {*this, outline});
  }
}

void QuestTaskItem::ShowProgress(int progress) {
  _progressText->SetText(std::to_string(progress) + "/" + std::to_string(_data->Quantity));
}

// ---- Progress

void QuestTaskItem::Pop(BaseUIComponent& element, float scale) {
  Node& node = element.Host();
  Motion::Cancel(node);
  node.SetScale({1, 1});
  Motion::Scale(node, {scale, scale}, 0.34f).With(Ease::OutCubic).Delay(0.1f).BindTo(*this).OnEnd([&node] {
    Motion::Scale(node, {1, 1}, 0.28f).With(Ease::OutBack).Delay(0.04f);
  });
}

void QuestTaskItem::UpdateTaskView(bool doMotion) {
  if (!_data || _beforeProgress == _data->Progress) return;
  _countTween.Cancel();
  if (doMotion) {
    Node& text = _progressText->Host();
    PlayQuestEffect(EffectType::CommonGlittersmallyw, *text.Parent(), text.Position().Flat() - Vec2{10, 0},
                    SceneCanvas::Quest::Front);
    SoundManager::Instance().PlaySe(SoundConstant::SoundSorceSplash);
    _countTween = Motion::Number(*this, float(_beforeProgress), float(_data->Progress), 0.24f,
                                 [this](float progress) { ShowProgress(int(std::lround(progress))); });
    _countTween.With(Ease::InOutSine).Delay(0.14f);
    Pop(*_progressBackground, 1.16f);
    Pop(*_progressText, 1.3f);
  } else {
    ShowProgress(_data->Progress);
    _progressBackground->Host().SetScale({1, 1});
    _progressText->Host().SetScale({1, 1});
  }
  if (_data->Progress == _data->Quantity) Complete(doMotion);
  _beforeProgress = _data->Progress;
}

void QuestTaskItem::Complete(bool doMotion) {
  _isCleared = true;
  if (_isShowHint) SwitchHint();
  _hintContainer->Hide();
  _shortcutButton->Disable();
  _clearTaskIcon->Show();
  Node& mark = _clearTaskIcon->Host();
  Motion::Cancel(mark);
  Motion::Cancel(_clearTaskIcon->ImageComponent());
  _isClearMotion = doMotion;
  if (!doMotion) {
    mark.SetScale({1, 1});
    _clearTaskIcon->SetColor(0xFFFFFF);
    return;
  }
  constexpr float LATER = 0.69f;  // seconds, until the number has counted up
  mark.SetScale({1.36f, 1.36f});
  _clearTaskIcon->SetColor(0xFFFFFF, 0);
  Motion::Scale(mark, {1, 1}, 0.34f).With(Ease::OutBack).Delay(LATER).BindTo(*this).OnEnd([this] {
    _isClearMotion = false;
  });
  Motion::Fade(_clearTaskIcon->ImageComponent(), 1, 0.1f).Delay(LATER).BindTo(*this).OnStart([&mark, this] {
    const Vec2 place = mark.Position().Flat() + Vec2{20, -_clearTaskIcon->Height() / 2};
    PlayQuestEffect(EffectType::CommonGlittersmallyw, *mark.Parent(), place, SceneCanvas::Quest::Base,
                    SortingLayerDefine::MiddleUI);
    SoundManager::Instance().PlaySe(SoundConstant::SoundSorceAddQuest);
  });
}

// ---- Hint and buttons

void QuestTaskItem::SwitchHint() {
  _isShowHint = !_isShowHint;
  SetVisible(*_hintContainer, _isShowHint);
  SetVisible(*_taskText, !_isShowHint);
  SetVisible(*_progressBackground, !_isShowHint);
  SetVisible(*_shortcutButton, !_isShowHint && _hasShortcutButton);
  if (_isCleared) SetVisible(*_clearTaskIcon, !_isShowHint);
}

void QuestTaskItem::HideHint() {
  if (_isShowHint) SwitchHint();
}

void QuestTaskItem::ShowShortcut() {
  if (!_hasShortcutButton) return;
  _isCleared ? _shortcutButton->Disable() : _shortcutButton->Enable();
  SetVisible(*_shortcutButton, !_isShowHint);
}

void QuestTaskItem::Swell(YRImage& image, float scale) {
  Node& node = image.Host();
  Motion::Cancel(node);
  Motion::Scale(node, {scale, scale}, 0.06f).With(Ease::OutQuad).BindTo(*this).OnEnd([&node] {
    Motion::Scale(node, {1, 1}, 0.36f).With(MotionParameter::Instance().UIBtnOutEase);
  });
}

void QuestTaskItem::ShowAppeal(float delay) {
  _appeal = After(*this, delay, [this] {
    if (_clearTaskIcon->IsActive() && !_isClearMotion) Swell(*_clearTaskIcon, 1.14f);
    else if (!_isClearMotion) Swell(*_taskIcon, 1.16f);
  });
}

REGISTER_COMPONENT(QuestTaskItem);

}  // namespace Halvo
