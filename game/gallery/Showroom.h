#pragma once
#include "game/framework/BaseUIComponent.h"

namespace Gallery {

using namespace Halvo;

/// Gallery page with all buttons in all states, one row each.
class ButtonShow final : public BaseUIComponent {
 public:
  void OnStart() override;
};

/// Gallery page with windows, texts, pictures, lists and skeletons, also with invalid input from players and servers.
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

/// Gallery page with layouts and the area that each covers.
class LayoutShow final : public BaseUIComponent {
 public:
  void OnStart() override;

 private:
  void ShowCorners();
  void ShowCells();
  void ShowLines();
};

}  // namespace Gallery
