#pragma once
#include "game/core/services/ITextureLoader.h"
#include "game/features/notices/NoticeRows.h"
#include "game/protocol/commands/Notices.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// What an announcement leads to.
using NoticeAction = std::shared_ptr<AnnounceItemButtonsData>;

/// A picture that leads somewhere.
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

/// A dated line. It is pink until it has been read.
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

/// What is new: banners first, then lines.
class AppriseInformationView final : public BaseUIComponent {
 public:
  Callback<void(const NoticeAction&)> OnAction;
  Callback<void(const std::string& code)> ReadAnnounce;

  YRThickButton& BlogButton() const { return *_blogButton; }
  void Initialize(WeakRef<ITextureLoader> loader) { _textureLoader = std::move(loader); }
  void SetData(std::shared_ptr<AnnounceListData> data);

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

/// One thing that the operators recommend, on a page of its own.
class ApprisePickupView final : public BaseUIComponent {
 public:
  Callback<void(const NoticeAction&)> OnAction;

  void SetData(const AnnounceLpData& pickup, WeakRef<ITextureLoader> loader);
  /// The way to a gacha or a shop, if it has one. It is closed while the player is led through the pages.
  void SetShopButtonVisible(bool isOpen) { _openModuleButton->Host().SetActive(isOpen && _hasWay); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _pickup, _termText, _detailButton, _openModuleButton);
  }

 private:
  WeakRef<YRImage> _pickup;
  WeakRef<YRText> _termText;
  WeakRef<YRThickButton> _detailButton, _openModuleButton;
  bool _hasWay = false;
};

/// "期間：2021/04/01 〜 2021/04/30". What isn't known is left out, and nothing is said of no term.
std::string TermText(const TermData* term);

}  // namespace Halvo
