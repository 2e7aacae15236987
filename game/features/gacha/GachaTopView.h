#pragma once
#include "game/features/gacha/GachaBonusItem.h"
#include "game/features/gacha/GachaSummonView.h"

namespace Halvo {

/// Selected gacha with its picture, its end, the next bonus and the buttons that start a draw.
class GachaTopView final : public GachaSummonView {
 public:
  using PictureLoader = std::function<Task<SpriteRef>(std::string gachaCode)>;

  WeakRef<YRThickButton> DetailButton;

  YRThickButton& FreeGemButton() const { return _freeGemButton->Button(); }
  GachaBonusItem& NextBonusItem() const { return *_nextBonusItem; }

  void Initialize(WeakRef<ITextureLoader> loader, PictureLoader loadPicture);
  void UpdateData(const GachaListData& gacha) override;
  void UpdateButtons(const GachaListData& gacha) override;
  /// Layout for a single gacha, or for one beside the list.
  void SetSingleMode() { SetMode(true); }
  void SetListMode() { SetMode(false); }
  void StartUIMotion();
  void StopUIMotion();
  void Hide() override;

  void Describe(auto& field) {
    GachaSummonView::Describe(field);
    FIELDS(field, DetailButton, _leftBottomDecoration, _freeGemButton, _gachaBanner, _termText, _ribbon, _ribbonLabel,
           _crystalImage, _crystalLabel, _nextBonusItem);
  }

 private:
  void SetMode(bool isSingle);
  void ShowLabel(const GachaListData& gacha);
  void PlaceTerm();
  Task<> Hop();

  WeakRef<YRImage> _leftBottomDecoration, _gachaBanner, _ribbon, _crystalImage, _crystalLabel;
  WeakRef<YRText> _termText, _ribbonLabel;
  WeakRef<GachaSummonButton> _freeGemButton;
  WeakRef<GachaBonusItem> _nextBonusItem;
  WeakRef<ITextureLoader> _textureLoader;
  PictureLoader _loadPicture;
  std::string _gachaCode;
  bool _isBonusMotion = false, _isSingle = false;
  float _imageRest = 0, _labelRest = 0;  // y positions of the crystal's picture and label at rest
  ScopedSubscription _hopping;
};

}  // namespace Halvo
