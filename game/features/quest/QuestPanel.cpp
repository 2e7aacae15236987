#include "game/features/quest/QuestPanel.h"

#include "engine/motion/Motion.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

using View = ViewConfiguration;

void QuestPanel::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  YRWindow::Initialize();
  OnCloseAction = [this] { Actions.Close(); };
  if (!_termBar) return;
  _termBar->SetPivot({0.5f, 0.5f});  // so that it scales around its middle
  _termBar->SetPosition(_termBar->X() + _termBar->Width() / 2, _termBar->Y() - _termBar->Height() / 2);
}

void QuestPanel::ShowUIMotion() {
  constexpr float BESIDE_THE_SIGNS = 25;
  Motion::Cancel(Host());
  const float side = View::IsNotch() ? 0 : BESIDE_THE_SIGNS;
  SetPosition(side + View::SafeAreaFeelingRight() + (View::CanvasWidth() - Width()) / 2 - View::SafeAreaLeft(),
              -(View::CanvasHeight() - Height()) / 2 - 0.1f * View::SafeAreaBottom());
  Show();
  _veil->SetActive(true);
  if (_termBar && _termBar->IsActive()) {
    Node& bar = _termBar->Host();
    Motion::Cancel(bar);
    Motion::Scale(bar, {1.14f, 1.14f}, 0.06f).With(Ease::OutQuad).OnEnd([&bar] {
      Motion::Scale(bar, {1, 1}, 0.36f).With(MotionParameter::Instance().UIBtnOutEase);
    });
  }
  OnShow();
}

void QuestPanel::HideUIMotion() {
  Motion::Cancel(Host());
  SetPosition(-40 - Width() - View::SafeAreaLeft(), Y());
  _veil->SetActive(false);
  OnHide();
}

void QuestPanel::ShowTerm(const std::shared_ptr<TermData>& term, Callback<void()> onTimeUp) {
  _termBar->StopTimer();
  if (!term) return _termBar->Hide();
  _termBar->Show();
  _termBar->OnComplete = std::move(onTimeUp);
  _termBar->UpdateData(*term);
}

}  // namespace Halvo
