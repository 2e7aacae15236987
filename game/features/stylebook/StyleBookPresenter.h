#pragma once
#include "game/features/stylebook/StyleBookView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/ModalOpener.h"

namespace Halvo {

/// The style book: saves looks, puts them on again, renames and removes them. It opens over the dress-up screen and
/// returns to it.
class StyleBookPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "StyleBook"; }
  void OnInitialize() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  using Slot = StyleBookView::Slot;
  using Question = StyleBookConfirmView::Type;

  void Open();
  Task<> Load(bool isOpening);
  void Choose(const Slot& slot);
  void ShowConfirm(Question type, const Slot& slot);
  void HideConfirm();
  void OnSubmit();
  Task<> Submit(Task<> work);
  Task<> Save(Slot slot, std::string title, TextureRef picture);
  Task<> Rename(Slot slot, std::string title);
  Task<> Remove(Slot slot);
  Task<> Expand(Slot slot);
  Task<> Apply(Slot slot, bool isAgain = false);
  /// Returns to the dress-up screen, or closes that, too.
  void Leave(bool isAll);

  WeakRef<StyleBookView> _view;
  Slot _selected, _applied;  // the selected look, and the look that the player wears
  Slot _lost;                // look that the player put on last, if the answer was lost
  Slot _asked;               // slot about which the window asks
  Question _asks = Question::Close;
  ModalOpener _confirm;
  ScreenLock _busy;
};

}  // namespace Halvo
