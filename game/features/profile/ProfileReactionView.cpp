#include "game/features/profile/ProfileReactionView.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

void ProfileReactionSceneView::Initialize(YRScroll& scroll) {
  _previewButton->OnClick([this] { Preview(); });
  _messageInputField->SetDragEventReceiver(scroll);
}

void ProfileReactionSceneView::UpdateData(const std::shared_ptr<UserReactionData>& reaction) {
  _reaction = reaction ? reaction : std::make_shared<UserReactionData>();
  _messageInputField->SetInputText(_reaction->Message);
  _shown = _messageInputField->GetInputText();
}

std::shared_ptr<UserReactionData> ProfileReactionSceneView::EditedReaction() const {
  const std::string message = _messageInputField->GetInputText();
  if (message == _shown) return _reaction;
  const auto written = std::make_shared<UserReactionData>(*_reaction);
  written->Message = message;
  return written;
}

void ProfileReactionView::Initialize() {
  constexpr float TOP = 7, GAP = 10;
  float y = -TOP;
  for (auto& view : {_welcomeView, _thanksView, _profileView, _waitingView}) {
    view->SetPosition(view->X(), y);
    y -= view->Height() + GAP;
    view->Initialize(*_scroll);
    view->Preview = [this, view] { Preview(view->EditedReaction()->Message); };
  }
  _scrollContent->SetSize(_scroll->Width(), -y);
  _scroll->SetViewportSize(_scroll->Width(), -y, true);
  _closeButton->OnClick([this] { Close(); });
}

void ProfileReactionView::UpdateData(const UserReactionGetData& reactions) {
  _welcomeView->UpdateData(reactions.Welcome);
  _thanksView->UpdateData(reactions.Thanks);
  _profileView->UpdateData(reactions.Word);
  _waitingView->UpdateData(reactions.Waiting);
}

std::shared_ptr<UserReactionGetData> ProfileReactionView::EditedReactions() const {
  auto all = std::make_shared<UserReactionGetData>();
  all->Welcome = _welcomeView->EditedReaction();
  all->Thanks = _thanksView->EditedReaction();
  all->Waiting = _waitingView->EditedReaction();
  all->Word = _profileView->EditedReaction();
  return all;
}

REGISTER_COMPONENT(ProfileReactionSceneView);
REGISTER_COMPONENT(ProfileReactionView);

}  // namespace Halvo
