#include "game/features/storage/StorageItem.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

// ---- StorageItem

void StorageItem::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _thumbnail->Initialize();
  _button->TakesDoubleClicks = true;
  _button->OnUpHandler = [this](const Pointer& pointer) { OnUp(pointer); };
}

void StorageItem::Reset() {
  _singleTap.Cancel();
  _thing = nullptr;
  _thumbnail->Reset();
  _usedLabel->Hide();
}

void StorageItem::UpdateData(StoredThingRef thing) {
  if (thing != _thing) {
    Reset();
    _thing = std::move(thing);
    Host().Name = _thing->Item->Code;
    _thumbnail->LoadItem(*_thing->Item, _textureLoader);
  }
  ShowMarks();
}

void StorageItem::ShowMarks() {
  if (!_thing) return;
  _thing->IsInUse ? _thumbnail->SetDisableColor() : _thumbnail->SetEnableColor();
  _thing->IsSelected ? _thumbnail->Select() : _thumbnail->Unselect();
  _thumbnail->SetFavorite(_thing->IsFavorite.value_or(false));
  _usedText->SetText(_thing->IsFavorite ? "使用中" : "着用中");
  _usedLabel->Host().SetActive(_thing->IsInUse);
}

void StorageItem::OnUp(const Pointer& pointer) {
  constexpr double DOUBLE_TAP = 0.2;
  if (!_thing || pointer.Dragging) return;
  if (!_singleTap.Active()) {
    _singleTap = After(*this, DOUBLE_TAP, [this] { Select(); });
    return;
  }
  _singleTap.Cancel();
  if (_thing->IsFavorite) OnFavorite(_thing);
}

void StorageItem::Select() {
  if (!_thing->IsInUse) _thing->IsSelected = !_thing->IsSelected;
  ShowMarks();
  OnClick(_thing);
}

// ---- StorageItemGroup

std::array<StorageItem*, StorageItemGroup::COUNT> StorageItemGroup::Items() const {
  return {_item0.Get(), _item1.Get(), _item2.Get(), _item3.Get(), _item4.Get(),
          _item5.Get(), _item6.Get(), _item7.Get(), _item8.Get(), _item9.Get()};
}

void StorageItemGroup::Initialize(const WeakRef<ITextureLoader>& loader,
                                  const Callback<void(const StoredThingRef&)>& click,
                                  const Callback<void(const StoredThingRef&)>& favorite) {
  for (auto* const item : Items()) {
    item->Initialize(loader);
    item->OnClick = click;
    item->OnFavorite = favorite;
  }
}

void StorageItemGroup::UpdateData(const DataRef& data) {
  const auto things = std::static_pointer_cast<Things>(data);
  _isFilled = things != nullptr;
  _separator->Host().SetActive(Index > 0);
  size_t place = 0;
  for (auto* const item : Items()) {
    const bool isThere = things && place < things->List.size();
    isThere ? item->UpdateData(things->List[place]) : item->Reset();
    item->Host().SetActive(isThere);
    ++place;
  }
}

REGISTER_COMPONENT(StorageItem);
REGISTER_COMPONENT(StorageItemGroup);

}  // namespace Halvo
