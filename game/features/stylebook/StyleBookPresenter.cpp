#include "game/features/stylebook/StyleBookPresenter.h"

#include "engine/async/Background.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/LocalPreferences.h"
#include "game/framework/EnsureSuccess.h"
#include "game/platform/AnalyticsManager.h"
#include "game/protocol/BindingCommand.h"
#include "game/ui/toolkit/Hints.h"

namespace Halvo {

using Canvas = SceneCanvas::StyleBook;
static const char* const BINDING = "StyleBook.UpdateStatus";

void StyleBookPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("Open", *this, &StyleBookPresenter::Open);
  methods.Add("AskAnew", [this] {
    if (!_isOpen || _busy.Active()) return;
    if (const Slot lost = std::exchange(_lost, nullptr)) Start(*this, Apply(lost, true));
    else Start(*this, Load(false));
  });
  methods.Add("EnableConfirmButtons", [this] {
    _view->ConfirmView().EnableAppliedButtons(true);
    if (_asks == Question::Save && !LocalPreferences::ArePortraitsOld.Get()) ShowConfirm(_asks, _asked);
  });
}

void StyleBookPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  _view->BackButton().OnClick([this] { Leave(false); });
  _view->CloseButton().OnClick([this] { ShowConfirm(Question::Close, _applied); });
  Hints::Connect(_view->HintButton(), Main(), "face_save", Canvas::Front);
  _view->ApplyButton().OnClick([this] { Start(*this, Apply(_selected)); });
  _view->RemoveButton().OnClick([this] { ShowConfirm(Question::Remove, _selected); });
  _view->OnTappedSetAvatarButton = [this](const Slot& slot) { ShowConfirm(Question::Save, slot); };
  _view->OnTappedAddSlotButton = [this](const Slot& slot) { ShowConfirm(Question::AddSlot, slot); };
  _view->OnTappedAvatarButton = [this](const Slot& slot) { Choose(slot); };
  _view->OnTappedInformationButton = [this](const Slot& slot) {
    _view->ItemList().UpdateData(*slot);
    _view->ItemList().Show();
  };
  _view->OnUpdateTitle = [this](const Slot& slot, const std::string& title) { Start(*this, Rename(slot, title)); };
  _view->ItemList().OnTappedItem = [this](const std::shared_ptr<BaseItemData>& item) {
    Pipe(ProjectScene::CommonUI(), "ShowItemWindow", item, Vec2());
  };
  StyleBookConfirmView& window = _view->ConfirmView();
  const auto buyGems = [this] { OpenBehindLoading(ProjectScene::GemShop(), "Open"); };
  window.SubmitButton().OnClick([this] { OnSubmit(); });
  window.CancelButton().OnClick([this] { HideConfirm(); });
  window.CloseButton().OnClick([this] { HideConfirm(); });
  window.AllCloseButton().OnClick([this] { Leave(true); });
  window.BuyGemButton().OnClick(buyGems);
  window.GemBar().RightButton->OnClick(buyGems);
  Main().Binding(UserStatusBindingCommand(BINDING, {*this, [this](const std::shared_ptr<UserStatusData>& status) {
                                                      _view->ConfirmView().UpdateGem(*status->TesselCoin);
                                                    }}));
}

void StyleBookPresenter::Open() {
  _isOpen = true;
  Choose(nullptr);
  Start(*this, Load(true));
}

Task<> StyleBookPresenter::Load(bool isOpening) {
  _busy = ScreenLock(Canvas::Base);
  auto reply = co_await Try(Send(CoordinateListCommand()));
  _busy.Release();
  if (isOpening) HideLoading();
  if (!reply) {
    if (isOpening) Leave(false);
    reply.Take();  // throws, so that the player reads the reason
  }
  const auto& slots = (*reply)->List;
  _view->UpdateCoordinateList(slots);
  Choose(nullptr);
  _applied = nullptr;
  for (const Slot& slot : slots) {
    if (slot->IsSelected) Choose(_applied = slot);
  }
  AnalyticsManager::Instance().SetUserProfile(
      "みため_みため保存数",
      int32_t(std::ranges::count_if(slots, [](const Slot& slot) { return !slot->IsLocked && !slot->IsClear; })));
  if (isOpening) _view->ShowUIMotion();
}

void StyleBookPresenter::Choose(const Slot& slot) {
  _selected = slot;
  for (YRBaseButton* const button : {&_view->ApplyButton(), &_view->RemoveButton()}) {
    slot ? button->Enable() : button->Disable();
  }
}

// ---- Window

void StyleBookPresenter::ShowConfirm(Question type, const Slot& slot) {
  _asks = type;
  _asked = slot;
  // A look is saved with the player's portrait. If that is old, the dress-up screen sends a new one first.
  if (type == Question::Save && LocalPreferences::ArePortraitsOld.Get())
    return Pipe(ProjectScene::Dressup(), "UpdateDressup");
  _view->ConfirmView().UpdateData(type, slot);
  _confirm.Open(_view->ConfirmView(), Canvas::Base);
}

void StyleBookPresenter::HideConfirm() { _confirm.Close(); }

