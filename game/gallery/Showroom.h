#pragma once
#include "game/framework/BaseUIComponent.h"

namespace Gallery {

using namespace Halvo;

/// All buttons, a row each, in all their states.
class ButtonShow final : public BaseUIComponent {
 public:
  void OnStart() override;
};

/// Windows, texts, pictures, lists and skeletons, also with what players and servers should not have sent.
class WindowShow final : public BaseUIComponent {
 public:
  void OnStart() override;

 private:
  void ShowTexts();
  void ShowPictures();
  void ShowWindows();
  void ShowList();
  void ShowMovers();
};

/// Layouts, with the ground that they measure.
class LayoutShow final : public BaseUIComponent {
 public:
  void OnStart() override;

 private:
  void ShowCorners();
  void ShowCells();
  void ShowLines();
};

}  // namespace Gallery
