#pragma once
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRSlideController.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// One picture of the prologue.
class PrologueImageItem final : public YRSlideItem {
 public:
  /// Shows the picture in its original size, centred.
  void SetImage(SpriteRef sprite);

  void Describe(auto& field) {
    YRSlideItem::Describe(field);
    FIELDS(field, _image);
  }

 private:
  WeakRef<YRImage> _image;
};

/// Story of how the player comes to the hill, shown during the first download. It ends once the download is complete
/// and all pictures were seen or skipped.
class PrologueView final : public BaseUIComponent {
 public:
  Callback<void()> OnPrologueEnd;

  void Initialize();
  void Play();
  void InitDownloadEnd();
  void End(bool force);
  /// Hides the prologue and resets it.
  void Stop();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _slideController, _edges, _curtain, _skipButton, _slideSpriteList, _slideItemTemplate);
  }

 private:
  void DrawCurtain(float from, float to, Callback<void()> complete);
  /// Loads the pictures only now, because they are large and only new players see them.
  Task<> LoadPictures();
  void Clear();

  WeakRef<YRSlideController> _slideController;
  WeakRef<BaseUIComponent> _edges;  // shown if the screen is higher than the pictures
  WeakRef<YRImage> _curtain;
  WeakRef<YRThickButton> _skipButton;
  std::vector<std::string> _slideSpriteList;
  WeakRef<PrologueImageItem> _slideItemTemplate;
  bool _isInitDownloaded = false, _isEnding = false;
  ScopedSubscription _loadingPictures, _firstAdvance;
  Tween _curtainTween;
};

}  // namespace Halvo
