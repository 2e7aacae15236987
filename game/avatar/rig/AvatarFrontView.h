#pragma once
#include "game/avatar/rig/AvatarBaseView.h"

namespace Halvo {

/// An avatar from the front: it has a face, and blinks.
class AvatarFrontView : public AvatarBaseView {
 public:
  /// What it holds with its mouth covers that.
  void SetSprite(const SpriteList& spriteList, bool hasKuwae);
  void SetSprite(const SpriteList& spriteList) override;

  void Sit() override { ShowVariants(_sitDic); }
  void Stand() override { ShowVariants(_standDic); }
  void ApplyMien(std::string_view flag) override;
  void BeginAction() override;
  void EndAction(const std::string& code) override;

  /// Awake and calm, whatever it was doing, even while it blinks.
  void ResetExpression() {
    _eyesHeld = true;
    BeginAction();
  }

  virtual void EyeBlink() { ResumeBlink(); }
  virtual void EyeSurprise() {}
  void EyeDefault();
  void EyeCloseUp();
  void EyeCloseDown();
  virtual void MouthDefault() { UpdateSprite("f_mouth", _mouths["f_mouth"]); }
  virtual void MouthOpen() { UpdateSprite("f_mouth", _mouths["f_mouth_open"]); }
  virtual void MouthSmile() { UpdateSprite("f_mouth", _mouths["f_mouth_smile"]); }
  virtual void MouthHe() { UpdateSprite("f_mouth", _mouths["f_mouth_he"]); }
  virtual void EyebrowDefault() { UpdateSprite("f_eyebrow", _eyebrows["f_eyebrow"]); }
  virtual void EyebrowAngry() { UpdateSprite("f_eyebrow", _eyebrows["f_eyebrow_angry"]); }
  virtual void EyebrowSad() { UpdateSprite("f_eyebrow", _eyebrows["f_eyebrow_sad"]); }
  virtual void Talk(const std::string&) {}

  void StartBlink();
  void PauseBlink() { _blinks = false; }
  void ResumeBlink() { _blinks = true; }

  void OnWake() override;

 protected:
  /// Open, half closed and closed eyes.
  virtual SpriteList LidFrames(const SpriteList& sprites) const;
  bool ContainsMienLayerKey(std::string_view code) const override;
  bool ContainsMienSubLayerKey(std::string_view code) const override;
  void SetSubLayer(const std::shared_ptr<SpriteData>& data) override;

  Variants _eyes, _eyebrows, _mouths;
  bool _hasKuwae = false;

 private:
  Task<> Blink();

  SpriteList _blinkDataFrames;
  bool _blinks = true;
  bool _eyesHeld = false;  // an action has closed them
  ScopedSubscription _blinking;
};

}  // namespace Halvo
