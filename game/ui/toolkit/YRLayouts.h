#pragma once
// Rows, columns and grids that arrange their children and adapt their size to them. Immediate layouts do this whenever
// a child is added, others when Refresh() is called.
#include "game/ui/toolkit/Styles.h"

namespace Halvo {

using ElementList = std::vector<WeakRef<BaseUIComponent>>;

/// Base of rows and columns. Children can have their own alignment across the layout's direction. A layout file can
/// contain all settings and the first children.
class YRLineLayout : public BaseUIComponent {
 public:
  void SetPadding(YRLayoutPadding padding) { _padding = std::move(padding); }
  virtual void Refresh() = 0;
  /// Destroys all children.
  void ResetAll();
  int ListCount() const { return int(Live(_list).size()); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    field("align", _align);
    field("immediate", _isImmediate);
    field("reverse", _isReverse);
    field("gaps", _padding.Paddings);
    field("left", _padding.Left);
    field("right", _padding.Right);
    field("top", _padding.Top);
    field("bottom", _padding.Bottom);
  }

 protected:
  explicit YRLineLayout(YRAlignment align) : _align(align) {}
  /// Applies the settings and children of the layout file.
  void Prepare(HorizontalLayoutStyle& style);
  void Append(BaseUIComponent& component, bool isImmediate);
  void Forget(BaseUIComponent& component);
  void ForgetAll();
  static LayoutUtility::Items Live(const ElementList& list);  // returns the components that haven't been destroyed

  ElementList _list, _firstList, _middleList, _lastList;
  YRLayoutPadding _padding;

 private:
  YRAlignment _align;
  bool _isImmediate = false, _isReverse = false;
};

class YRHorizontalLayout final : public YRLineLayout {
 public:
  YRHorizontalLayout() : YRLineLayout(YRAlignment::Top) {}
  void Initialize(std::shared_ptr<HorizontalLayoutStyle> style);
  void Add(BaseUIComponent& component) { Append(component, _style->IsImmediate); }
  void AddTop(BaseUIComponent& component);
  void AddMiddle(BaseUIComponent& component);
  void AddBottom(BaseUIComponent& component);
  void SetHeight(float height) { _style->Height = height; }  // sets the minimum height
  void Refresh() override;

  BaseUIComponent* GetItem(int index) const;  // returns null if there are fewer items
  Vec2 GetItemPosition(int index) const;
  std::vector<Vec2> GetItemPositionList() const;
  Vec2 GetTopItemPosition(int index) const;

  void OnWake() override { Prepare(*_style); }

 private:
  std::shared_ptr<HorizontalLayoutStyle> _style = std::make_shared<HorizontalLayoutStyle>();
};

class YRVerticalLayout final : public YRLineLayout {
 public:
  YRVerticalLayout() : YRLineLayout(YRAlignment::Left) {}
  void Initialize(std::shared_ptr<VerticalLayoutStyle> style);
  void Initialize(YRAlignment align, bool isImmediate, bool isReverse);
  void Add(BaseUIComponent& component) { Append(component, _style->IsImmediate); }
  void AddLeft(BaseUIComponent& component);
  void AddCenter(BaseUIComponent& component);
  void AddRight(BaseUIComponent& component);
  /// Destroys the component.
  void Remove(BaseUIComponent& component);
  void RemoveCenter(BaseUIComponent& component);  // removes the component without destroying it
  bool CheckContainForList(const BaseUIComponent& component) const;
  void ResetList() { ForgetAll(); }
  void Refresh() override;

  void OnWake() override { Prepare(*_style); }

 private:
  std::shared_ptr<VerticalLayoutStyle> _style = std::make_shared<VerticalLayoutStyle>();
};

class YRGridLayout final : public BaseUIComponent {
 public:
  const std::shared_ptr<GridLayoutStyle>& Style() const { return _style; }
  void Initialize(std::shared_ptr<GridLayoutStyle> style);
  void SetStyle(std::shared_ptr<GridLayoutStyle> style) { _style = std::move(style); }
  void SetPadding(YRLayoutPadding padding) { _padding = std::move(padding); }
  void SetItemPadding(YRLayoutPadding padding) { _itemPadding = std::move(padding); }  // margins around each cell
  void Add(BaseUIComponent& component);
  void Add(const std::vector<BaseUIComponent*>& components);
  /// Does nothing if the grid is empty.
  void Refresh();
  void ResetAll();

  void OnWake() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    field("columns", _columns);
    field("itemSize", _itemSize);
    field("gap", _gap);
  }

 private:
  int _columns = 0;  // values from the layout file
  Vec2 _itemSize, _gap;
  std::shared_ptr<GridLayoutStyle> _style = std::make_shared<GridLayoutStyle>();
  ElementList _list;
  YRLayoutPadding _padding, _itemPadding;
};

}  // namespace Halvo