void StyleBookPresenter::OnSubmit() {
  const StyleBookConfirmView& window = _view->ConfirmView();
  switch (_asks) {
    case Question::Save: return void(Start(*this, Submit(Save(_asked, window.TitleText(), window.Picture()))));
    case Question::Remove: return void(Start(*this, Submit(Remove(_asked))));
    case Question::AddSlot: return void(Start(*this, Submit(Expand(_asked))));
    case Question::Applied:
    case Question::Close: return Leave(false);
  }
}

/// Carries out the action that the player has confirmed. Its button is disabled meanwhile, so that a second tap doesn't
/// repeat it.
Task<> StyleBookPresenter::Submit(Task<> work) {
  const Slot asked = _asked;
  _view->ConfirmView().SubmitButton().Disable();
  auto done = co_await Try(std::move(work));
  if (asked == _asked) {  // otherwise the window asks something else by now
    _view->ConfirmView().SubmitButton().Enable();
    if (!done.Error || IsOutcomeUnknown(done.Error))
      HideConfirm();  // after a lost answer, the reloaded book shows whether the action was carried out
  }
  done.Take();
}

Task<> StyleBookPresenter::Save(Slot slot, std::string title, TextureRef picture) {
  const Picture pixels = picture->Read();
  const auto packing = Background([pixels] { return pixels.ToPng(); });
  CoordinateSaveCommand command{.Code = slot->Code, .Title = title};
  command.Image = Base64Image{co_await packing};
  const auto reply = co_await Send(std::move(command));
  slot->Title = title;
  slot->IsClear = false;
  slot->Body = reply->Body;
  _view->UpdateCoordinateItem(slot);
  _view->UpdateCoordinateItemThumbnail(slot, Texture::From(pixels));
}

/// Renames a look. If the server refuses, the old title is shown again.
Task<> StyleBookPresenter::Rename(Slot slot, std::string title) {
  auto renamed =
      co_await Try(EnsureSuccess(Send(CoordinateTitleUpdateCommand{.Code = slot->Code, .Title = title}), Main()));
  if (renamed) slot->Title = title;
  else if (!IsOutcomeUnknown(renamed.Error)) _view->UpdateCoordinateItem(slot);
  renamed.Take();
}

Task<> StyleBookPresenter::Remove(Slot slot) {
  co_await EnsureSuccess(Send(CoordinateRemoveCommand{.Code = slot->Code}), Main());
  slot->IsClear = true;
  if (std::exchange(slot->IsSelected, false)) _applied = nullptr;
  _view->UpdateCoordinateItem(slot);
  _view->SelectItem(nullptr);
  Choose(nullptr);
}

Task<> StyleBookPresenter::Expand(Slot slot) {
  co_await EnsureSuccess(Send(CoordinateExpandCommand{.Code = slot->Code}), Main());
  Pipe(ProjectScene::Main(), "RequestUserInformationGet");
  slot->IsLocked = false;
  slot->IsClear = true;
  _view->UpdateCoordinateItem(slot);
  Start(*this, Load(false));
}

/// Puts a look on. The dress-up screen takes it over and saves its pictures; until then the book stays open. After a
/// lost answer the player may wear the look already, so the command is sent once more; otherwise the mirror and all
/// pictures would keep the old look.
Task<> StyleBookPresenter::Apply(Slot slot, bool isAgain) {
  _busy = ScreenLock(Canvas::Base, ModalOpener::DIM);
  LocalPreferences::ArePortraitsOld.Set(true);  // until the dress-up screen has sent the new ones
  auto look = co_await Try(Send(CoordinateApplyCommand{.Code = slot->Code}));
  _busy.Release();
  _lost = IsOutcomeUnknown(look.Error) && !isAgain ? slot : nullptr;
  if (!look) look.Take();
  const auto self = std::make_shared<AvatarData>(*Main().GetSelfAvatarData());
  self->Body = std::make_shared<BodyData>();
  self->Body->Part = (*look)->Part;
  self->Body->Color = (*look)->Color;
  self->Body->Position = (*look)->Position;
  self->Body->Item = (*look)->Item;
  self->Body->Faceparts = (*look)->Faceparts;
  Main().SetSelfAvatarData(self, true);
  if (_applied) _applied->IsSelected = false;
  _applied = slot;
  slot->IsSelected = true;
  ShowConfirm(Question::Applied, slot);
  _view->ConfirmView().EnableAppliedButtons(false);
  Pipe(ProjectScene::Dressup(), "UpdateDressup");
}

// ---- Closing

void StyleBookPresenter::Leave(bool isAll) {
  if (!std::exchange(_isOpen, false)) return;
  HideConfirm();
  _view->HideUIMotion(!isAll, [this, isAll] {
    // Only after the motion: a second tap would hit the dress-up screen below, or reopen the book.
    Pipe(ProjectScene::Dressup(), "BackFromStyleBookScene", isAll);
    Main().Unbinding(BINDING);
    Main().CloseScene(ProjectScene::StyleBook());
  });
}

REGISTER_COMPONENT(StyleBookPresenter);

}  // namespace Halvo
