#include "game/features/main/start/AvatarCreateView.h"

#include "engine/base/Strings.h"
#include "engine/base/Unicode.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/avatar/ui/UIAvatarView.h"
#include "game/content/Download.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

void CreateAvatarStep::Select(bool isSelected) {
  isSelected ? _selectedImage->Show() : _selectedImage->Hide();
  isSelected ? _unselectedImage->Hide() : _unselectedImage->Show();
  _label->SetColor(isSelected ? 0xFFFFFF : 0xC68EFF);
}

// ---- Selectable avatar

void AvatarViewButton::Initialize() {
  _button->OnClick([this] { OnTapped(); });
  Unselect();
  Enable();
}

void AvatarViewButton::OnTapped() {
  if (!_isEnabled) return;
  PlayAction("action_hello");
  if (!OnTappedHandler || !_avatarView) return;
  Select();
  OnTappedHandler(_avatarCode);
}

void AvatarViewButton::Select() {
  IsSelected = true;
  _selectedMarkText->Show();
}

void AvatarViewButton::Unselect() {
  IsSelected = false;
  _selectedMarkText->Hide();
}

Task<> AvatarViewButton::CreateAvatar(std::shared_ptr<AvatarData> data) {
  constexpr float FEET = -56;
  _avatarCode = data->Code;
  _avatarData = data;
  _avatarContainer->RemoveAllChildren();
  Node& figure = AvatarView::Make(&_avatarContainer->Host());
  figure.SetPosition({0, FEET, 0});
  figure.Get<AvatarView>()->UpdateScale(_avatarSize);
  AvatarView* const avatar =
      co_await UIAvatarView::Create(figure, data, SortingLayerDefine::BaseUI, _avatarContainer->Host(), true, false);
  _avatarView = avatar;
  avatar->ShowCurrentView();
  Refresh();
}

Task<> AvatarViewButton::CompleteAvatar() {
  if (_avatarView && _avatarView->HasAllParts) co_return;
  const int failed = FailedDownloadCount();
  co_await CreateAvatar(_avatarData);
  if (!_avatarView->HasAllParts && failed != FailedDownloadCount())
    throw std::runtime_error("a part of the avatar is missing");
}

void AvatarViewButton::PlayAction(const std::string& code) {
  if (_avatarView) _avatarView->PlayAction(code, false);
}

void AvatarViewButton::Refresh() {
  if (!_avatarView) return;
  const int canvas = int(SceneCanvas::StartUI::FrontAvatar);
  _avatarView->UpdateSortingGroupOrder(
      SceneCanvasManager::Instance().GetSortingOrder(ProjectScene::StartUI().ToString(), canvas));
}

Task<std::string> AvatarViewButton::CaptureToBase64(int direction) {
  return UIAvatarView::CapturePortrait(*_avatarView, direction);
}

// ---- Steps

std::string AvatarCreateView::TruncateName(const std::string& typed) {
  std::u16string units = Utf16::From(typed);
  std::erase_if(units, [](char16_t unit) { return (unit >= 0xD800 && unit < 0xE000) || unit == '\n'; });
  return units.size() > MAX_NAME_LENGTH ? Utf16::ToUtf8(units.substr(0, MAX_NAME_LENGTH)) : typed;
}

/// The name needs at least one visible character.
static void CheckName(const YRInputField& input, YRThickButton& next) {
  Unicode::IsBlank(AvatarCreateView::TruncateName(input.GetInputText())) ? next.Disable() : next.Enable();
}

void AvatarCreateView::WatchName(YRInputField& input, BaseUIComponent& tooLong, YRThickButton& next) {
  const auto check = [&input, &tooLong, &next] {
    const std::string typed = input.GetInputText();
    CheckName(input, next);
    tooLong.Host().SetActive(TruncateName(typed) != typed);
  };
  input.OnValueChanged = check;
  input.OnEndEdit = [&input, check](const std::string& typed) {
    input.SetInputText(TruncateName(typed));
    check();
  };
  input.IsDraft = true;
  input.OnCancelEdit = [&input] { input.OnEndEdit(input.GetInputText()); };
}

void AvatarCreateView::Initialize() {
  _makeButton->OnClick([this] { ShowSelectStep(); });
  _stepButton1->OnClick([this] { ShowNextStep(); });
  _stepView->UIRect().SetOffsets({ViewConfiguration::SafeAreaLeft(), 0}, {-ViewConfiguration::SafeAreaRight(), 0});
  _backButton->SetPosition(ViewConfiguration::SafeAreaLeft() + 8, -ViewConfiguration::SafeAreaTop() - 8);
  _backButton->OnClick([this] { ShowPreviousStep(); });
  WatchName(*_nicknameInputText, *_nicknameTooLong, *_stepButton1);
  WatchName(*_zamuNicknameInputText, *_zamuNicknameTooLong, *_startButton);
  SceneCanvasManager::Instance().OrderChanged.Subscribe(*this, [this] { RefreshAvatars(); });
}

void AvatarCreateView::RefreshAvatars() {
  for (auto* avatar : Avatars()) avatar->Refresh();
  _zamuAvatar->Refresh();
}

