#pragma once
#include "engine/ui/Grid.h"
#include "game/ui/toolkit/Styles.h"

namespace Halvo {

/// Grid of equal cells that counts its children and grows with them up to a maximum width.
class VeskAutoLayoutContainerBehaviour : public BaseUIComponent {
 public:
  std::shared_ptr<AutoLayoutStyle> LayoutStyle;
  int ChildCount = 0;

  VeskAutoLayoutContainerBehaviour& SetLayoutStyle(std::shared_ptr<AutoLayoutStyle> style);
  void AddChild(BaseUIComponent& child);
  virtual void UpdateMaxWidth(float maxWidth);
  /// Sets the size to that of the grid, which has at least one cell.
  virtual void Refresh();
  int ColumnNum() const;
  int RowNum() const;

  void DetachChildren() override;
  void RemoveChild(BaseUIComponent& child) override;
  void RemoveAllChildren() override;
  void OnWake() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _itemSize, _padding, _spacing, _maxWidth);
  }

 protected:
  void SetCells(Vec2 size, Margins padding, Vec2 spacing);

 private:
  WeakRef<Grid> _layoutGroup;
  Vec2 _itemSize, _spacing;  // values from the layout file
  Margins _padding;
  float _maxWidth = 0;
};

/// Older version of the grid, which keeps its given width.
class YRAutoLayoutContainer final : public VeskAutoLayoutContainerBehaviour {
 public:
  void Initialize(Vec2 itemSize, Margins padding, Vec2 spacing, float maxWidth);
  void UpdateMaxWidth(float maxWidth) override { SetSize(maxWidth, Height()); }
  void Refresh() override {}
};

/// Box with nine positions at its edges, corners and centre, each of which holds a row or a column.
class YRAnchorLayout : public BaseUIComponent {
 public:
  virtual void Initialize(std::shared_ptr<AnchorLayoutStyle> style);

  void SetTopLeftPadding(YRLayoutPadding padding) { SetPadding(TopLeft, std::move(padding)); }
  void SetMiddleLeftPadding(YRLayoutPadding padding) { SetPadding(MiddleLeft, std::move(padding)); }
  void SetBottomLeftPadding(YRLayoutPadding padding) { SetPadding(BottomLeft, std::move(padding)); }
  void SetTopCenterPadding(YRLayoutPadding padding) { SetPadding(TopCenter, std::move(padding)); }
  void SetMiddleCenterPadding(YRLayoutPadding padding) { SetPadding(MiddleCenter, std::move(padding)); }
  void SetBottomCenterPadding(YRLayoutPadding padding) { SetPadding(BottomCenter, std::move(padding)); }
  void SetTopRightPadding(YRLayoutPadding padding) { SetPadding(TopRight, std::move(padding)); }
  void SetMiddleRightPadding(YRLayoutPadding padding) { SetPadding(MiddleRight, std::move(padding)); }
  void SetBottomRightPadding(YRLayoutPadding padding) { SetPadding(BottomRight, std::move(padding)); }

  void AddTopLeft(BaseUIComponent& component) { Add(TopLeft, component); }
  void AddMiddleLeft(BaseUIComponent& component) { Add(MiddleLeft, component); }
  void AddBottomLeft(BaseUIComponent& component) { Add(BottomLeft, component); }
  void AddTopCenter(BaseUIComponent& component) { Add(TopCenter, component); }
  void AddMiddleCenter(BaseUIComponent& component) { Add(MiddleCenter, component); }
  void AddBottomCenter(BaseUIComponent& component) { Add(BottomCenter, component); }
  void AddTopRight(BaseUIComponent& component) { Add(TopRight, component); }
  void AddMiddleRight(BaseUIComponent& component) { Add(MiddleRight, component); }
  void AddBottomRight(BaseUIComponent& component) { Add(BottomRight, component); }
  void Refresh();

 protected:
  std::shared_ptr<AnchorLayoutStyle> _style = std::make_shared<AnchorLayoutStyle>();

 private:
  enum Place {
    TopLeft,
    MiddleLeft,
    BottomLeft,
    TopCenter,
    MiddleCenter,
    BottomCenter,
    TopRight,
    MiddleRight,
    BottomRight,
    PLACES
  };
  struct Slot {
    std::vector<WeakRef<BaseUIComponent>> List;
    YRLayoutPadding Padding;
  };
  void SetPadding(Place place, YRLayoutPadding padding) { _slots[place].Padding = std::move(padding); }
  void Add(Place place, BaseUIComponent& component);
  void LayOut(Place place);
  bool IsColumn(Place place) const;

  std::array<Slot, PLACES> _slots;
};

}  // namespace Halvo
