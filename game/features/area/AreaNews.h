#pragma once
#include "game/features/area/AreaLoading.h"

namespace Halvo {

/// What players should know before the loading screen goes: news, prizes and purchases that wait for them, a shop that
/// has come to the garden.
class AreaNews final : public AreaProgress {
 public:
  using Wish = AreaLoading::LoadRequest;

  using AreaProgress::AreaProgress;
  void Publish(MethodTable& methods);

  /// Asks the server while the area is built.
  void Request(const Wish& place) const;
  /// All but the shop.
  Task<> Show(const Wish& place);
  /// The shop, if there is one, and at last the area itself.
  Task<> OpenArea(const Wish& place, bool isOwn);

 private:
  Task<> AwaitAbundance();
  Task<> LoadOwnersFrame(const Wish& place);
  /// False if there was nothing to show.
  Task<bool> ShowNewsOfTheDay();
  Task<> CheckNotifications();
  Task<> ShowPaidDraws();
  Task<> ShowTransferredItems();
  /// The code of a shop that has come, else nothing.
  Task<std::string> FindShop();
  Task<> AwaitQuests();
  Task<> ShowShop(std::string code);

  // What other scenes have reported
  bool _isLoadedInformationAndQuest = false, _isLoadedAbundance = false;
  bool _isFirstAccessOnTheDay = true;
};

}  // namespace Halvo
