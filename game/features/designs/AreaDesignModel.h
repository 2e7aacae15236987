#pragma once
#include "game/protocol/commands/Designs.h"

namespace Halvo {

/// The designs that the server has told of, in the order in which they came.
class AreaDesignModel {
 public:
  using Design = std::shared_ptr<AreaDesignData>;
  using Designs = OrderedMap<Design>;

  Designs UserDesignDataDic;      // by slot
  Designs OfficialDesignDataDic;  // by code
  std::string CurrentType;
  int LoadedUserDesignPage = 0, LoadedOfficialDesignPage = 0;

  void AddUserDesignData(const DataList<AreaDesignData>& list);
  void AddOfficialDesignData(const DataList<AreaDesignData>& list);
  /// The first free slot, or nothing.
  std::string GetSavableAreaDesignCode() const;
  /// The first one that holds a garden, or null.
  static Design FirstFilled(const Designs& designs);

  // What a design needs, asked for once. A slot may get another garden.
  void AddDesignPreviewData(const std::string& code, std::shared_ptr<DesignPreviewData> data) {
    _previews[code] = data;
  }
  std::shared_ptr<DesignPreviewData> GetDesignPreviewData(const std::string& code) const;
  void ForgetDesignPreviewData() { _previews.clear(); }

 private:
  OrderedMap<std::shared_ptr<DesignPreviewData>> _previews;
};

}  // namespace Halvo
