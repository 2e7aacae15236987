#pragma once
#include "engine/motion/Particles.h"
#include "engine/ui/GraphicGroup.h"
#include "game/ui/toolkit/YRElastic.h"
#include "game/ui/toolkit/YRSkel.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Buttons of the title, on a canvas in front of its letters.
class TitleViewFrontContent final : public BaseUIComponent {
 public:
  // ---- Buttons
  YRBaseButton& StartButton() const { return *_startButton; }
  YRThickButton& TermsButton() const { return *_termsButton; }
  YRThickButton& SystemRequirementsAlertButton() const { return *_systemRequirementsAlertButton; }
  YRThickButton& MigrationButton() const { return *_migrationButton; }
  YRThickButton& InquiryButton() const { return *_inquiryButton; }
  YRBaseButton& FailGameStartButton() const { return *_failGameStartButton; }
  void SetVersion(const std::string& version) { _appVersionText->SetText("Ver." + version); }

  /// `type`: "normal", "restart", "reShow", "error", "firstDownload", "updateDownload" or "restartSelfAreaDownload".
  void ShowUIMotion(const std::string& type);
  void HideUIMotion(bool doMotion, Callback<void()> onComplete = {});
  void HideFooterButton();
  void ShowUIStartButton();
  void HideUIStartButton(bool doMotion);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _startLabelText, _startBackgroundImage, _appVersionText, _startButton);
    FIELDS(field, _termsButton, _systemRequirementsAlertButton, _migrationButton, _inquiryButton, _failGameStartButton);
    FIELDS(field, _termsGroup, _systemRequirementsAlertGroup, _migrationGroup, _inquiryGroup, _failGameStartGroup);
    FIELDS(field, _showDuration, _hideDuration, _hideDelay);
  }

 private:
  struct Footer {
    YRBaseButton& Button;
    GraphicGroup& Group;
  };
  std::vector<Footer> Footers() const;
  void ShowUIMotionExe();
  void PlaceFooter();
  GraphicGroup& StartBackground() const;
  void StartButtonLoopMotion();

  WeakRef<YRElasticText> _startLabelText;
  WeakRef<YRImage> _startBackgroundImage;
  WeakRef<YRText> _appVersionText;
  WeakRef<YRBaseButton> _startButton, _failGameStartButton;
  WeakRef<YRThickButton> _termsButton, _systemRequirementsAlertButton, _migrationButton, _inquiryButton;
  WeakRef<GraphicGroup> _termsGroup, _systemRequirementsAlertGroup, _migrationGroup, _inquiryGroup, _failGameStartGroup;
  float _showDuration = 0.8f, _hideDuration = 0.8f, _hideDelay = 1;  // fading of the label, in seconds
  ScopedSubscription _showing;
};

/// Title screen: a hill with a house, and the animated name of the game. Scaled to fill the screen.
class TitleView final : public BaseUIComponent {
 public:
  Callback<void()> ShowTerms, ShowSystemRequirements, ShowMigration, ShowInquiry;

  TitleViewFrontContent& Content() const { return *_content; }
  void Initialize();
  void ShowUIMotion(const std::string& type);
  void HideUIMotion(bool doMotion) { _content->HideUIMotion(doMotion); }
  /// Draws the letters just in front of the background's canvas.
  void SetTitleSkelSortingOrder();

  void OnLateUpdate(float) override;
  void OnDestroy() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _content, _titleBackground, _title, _petals);
  }

 private:
  WeakRef<TitleViewFrontContent> _content;
  WeakRef<YRImage> _titleBackground;
  WeakRef<YRSkel> _title;
  WeakRef<Particles> _petals;
};

}  // namespace Halvo
