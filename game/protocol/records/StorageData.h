#pragma once
#include "game/protocol/records/SuccessData.h"

namespace Halvo {

/// Something that can lie in the player's storage: clothes or furniture. One screen shows either.
struct IStorageData {
  bool IsSelected = false;

 protected:
  ~IStorageData() = default;
};

/// A page of them.
struct IStorageListData : ResponseData {
  int32_t Page = 0, Size = 0, Maxpage = 0, Total = 0;
  std::string Category;
  int32_t CountUsedByUser = 0;  // how many are in use and cannot be put away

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
