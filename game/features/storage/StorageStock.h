#pragma once
#include "game/core/records/SharedData.h"
#include "game/framework/SceneCalls.h"

namespace Halvo {

/// Clothes or furniture of one kind, as the store room shows them.
struct StoredThing : Record {
  std::shared_ptr<BaseItemData> Item;
  bool IsInUse = false;  // so it stays where it is
  bool IsSelected = false;
  std::optional<bool> IsFavorite;  // none: it can't be one
};

/// A page of them.
struct StoredThings {
  int Page = 0, Size = 0, Maxpage = 0, Total = 0;
  int CountUsedByUser = 0;
  std::vector<std::shared_ptr<StoredThing>> List;
};

/// What is listed.
struct StorageShelf {
  bool IsStored = false;  // else the player has it at hand
  std::string Category = "all", Search;
};

/// What the player has at hand and what is put away, on the server.
class StorageStock : protected SceneCalls {
 public:
  explicit StorageStock(IMainPresenter& main) : _main(main) {}
  virtual ~StorageStock() = default;

  virtual Task<std::shared_ptr<StoredThings>> List(StorageShelf shelf, int page, int size) const = 0;
  /// To the other side. Without codes all goes that the shelf holds.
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
