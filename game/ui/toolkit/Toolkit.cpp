#include "game/ui/toolkit/Toolkit.h"

#include "game/core/ui/YRCanvas.h"
#include "game/ui/toolkit/UIComponentFactory.h"
#include "game/ui/toolkit/YRJellyButton.h"
#include "game/ui/toolkit/YRTimeBar.h"

namespace Halvo {

void AddToolkit(Kinds& kinds) {
  kinds.Add<BaseUIComponent>("BaseUIComponent");
  kinds.Add<InteractiveUIComponent>("InteractiveUIComponent");
  kinds.Add<YRCanvas>("YRCanvas");
  kinds.Add<PictureOutline>("PictureOutline");
  kinds.Add<YRImage>("YRImage");
  kinds.Add<YRText>("YRText");
  kinds.Add<YRElasticImage>("YRElasticImage");
  kinds.Add<YRElasticText>("YRElasticText");
  kinds.Add<YRBaseButton>("YRBaseButton");
  kinds.Add<YRCheckBox>("YRCheckBox");
  kinds.Add<YRThickButton>("YRThickButton");
  kinds.Add<YRSelectThickButton>("YRSelectThickButton");
  kinds.Add<YRToggleThickButton>("YRToggleThickButton");
  kinds.Add<YRWoodButton>("YRWoodButton");
  kinds.Add<YRWoodSelectButton>("YRWoodSelectButton");
  kinds.Add<YRSimpleButton>("YRSimpleButton");
  kinds.Add<YRImageButton>("YRImageButton");
  kinds.Add<YRButton>("YRButton");
  kinds.Add<YRJellyButton>("YRJellyButton");
  kinds.Add<YRWindow>("YRWindow");
  kinds.Add<ItemThumbnail>("ItemThumbnail");
  kinds.Add<YRTimeBar>("YRTimeBar");
  kinds.Add<YRScroll>("YRScroll");
  kinds.Add<YRHorizontalLayout>("YRHorizontalLayout");
  kinds.Add<YRVerticalLayout>("YRVerticalLayout");
  kinds.Add<YRGridLayout>("YRGridLayout");
  kinds.Add<VeskAutoLayoutContainerBehaviour>("VeskAutoLayoutContainerBehaviour");
  kinds.Add<YRAutoLayoutContainer>("YRAutoLayoutContainer");
  kinds.Add<YRAnchorLayout>("YRAnchorLayout");
  kinds.Add<YRSkel>("YRSkel");
  kinds.Add<YRSkinSkel>("YRSkinSkel");
  kinds.Add<YRLayeredSkel>("YRLayeredSkel");
  kinds.Add<YRSkinLayeredSkel>("YRSkinLayeredSkel");
}

}  // namespace Halvo
