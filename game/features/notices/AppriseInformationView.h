#pragma once
#include "game/core/services/ITextureLoader.h"
#include "game/features/notices/NoticeRows.h"
#include "game/protocol/commands/Notices.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Target of a click on an announcement.
using NoticeAction = std::shared_ptr<AnnounceItemButtonsData>;

/// Announcement with a picture.
class AppriseBanner final : public BaseUIComponent {
 public:
  void SetData(const AnnounceItemData& item, WeakRef<ITextureLoader> loader);
  YRBaseButton& Button() const { return *_button; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _picture, _button);
  }

 private:
  WeakRef<YRImage> _picture;
  WeakRef<YRBaseButton> _button;
};

/// Announcement with date and title. Pink until it was read.
class AppriseInformationLink final : public BaseUIComponent {
 public:
  void SetData(const AnnounceItemData& item);
  YRBaseButton& Button() const { return *_button; }
  void SetUnread(bool isUnread) { _backgroundImage->SetColor(isUnread ? 0xFFEEFA : 0xFFFFFF); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _backgroundImage, _iconImage, _dateText, _articleText);
  }

 private:
  WeakRef<YRBaseButton> _button;
  WeakRef<YRImage> _backgroundImage, _iconImage;
  WeakRef<YRText> _dateText, _articleText;
};

/// Page with the announcements: banners first, then lines.
class AppriseInformationView final : public BaseUIComponent {
 public:
  Callback<void(const NoticeAction&)> OnAction;
  Callback<void(const std::string& code)> ReadAnnounce;

  YRThickButton& BlogButton() const { return *_blogButton; }
  void Initialize(WeakRef<ITextureLoader> loader) { _textureLoader = std::move(loader); }
  void SetData(std::shared_ptr<AnnounceListData> data);
  void MoveToTop() { _rows->MoveToTop(); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _rows, _blogButton);
  }

 private:
  BaseUIComponent& MakeBanner(const std::shared_ptr<AnnounceItemData>& item);
  BaseUIComponent& MakeLink(const std::shared_ptr<AnnounceItemData>& item);

  WeakRef<NoticeRows> _rows;
  WeakRef<YRThickButton> _blogButton;
  WeakRef<ITextureLoader> _textureLoader;
};

/// Page with a single recommendation of the operators.
class ApprisePickupView final : public BaseUIComponent {
 public:
  Callback<void(const NoticeAction&)> OnAction;

  void SetData(const AnnounceLpData& pickup, WeakRef<ITextureLoader> loader);
  /// Shows the button to a gacha or shop if there is one. It is hidden during the guided tour.
  void SetShopButtonVisible(bool isOpen) { _openModuleButton->Host().SetActive(isOpen && _hasShopButton); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _pickup, _termText, _detailButton, _openModuleButton);
  }

 private:
  WeakRef<YRImage> _pickup;
  WeakRef<YRText> _termText;
  WeakRef<YRThickButton> _detailButton, _openModuleButton;
  bool _hasShopButton = false;
};

/// Returns a text like "期間：2021/04/01 〜 2021/04/30". Unknown dates are left out; without any the text is empty.
std::string TermText(const TermData* term);

}  // namespace Halvo
