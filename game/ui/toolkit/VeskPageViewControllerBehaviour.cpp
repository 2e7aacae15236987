#include "game/ui/toolkit/VeskPageViewControllerBehaviour.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

VeskPageViewControllerBehaviour& VeskPageViewControllerBehaviour::Initialize(
    float width, float height, Callback<void()> onNextPage, Callback<void()> onPrevPage, float flickThresholdDistance,
    float maskWidth, float maskHeight, float maskX, float maskY) {
  auto& factory = UIComponentFactory::Instance();
  OnNextPage = std::move(onNextPage);
  OnPrevPage = std::move(onPrevPage);
  _flickThresholdDistance = flickThresholdDistance;
  _prevPageEnd = -2;
  SetSize(width, height);
  if (maskWidth < 1 || maskHeight < 1) maskWidth = width, maskHeight = height;
  CreateMask(_container ? *_container : factory.CreateImage(maskWidth, maskHeight, 0xFFFFFF, 0.01f), maskWidth,
             maskHeight);
  _mainContainer->SetPosition(maskX, maskY);
  _pager->VisibleOnlyWhileTurning = true;
  _pager->NudgeNext = -_pager->LargeCellSize / 2;
  _pager->NudgePrev = _pager->LargeCellSize / 2;

  static constexpr std::array NAMES{"CurrentPage", "PrevPage", "NextPage"};
  for (size_t page = 0; page < Max; ++page) {
    auto& holder = _containers[page];
    if (!holder) {
      holder = factory.CreateBaseComponent(width, height);
      holder->AddTo(*_mainContainer);
    }
    holder->Host().Name = NAMES[page];
  }
  SetContentToDefalutPosition();
  return *this;
}

VeskPageViewControllerBehaviour& VeskPageViewControllerBehaviour::SetMaxPage(int maxPageNum, std::string emptyMessage,
                                                                             uint32_t emptyMessageColor) {
  ResetPages(maxPageNum, std::move(emptyMessage), emptyMessageColor);
  return *this;
}

VeskPageViewControllerBehaviour& VeskPageViewControllerBehaviour::SetContent(BaseUIComponent* content,
                                                                             BaseUIComponent* prevContent,
                                                                             BaseUIComponent* nextContent) {
  for (auto& holder : _containers) holder->HideAllChildren();
  for (const auto& [page, one] : {std::pair(Current, content), {Prev, prevContent}, {Next, nextContent}}) {
    if (!one) continue;
    one->AddTo(*_containers[page]);
    one->SetPosition(0, 0);
    one->Show();
    _containers[page]->SetSize(Width(), one->Height());
  }
  SetContentToDefalutPosition();
  _pager->AdjustPosition(true);
  return *this;
}

REGISTER_COMPONENT(VeskPageViewControllerBehaviour);

}  // namespace Halvo