Task<> AvatarCreateView::LoadAvatarViewButton(std::shared_ptr<AvatarData> data) {
  constexpr std::array<std::string_view, 3> CODES{"avatar1", "avatar2", "avatar3"};
  const auto place = std::ranges::find(CODES, data->Code);
  if (place == CODES.end()) co_return;
  AvatarViewButton& avatar = *Avatars()[size_t(place - CODES.begin())];
  avatar.Initialize();
  avatar.OnTappedHandler = [this, &avatar](const std::string& code) {
    _stepButton1->Enable();
    _selectedAvatar = avatar;
    _selectedAvatarPosition = avatar.UIRect().Position();
    OnTappedAvatar(code);
  };
  co_await avatar.CreateAvatar(data);
}

void AvatarCreateView::Show() {
  RefreshAvatars();
  ShowTop();
  BaseUIComponent::Show();
}

void AvatarCreateView::ShowTop() {
  _currentStep = Step::Top;
  _makeButton->Show();
  _topView->Show();
  _stepView->Hide();
  _zamuAvatarView->Hide();
  _backButton->Hide();
}

/// Ignores taps for a moment: all steps share the button 「つぎへ」, so that a double click would skip a step.
void AvatarCreateView::ShowStep(Step step, const BaseUIComponent& page, std::string notice) {
  if (auto* const canvas = Host().FindUpwards<Canvas>()) canvas->BlockInputBriefly();
  _currentStep = step;
  _topView->Hide();
  _stepView->Show();
  for (auto& one : {_selectStepView, _nicknameStepView, _confirmStepView}) {
    one.Get() == &page ? one->Show() : one->Hide();
  }
  const int number = int(step);
  _stepNavi1->Select(number == 1);
  _stepNavi2->Select(number == 2);
  _stepNavi3->Select(number == 3);
  const SpriteRef& title = _stepTitles.at(size_t(number - 1));
  _stepTitle->SetImage(title);
  _stepTitle->SetSize(title->Size().x, title->Size().y);
  _stepNotice->SetText(std::move(notice));
  step == Step::Select ? _backButton->Hide() : _backButton->Show();
  step == Step::Confirm ? _stepButton1->Hide() : _stepButton1->Show();
}

void AvatarCreateView::MoveAvatarTo(const BaseUIComponent& page, Vec2 position) {
  if (!_selectedAvatar) return;
  _selectedAvatar->AddTo(page);
  _selectedAvatar->SetPosition(position);
}

void AvatarCreateView::ShowSelectStep() {
  ShowStep(Step::Select, *_selectStepView, "※顔は後から変更できます");
  if (!_selectedAvatar) {
    _stepButton1->Disable();
    return PlayGreetings();
  }
  MoveAvatarTo(*_selectStepView, _selectedAvatarPosition);
  _selectedAvatar->Enable();
  _selectedAvatar->Select();
  _stepButton1->Enable();
}

/// The avatars wave one after the other.
void AvatarCreateView::PlayGreetings() {
  constexpr double BETWEEN = 0.35;  // seconds between two greetings
  double wait = BETWEEN;
  for (auto* avatar : Avatars()) {
    After(*avatar, wait, [avatar] { avatar->PlayAction("action_hello"); });
    wait += BETWEEN;
  }
}

void AvatarCreateView::ShowNicknameStep() {
  ShowStep(Step::Nickname, *_nicknameStepView,
           "※文字数は最大10文字までです\n※ニックネームはゲーム開始後に変更できます");
  MoveAvatarTo(*_nicknameStepView, {160, 0});
  _selectedAvatar->Unselect();
  _selectedAvatar->PlayAction("joy");
  _selectedAvatar->Disable();
  CheckName(*_nicknameInputText, *_stepButton1);
}

void AvatarCreateView::ShowConfirmStep() {
  ShowStep(Step::Confirm, *_confirmStepView, {});
  MoveAvatarTo(*_confirmStepView, {0, 0});
  _selectedAvatar->PlayAction("joy");
  _selectedAvatar->Disable();
  _nicknameText->SetText(TruncateName(_nicknameInputText->GetInputText()));
}

void AvatarCreateView::ShowNextStep() {
  if (_currentStep == Step::Select) ShowNicknameStep();
  else if (_currentStep == Step::Nickname) ShowConfirmStep();
}

void AvatarCreateView::ShowPreviousStep() {
  if (_currentStep == Step::Nickname) ShowSelectStep();
  else if (_currentStep == Step::Confirm) ShowNicknameStep();
}

// ---- Players of the older service

void AvatarCreateView::ShowZamuStep() {
  _topView->Hide();
  _stepView->Hide();
  _zamuAvatarView->Show();
  _backButton->Hide();
}

void AvatarCreateView::CheckZamuName() { CheckName(*_zamuNicknameInputText, *_startButton); }

Task<> AvatarCreateView::SetZamuData(std::shared_ptr<AvatarData> data) {
  _zamuIdText->SetText("ZamuID : " + data->ZamuId);
  data->ZamuId.empty() ? _zamuIdText->Hide() : _zamuIdText->Show();
  _zamuNicknameInputText->SetInputText(TruncateName(data->Name));
  CheckZamuName();
  _zamuAvatar->Initialize();
  co_await _zamuAvatar->CreateAvatar(data);
  _zamuAvatar->Disable();
  _zamuAvatar->Unselect();
}

REGISTER_COMPONENT(CreateAvatarStep);
REGISTER_COMPONENT(AvatarViewButton);
REGISTER_COMPONENT(AvatarCreateView);

}  // namespace Halvo
