#pragma once
#include "game/core/records/SharedData.h"
#include "game/framework/SceneCalls.h"

namespace Halvo {

/// A kind of clothes or furniture in the lists of the storage.
struct StoredThing : Record {
  std::shared_ptr<BaseItemData> Item;
  bool IsInUse = false;  // whether the thing is in use, so that it can't be moved
  bool IsSelected = false;
  std::optional<bool> IsFavorite;  // empty: this kind of thing has no favourites
};

/// Page of a list of stored things.
struct StoredThings {
  int Page = 0, Size = 0, Maxpage = 0, Total = 0;
  int CountUsedByUser = 0;
  std::vector<std::shared_ptr<StoredThing>> List;
};

/// Filter for a list of stored things.
struct StorageShelf {
  bool IsStored = false;  // true: things in the storage; false: things at hand
  std::string Category = "all", Search;
};

/// Requests for things at hand and in the storage.
class StorageStock : protected SceneCalls {
 public:
  explicit StorageStock(IMainPresenter& main) : _main(main) {}
  virtual ~StorageStock() = default;

  virtual Task<std::shared_ptr<StoredThings>> List(StorageShelf shelf, int page, int size) const = 0;
  /// Moves things into the storage or out of it: those with these codes, or without codes everything that matches the
  /// shelf.
  virtual Task<> Move(StorageShelf shelf, std::vector<std::string> codes) const = 0;
  virtual Task<> ToggleFavorite(std::string) const { co_return; }

 protected:
  IMainPresenter& Main() const override { return *_main; }

 private:
  WeakRef<IMainPresenter> _main;
};

class ClosetStock final : public StorageStock {
 public:
  using StorageStock::StorageStock;
  Task<std::shared_ptr<StoredThings>> List(StorageShelf shelf, int page, int size) const override;
  Task<> Move(StorageShelf shelf, std::vector<std::string> codes) const override;
};

class TrunkRoomStock final : public StorageStock {
 public:
  using StorageStock::StorageStock;
  Task<std::shared_ptr<StoredThings>> List(StorageShelf shelf, int page, int size) const override;
  Task<> Move(StorageShelf shelf, std::vector<std::string> codes) const override;
  Task<> ToggleFavorite(std::string code) const override;
};

}  // namespace Halvo
