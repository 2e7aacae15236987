#pragma once
#include "game/protocol/commands/Designs.h"

namespace Halvo {

/// Designs that the server has sent, in their order.
class AreaDesignModel {
 public:
  using Design = std::shared_ptr<AreaDesignData>;
  using Designs = OrderedMap<Design>;

  Designs UserDesignDataDic;      // saved designs by slot
  Designs OfficialDesignDataDic;  // official designs by code
  std::string CurrentType;
  int LoadedUserDesignPage = 0, LoadedOfficialDesignPage = 0;

  void AddUserDesignData(const DataList<AreaDesignData>& list);
  void AddOfficialDesignData(const DataList<AreaDesignData>& list);
  /// Returns the first unlocked empty slot, or an empty text.
  std::string GetSavableAreaDesignCode() const;
  /// Returns the first design that isn't an empty slot, or null.
  static Design FirstFilled(const Designs& designs);

  // Previews list what a design needs. They are cached until the list is reloaded, since a slot may contain another
  // garden then.
  void AddDesignPreviewData(const std::string& code, std::shared_ptr<DesignPreviewData> data) {
    _previews[code] = data;
  }
  std::shared_ptr<DesignPreviewData> GetDesignPreviewData(const std::string& code) const;
  void ForgetDesignPreviewData() { _previews.clear(); }

 private:
  OrderedMap<std::shared_ptr<DesignPreviewData>> _previews;
};

}  // namespace Halvo
