// Actions of AvatarView, and the tools that are held during them.
#include "engine/data/Resources.h"
#include "game/avatar/AvatarView.h"
#include "game/avatar/compose/AvatarConfiguration.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/SoundManager.h"
#include "game/core/services/TextureUtility.h"
#include "game/ui/effects/EffectType.h"

namespace Halvo {

static constexpr std::string_view OPTION = "option_", BACK_HAND = "_back_hand_fix", FRONT_HAND = "_front_hand_fix";
static constexpr const char *HARVEST = "harvest", *RIDE_AIR = "ride_air";

bool AvatarView::HasFixAction(std::string_view actionCode) {
  constexpr std::string_view CODES[]{"action_frustrate",
                                     "action_thanks",
                                     "action_hello",
                                     "action_sad",
                                     "action_joy",
                                     "sit_seiza",
                                     "sit",
                                     "stand",
                                     "run",
                                     "suriashi",
                                     "skip",
                                     "kobashiri",
                                     "tired",
                                     "sleep_secret",
                                     "ride_animal"};
  return std::ranges::find(CODES, actionCode) != std::end(CODES);
}

// ---- Choosing the animation

/// Resets the face, even if the former action was cancelled.
void AvatarView::BeginAction() {
  ForAllViews([](AvatarBaseView& view) { view.BeginAction(); });
}

std::string AvatarView::WithHandFixes(std::string clip) const {
  if (_flag && _flag->BackHandFix) clip += BACK_HAND;
  if (_flag && _flag->FrontHandFix) clip += FRONT_HAND;
  return clip;
}

/// Returns the animation for riding, or an empty string if the avatar is on foot.
std::string AvatarView::RideClip() const {
  return IsRunRideBalloon() ? "ride_balloon" : IsRunRideWitch() ? "ride_witch" : IsRunRideAir() ? RIDE_AIR : "";
}

/// Returns the animation for gardening, or an empty string if the avatar is not gardening.
std::string AvatarView::GardeningClip(const std::string& onFoot) const {
  if (!_data) return {};
  const std::string ride = RideClip(), how = ride.empty() ? onFoot : ride;
  switch (_areaAvatarStatus) {
    case AreaAvatarStatus::Plant: return how + "_sow";
    case AreaAvatarStatus::Water:
    case AreaAvatarStatus::Help: return how + "_water";
    case AreaAvatarStatus::AbundanceHarvest: return how + "_abundance";
    case AreaAvatarStatus::Harvest: return how + "_harvest";
    default: return {};
  }
}

void AvatarView::Move() {
  if (const auto gardening = GardeningClip("run"); !gardening.empty()) {
    if (_avatarEffectManager) _avatarEffectManager->SetMove();
    PlayAction(gardening, true);
    return;
  }
  UnsetOptionItems();
  if (_isSit) Stand(false, true);
  std::string clip = RideClip();
  if (clip.empty()) {
    const char* const style = IsRunSuriashi()           ? "suriashi"
                              : _flag && _flag->RunMaxi ? "kobashiri"
                              : _flag && _flag->RunSkip ? "skip"
                              : _isWalk                 ? "walk"
                                                        : "run";
    clip = WithHandFixes(style);
  }
  if (clip == RIDE_AIR) ForAllViews([](AvatarBaseView& view) { view.Sit(); });
  PlayClip(clip, true);
  if (_avatarEffectManager) _avatarEffectManager->SetMove();
  _currentActionCode.clear();
}

void AvatarView::Stand(bool immediate, bool isWait) {
  if (_avatarEffectManager) _avatarEffectManager->SetWait();
  if (const auto gardening = GardeningClip("wait"); !gardening.empty()) {
    PlayAction(gardening, true);
    return;
  }
  UnsetOptionItems();
  _isSit = false;
  _currentActionCode.clear();
  const auto rise = [this] { ForAllViews([](AvatarBaseView& view) { view.Stand(); }); };
  if (_flag && (_flag->BackHandFix || _flag->FrontHandFix)) {
    rise();
    PlayClip("stand" + std::string(_flag->BackHandFix ? BACK_HAND : FRONT_HAND), false);
    return;
  }
  if (!isWait) {
    TimelineActionPlayer::Instance().Stop(_code, immediate);
  } else if (const std::string ride = RideClip(); !ride.empty()) {
    PlayClip(ride, true);
    if (ride == RIDE_AIR) return ForAllViews([](AvatarBaseView& view) { view.Sit(); });
  } else {
    PlayClip(_code.starts_with("npc_") ? "wait_npc" : "wait", true);
  }
  rise();
}

void AvatarView::Sit() {
  TimelineActionPlayer::Instance().Stop(_code, true);
  UnsetOptionItems();
  _isSit = true;
  ForAllViews([](AvatarBaseView& view) { view.Sit(); });  // even if the avatar sits already, since it may have turned
  PlayClip(WithHandFixes(_flag && (_flag->RunSuriashi || _flag->SitSeiza) ? "sit_seiza" : "sit"), false);
  if (_avatarEffectManager) _avatarEffectManager->SetWait();
  _currentActionCode.clear();
}

void AvatarView::StopAction(bool immediate) {
  UnsetOptionItems();
  TimelineActionPlayer::Instance().Stop(_code, immediate);
  _currentActionCode.clear();
}

void AvatarView::Leave() {
  _talking.Cancel();
  if (_isTalking) EndTalk();
  _talkCompletion.Complete(ActionResult::Removed);
  TimelineActionPlayer::Instance().Delete(_code);
}

AsyncResult<ActionResult> AvatarView::PlayAction(const std::string& actionCode, bool isLoop) {
  const bool isOther = actionCode != _currentActionCode;
  if (isOther && (FindOption(_currentActionCode) || _currentActionCode == HARVEST)) UnsetOptionItems();
  if (actionCode == "sit") {
    Sit();
    return ActionCompletion::Completed(ActionResult::Played);
  }
  const bool isRiding = IsRunRideAir() && actionCode.find(RIDE_AIR) != std::string::npos;
  ForAllViews([&](AvatarBaseView& view) { isRiding ? view.Sit() : view.Stand(); });
  _isSit = false;

  std::string clip = actionCode;
  if (_flag && HasFixAction(actionCode)) {
    if (_flag->BackHandFix) clip += BACK_HAND;
    else if (_flag->FrontHandFix) clip += FRONT_HAND;
  }
  const AsyncResult<ActionResult> end = PlayClip(clip, isLoop);
  _oneShotAction = isLoop ? std::nullopt : std::optional(end);

  if (const OptionItems* const items = isOther ? FindOption(actionCode) : nullptr; items && !items->empty()) {
    const auto first = (*items)[0], second = items->size() > 1 ? (*items)[1] : nullptr;
    const bool isFrontFirst = first->LayerName.starts_with("f_");
    for (size_t i = 0; i < _views.size(); ++i) {
      if (_views[i]) _views[i]->SetOptionItem(actionCode, (i < 2) == isFrontFirst ? first : second);
    }
    const bool isStill = PlayClip(std::string(OPTION) + actionCode, true).Ready();
    if (isStill) ForAllViews([](AvatarBaseView& view) { view.ActiveOptionItem(); });
  }
  if (actionCode == HARVEST) ForAllViews([](AvatarBaseView& view) { view.SetWorkingParts(); });
  PlayActionSound(actionCode);
  _currentActionCode = actionCode;
  return end;
}

void AvatarView::PlayActionSound(const std::string& actionCode) {
  struct Sound {
    std::string_view Action;
    float Delay;
    const char* Code;
  };
  constexpr Sound SOUNDS[]{{"sow", 0, "yr_sound_plant"},
                           {"water", 0, "yr_sound_watering"},
                           {"harvest", 0, "yr_sound_harvest"},
                           {"pick", 0, "yr_sound_harvest"},
                           {"simmer", 0, "yr_sound_simmer"},
                           {"instant_luck", 0.2f, "yr_sound_instant_luck"},
                           {"instant_shizukusan", 0.2f, "yr_sound_instant_luck"},
                           {"instant_abundance", 0.2f, "yr_sound_instant_luck"},
                           {"squeeze", 0.6f, "yr_sound_squeeze"},
                           {"whip", 0.76f, "yr_sound_whip"},
                           {"knife", 0.83f, "yr_sound_knife"},
                           {"instant_booster", 0.93f, "yr_sound_item"},
                           {"instant_booster", 2, "yr_sound_shine"},
                           {"craft_hammer", 0.95f, "yr_sound_hammer"}};
  for (const auto& [action, delay, code] : SOUNDS) {
    if (action != actionCode) continue;
    const auto play = [code = code] { SoundManager::Instance().PlaySe(code); };
    if (delay == 0) play();
    else After(World::GlobalOwner(), delay, play);  // also plays if the avatar is removed meanwhile
  }
  if (actionCode == "instant_shizukusan") PlayRemainEffect(EffectType::CommonAvatarshizukusan);
  if (actionCode == "instant_abundance") PlayRemainEffect(EffectType::AreaAbundance);
}

// ---- Tools

namespace {

/// Creates the sprites of a tool from its sheet.
AvatarView::OptionItems CreateOptionItems(const std::string& clipCode, const MetaTexture& sheet) {
  AvatarView::OptionItems items;
  const auto* const meta = dynamic_cast<const AvatarTextureMetadata*>(sheet.Metadata.get());
  if (!meta || !meta->TextureCoords) return items;
  const float density = LocalPreferences::LowAvatarQuality.Get() ? 2 : 3, height = float(sheet.Texture->Height());
  for (const TextureCoordinate& part : *meta->TextureCoords) {
    const Box pixels{float(part.X), height - float(part.Y) - part.Height, part.Width, part.Height};
    if (part.X < 0 || part.Y < 0 || part.Width < 0 || part.Height < 0 || pixels.y < 0 ||
        pixels.x + pixels.w > float(sheet.Texture->Width())) {
      continue;
    }
    auto& item = *items.emplace_back(std::make_shared<OptionSpriteData>());
    item.LayerName = AvatarConfiguration::RenameLayer(part.Name);
    item.Code = clipCode;
    item.Sprite = std::make_shared<const Sprite>(Sprite{.Source = sheet.Texture, .Pixels = pixels, .Pivot = {0, 1}});
    item.Density = density;
    item.Position = {part.Left / density / 100, part.Top / density / 100};
  }
  return items;
}

/// Tools that ship with the game, by the action that uses them.
constexpr std::string_view BUILT_IN[]{"craft_hammer",
                                      "instant_stamina_s",
                                      "instant_stamina_m",
                                      "instant_stamina_l",
                                      "instant_booster",
                                      "instant_luck",
                                      "instant_abundance",
                                      "instant_shizukusan",
                                      "squeeze",
                                      "sow",
                                      "wait_sow",
                                      "run_sow",
                                      "water",
                                      "wait_water",
                                      "run_water",
                                      "wait_harvest",
                                      "run_harvest",
                                      "wait_abundance",
                                      "run_abundance",
                                      "whip",
                                      "knife",
                                      "simmer",
                                      "ride_air_abundance",
                                      "ride_air_harvest",
                                      "ride_air_sow",
                                      "ride_air_water",
                                      "ride_balloon_water",
                                      "ride_balloon_abundance",
                                      "ride_balloon_harvest",
                                      "ride_balloon_sow",
                                      "ride_witch_water",
                                      "ride_witch_abundance",
                                      "ride_witch_harvest",
                                      "ride_witch_sow",
                                      "action_fishing_item_feed",
                                      "action_fishing_item_callrare"};

}  // namespace

void AvatarView::AddOptionItem(const std::string& clipCode, const TextureRef& texture) {
  if (!texture || _optionDic.contains(clipCode) || FindOption(clipCode)) return;
  _optionDic[std::string(OPTION) + clipCode] =
      CreateOptionItems(clipCode, TextureUtility::CreateMetaTexture(TextureUtility::MetaTypeAvatar, clipCode, texture));
}

const AvatarView::OptionItems* AvatarView::FindOption(const std::string& actionCode) {
  if (actionCode.empty()) return nullptr;
  const std::string code = std::string(OPTION) + actionCode;
  if (const auto known = _optionDic.find(code); known != _optionDic.end()) return &known->second;
  if (std::ranges::find(BUILT_IN, actionCode) == std::end(BUILT_IN)) return nullptr;
  // Loaded on first use. Avatars share the texture.
  const bool isLow = LocalPreferences::LowAvatarQuality.Get();
  const auto texture = Resources::Get<Texture>((isLow ? "Content/Option/2x/" : "Content/Option/") + code);
  if (!texture) return &(_optionDic[code] = {});
  return &(_optionDic[code] = CreateOptionItems(
               actionCode, TextureUtility::CreateMetaTexture(TextureUtility::MetaTypeAvatar, code, texture)));
}

void AvatarView::UnsetOptionItems() {
  ForAllViews([this](AvatarBaseView& view) {
    view.UnsetOptionItem();
    if (_currentActionCode == HARVEST) view.SetOrdinaryParts();  // harvesting changes the hands without using a tool
  });
}

AsyncResult<ActionResult> AvatarView::PlayActionWithTempItem(const std::string& actionCode, const OptionItems& items) {
  if (!_current || items.empty()) return PlayAction(actionCode, false);
  if (FindOption(_currentActionCode)) UnsetOptionItems();
  _currentActionCode.clear();
  const bool takesFirst = items[0]->LayerName.starts_with("f_") && _directionNum < 2;
  const size_t place = takesFirst ? 0 : 1;
  if (place < items.size()) {
    _current->SetOptionItem(actionCode, items[place]);
    _current->ActiveOptionItem();
  }
  const AsyncResult<ActionResult> end = PlayAction(actionCode, false);
  end.Then(*this, [this] {
    if (_current) _current->UnsetOptionItem();
  });
  return end;
}

}  // namespace Halvo
