#include "game/features/information/InformationQuestIcon.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/SoundManager.h"
#include "game/core/services/URLConfiguration.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

// ---- Progress

void InformationQuestIcon::PlaySparkles(const char* sound) {
  After(*this, 0.4, [this, sound] {
    if (sound) SoundManager::Instance().PlaySe(sound);
    PlayEffect(EffectType::CommonGlittersmalllongyw);
  });
}

void InformationQuestIcon::Proceed() { PlaySparkles(SoundConstant::SoundSorceSplash); }
void InformationQuestIcon::Complete() { PlaySparkles(); }
void InformationQuestIcon::StepComplete() {
  _isWaitStepUp = true;
  PlaySparkles();
}

// ---- Badge

void InformationQuestIcon::StandbyNotiImage() {
  if (IsLocked()) return;
  Node& mark = _notiImage->Host();
  PlayEffectInColumn(EffectType::CommonGlitterbutton);
  HideNotiImage();
  _notiImage->Show();
  Motion::Scale(mark, {1.2f, 1.2f}, 0.6f).With(Ease::InOutSine).Loops(0);
  OnUpMotion();
}

void InformationQuestIcon::ShowNotiImage() {
  if (IsLocked() || !std::exchange(_isWaitStepUp, false)) return;
  SoundManager::Instance().PlaySe(SoundConstant::SoundSorceAddQuest);
  StandbyNotiImage();
}

void InformationQuestIcon::HideNotiImage() {
  Motion::Cancel(_notiImage->Host());
  _notiImage->Host().SetScale({1, 1});
  _notiImage->Hide();
}

// ---- Pictures

void InformationQuestIcon::ShowPicture(const std::string& code) {
  if (code == _pictureCode) return Pictures::Cancel(*_iconImage);
  Pictures::Replace(*_iconImage, {URLConfiguration::GetInformationThumbnailURL(code, "quest")}, _textureLoader,
                    [this, code] {
                      _pictureCode = code;
                      _iconImage->SetColor(0xFFFFFF);
                    });
}

void InformationQuestIcon::ShowPicture(SpriteRef picture) {
  _pictureCode.clear();
  _iconImage->SetImage(std::move(picture)).SetColor(0xFFFFFF);
}

// ---- Story

void InformationBaseIcon::Initialize(WeakRef<ITextureLoader> loader) {
  InformationQuestIcon::Initialize(std::move(loader));
  Reset();
}

void InformationBaseIcon::Reset() {
  Enable();
  HideNotiImage();
  HideClearImage();
  _backgroundImage->Show();
}

void InformationBaseIcon::SetData(const InformationBaseData* data) {
  Show();
  if (!data || data->Disabled || data->List.empty()) return Disable();
  std::string code = data->Thumbnail.empty() ? data->QuestId.substr(0, data->QuestId.find('_')) : data->Thumbnail;
  if (!code.empty()) {
    if (std::exchange(_iconCode, code) != code) Reset();
    ShowPicture(code);
  }
  _noBaseIcon->Host().SetActive(data->IsCleared);
  _backgroundImage->Host().SetActive(!data->IsCleared);
  if (data->IsCleared) Disable();
}

void InformationBaseIcon::Complete() {
  InformationQuestIcon::Complete();
  _clearImage->Show();
}

REGISTER_COMPONENT(InformationSpotQuestIcon);
REGISTER_COMPONENT(InformationBaseIcon);

}  // namespace Halvo
