#pragma once
#include "game/protocol/records/SuccessData.h"

namespace Halvo {

/// Clothes or furniture in the player's storage. One screen shows both kinds.
struct IStorageData {
  bool IsSelected = false;

 protected:
  ~IStorageData() = default;
};

/// Page of a storage list.
struct IStorageListData : ResponseData {
  int32_t Page = 0, Size = 0, Maxpage = 0, Total = 0;
  std::string Category;
  int32_t CountUsedByUser = 0;  // number of items that are in use and can't be moved to the storage

  void Describe(auto& field) { FIELDS(field, Page, Size, Maxpage, Total, Category, CountUsedByUser); }
};
template <class T> struct StorageListData : IStorageListData {
  DataList<T> List;

  void Describe(auto& field) {
    IStorageListData::Describe(field);
    FIELDS(field, List);
  }
};

}  // namespace Halvo
