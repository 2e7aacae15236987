#include "game/features/profile/ProfileReactionView.h"

#include "engine/scene/Kinds.h"

namespace Halvo {

void ProfileReactionSceneView::Initialize(YRScroll& scroll) {
  _previewButton->OnClick([this] { Preview(); });
  _messageInputField->SetDragEventReceiver(scroll);
}

void ProfileReactionSceneView::UpdateData(const std::shared_ptr<UserReactionData>& reaction) {
  _messageInputField->SetInputText(reaction ? reaction->Message : "");
}

void ProfileReactionView::Initialize() {
  constexpr float TOP = 7, GAP = 10;
  float y = -TOP;
  for (auto& view : {_welcomeView, _thanksView, _profileView, _waitingView}) {
    view->SetPosition(view->X(), y);
    y -= view->Height() + GAP;
    view->Initialize(*_scroll);
    view->Preview = [this, view] { Preview(view->Message()); };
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

std::shared_ptr<UserReactionGetData> ProfileReactionView::Written() const {
  const auto reaction = [](const Ref<ProfileReactionSceneView>& view) {
    auto data = std::make_shared<UserReactionData>();
    data->Message = view->Message();
    return data;
  };
  auto all = std::make_shared<UserReactionGetData>();
  all->Welcome = reaction(_welcomeView);
  all->Thanks = reaction(_thanksView);
  all->Waiting = reaction(_waitingView);
  all->Word = reaction(_profileView);
  return all;
}

LAYOUT_KIND(ProfileReactionSceneView);
LAYOUT_KIND(ProfileReactionView);

}  // namespace Halvo
