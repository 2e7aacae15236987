#pragma once
#include "game/avatar/rig/AvatarBaseView.h"

namespace Halvo {

/// Front view of an avatar, with a face that blinks.
class AvatarFrontView : public AvatarBaseView {
 public:
  /// `hasKuwae`: an item in the mouth covers it.
  void SetSprite(const SpriteList& spriteList, bool hasKuwae);
  void SetSprite(const SpriteList& spriteList) override;

  void Sit() override { ShowVariants(_sitDic); }
  void Stand() override { ShowVariants(_standDic); }
  void ApplyMien(std::string_view flag) override;
  void BeginAction() override;
  void EndAction(const std::string& code) override;

  /// Opens the eyes and ends the expression of the current action.
  void ResetExpression() {
    _areEyesClosedByAction = true;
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
  void PauseBlink() { _isBlinkingEnabled = false; }
  void ResumeBlink() { _isBlinkingEnabled = true; }

  void OnWake() override;

 protected:
  /// Returns open, half closed and closed eyes.
  virtual SpriteList BlinkFrames(const SpriteList& sprites) const;
  bool ContainsMienLayerKey(std::string_view code) const override;
  bool ContainsMienSubLayerKey(std::string_view code) const override;
  void SetSubLayer(const std::shared_ptr<SpriteData>& data) override;

  Variants _eyes, _eyebrows, _mouths;
  bool _hasKuwae = false;

 private:
  Task<> Blink();

  SpriteList _blinkDataFrames;
  bool _isBlinkingEnabled = true;
  bool _areEyesClosedByAction = false;  // whether an action has closed the eyes
  ScopedSubscription _blinking;
};

}  // namespace Halvo
