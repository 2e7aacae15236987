#pragma once
#include "game/features/area/AreaLoading.h"

namespace Halvo {

/// Shows what must be seen before the loading screen closes: daily news, paid gacha results, transferred items and
/// visiting shops.
class AreaNews final : public AreaProgress {
 public:
  using LoadRequest = AreaLoading::LoadRequest;

  using AreaProgress::AreaProgress;
  void Publish(MethodTable& methods);

  /// Sends the requests, so that the answers arrive while the area is being built.
  void Request(const LoadRequest& request) const;
  /// Shows everything except a visiting shop.
  Task<> Show(const LoadRequest& request);
  /// Shows the visiting shop, if there is one, and closes the loading screen.
  Task<> OpenArea(const LoadRequest& request, bool isOwn);

 private:
  Task<> WaitForAbundance();
  Task<> LoadOwnersFrame(const LoadRequest& request);
  /// Returns false if there is no news today.
  Task<bool> ShowNewsOfTheDay();
  Task<> CheckNotifications();
  Task<> ShowPaidDraws();
  Task<> ShowTransferredItems();
  /// Returns the code of the visiting shop, or an empty string.
  Task<std::string> FindShop();
  Task<> WaitForQuests();
  Task<> ShowShop(std::string code);

  // Reported by other scenes
  bool _isLoadedInformationAndQuest = false, _isLoadedAbundance = false;
  bool _isFirstAccessOnTheDay = true;
};

}  // namespace Halvo
