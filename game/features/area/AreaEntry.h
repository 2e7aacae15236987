#pragma once
#include "game/features/area/AreaSubPresenter.h"
#include "game/framework/ModalOpener.h"
#include "game/framework/PlaceDownload.h"

namespace Halvo {

struct DesignPreviewData;

/// Leaving an area and receiving the next one from the server.
class AreaEntry final : public AreaSubPresenter {
 public:
  using AreaSubPresenter::AreaSubPresenter;
  void Publish(MethodTable& methods);

  void WillEnterArea();
  void OnAreaEnter(std::shared_ptr<AreaEnterData> entered);
  void OnRequestAreaEnter(bool isSuccess);
  /// Restores the current area, since the player does not leave it after all.
  void CancelLeaving();

  // ---- Downloads
  int64_t MissingBytes(const AreaEnterAreaData& area, const AreaResponse& response) const;
  /// Asks whether to download what is missing for a saved design. Calls `agreed` if the player agrees; MayDownload()
  /// won't ask again then.
  void AskForDownload(const std::shared_ptr<DesignPreviewData>& design, Callback<void()> agreed);
  /// Asks the player if the download is large. Returns whether it may start, and shows its progress from then on.
  Task<bool> MayDownload(int64_t bytes);
  void HideDownloadState() { _download.Hide(); }

  // ---- Music and effects
  void PlayAreaBgm(std::string areaId);
  void ApplyAreaEffect();
  void ApplyShortcut();

 private:
  void RegisterUsers(const DataList<AreaAvatarData>& users);
  void SetOwner(const AreaEnterData& entered);
  /// Removes NPCs that are only present during certain quests.
  void RemoveInactiveNpcs(AreaEnterAreaData& area) const;
  static void RemoveFurniture(std::string_view code, AreaEnterAreaData& area);
  void ResetGardenArea();

  Task<bool> Agrees(int64_t bytes);
  Task<> FollowShortcut();

  PlaceDownload _download;
  bool _hasAgreed = false;
  ScopedSubscription _shortcut;
  ScreenLock _shortcutLock;  // blocks other windows until the shortcut has opened its own
};

}  // namespace Halvo
