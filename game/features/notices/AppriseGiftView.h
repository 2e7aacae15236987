#pragma once
#include "game/core/services/ITextureLoader.h"
#include "game/features/notices/NoticeRows.h"
#include "game/protocol/commands/Notices.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Row of a present. A click receives it.
class AppriseGiftGetButton final : public BaseUIComponent {
 public:
  YRThickButton& Button() const { return *_button; }
  void SetData(const GiftData& gift, WeakRef<ITextureLoader> loader);
  void ShowDeadline();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _nameText, _titleText, _termText, _itemQuantity, _copyrightText, _thumbnail);
  }

 private:
  WeakRef<YRThickButton> _button;
  WeakRef<YRText> _nameText, _titleText, _termText, _itemQuantity, _copyrightText;
  WeakRef<ItemThumbnail> _thumbnail;
  std::shared_ptr<TermData> _term;
};

/// Row of a present that was received or has expired.
class AppriseGiftHistoryItem final : public BaseUIComponent {
 public:
  void SetData(const GiftData& gift);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _termText, _titleText, _nameText, _background);
  }

 private:
  WeakRef<YRText> _termText, _titleText, _nameText;
  WeakRef<YRImage> _background;
};

/// Page with the waiting presents, or with the history of earlier ones.
class AppriseGiftView final : public BaseUIComponent {
 public:
  Callback<void(const std::string& code)> GiftGetOnClick;

  YRThickButton& HistoryButton() const { return *_historyButton; }
  YRThickButton& BulkGetButton() const { return *_bulkGetButton; }
  YRThickButton& BackListButton() const { return *_backListButton; }
  void Initialize(WeakRef<ITextureLoader> loader);
  /// Doesn't leave the history if that is open.
  void SetData(std::shared_ptr<GiftListData> data);
  void SetHistoryData(std::shared_ptr<GiftHistoryListData> data);
  void MoveToTop() { _rows->MoveToTop(); }
  void ShowList() { ShowFace(true, _hasGifts); }
  void ShowHistory() { ShowFace(false, _hasHistory); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _historyButton, _bulkGetButton, _backListButton, _listContainer, _historyContainer, _rows,
           _historyRows, _empty);
  }

 private:
  void ShowDeadlines() const;
  void ShowFace(bool isList, bool hasRows);

  WeakRef<YRThickButton> _historyButton, _bulkGetButton, _backListButton;
  WeakRef<BaseUIComponent> _listContainer, _historyContainer, _empty;
  WeakRef<NoticeRows> _rows, _historyRows;
  WeakRef<ITextureLoader> _textureLoader;
  bool _hasGifts = false, _hasHistory = false;
  ScopedSubscription _countdown;
};

/// Window that shows a received item, or that all presents were received.
class GiftGetItemWindow final : public BaseUIComponent {
 public:
  YRThickButton& CancelButton() const { return *_cancelButton; }
  void SetData(const DropData& drop, WeakRef<ITextureLoader> loader);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _cancelButton);
    field("itemName", _itemName, Optional);
    field("copyright", _copyright, Optional);
    field("thumbnail", _thumbnail, Optional);
  }

 private:
  WeakRef<YRThickButton> _cancelButton;
  WeakRef<YRText> _itemName, _copyright;
  WeakRef<ItemThumbnail> _thumbnail;
};

}  // namespace Halvo
