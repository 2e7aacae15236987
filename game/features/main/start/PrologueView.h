#pragma once
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRSlideController.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// One picture of the story.
class PrologueImageItem final : public YRSlideItem {
 public:
  /// At its own size, in the middle.
  void SetImage(SpriteRef sprite);

  void Describe(auto& field) {
    YRSlideItem::Describe(field);
    FIELDS(field, _image);
  }

 private:
  WeakRef<YRImage> _image;
};

/// Tells how one comes to the hill, while the first download runs. It ends when all has come and was read, or skipped.
class PrologueView final : public BaseUIComponent {
 public:
  Callback<void()> OnPrologueEnd;

  void Initialize();
  void Play();
  void InitDownloadEnd();
  void End(bool force);
  /// As if it had never begun.
  void Stop();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _slideController, _edges, _curtain, _skipButton, _slideSpriteList, _slideItemTemplate);
  }

 private:
  void DrawCurtain(float from, float to, Callback<void()> complete);
  /// Its pictures are large, and only new players see them: they come when it begins.
  Task<> Tell();
  void Clear();

  WeakRef<YRSlideController> _slideController;
  WeakRef<BaseUIComponent> _edges;  // where the screen is higher than the pictures
  WeakRef<YRImage> _curtain;
  WeakRef<YRThickButton> _skipButton;
  std::vector<std::string> _slideSpriteList;
  WeakRef<PrologueImageItem> _slideItemTemplate;
  bool _isInitDownloaded = false, _isEnding = false;
  ScopedSubscription _telling, _firstAdvance;
  Tween _curtainTween;
};

}  // namespace Halvo
