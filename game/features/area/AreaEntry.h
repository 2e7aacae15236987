#pragma once
#include "game/features/area/AreaSubPresenter.h"
#include "game/framework/ModalOpener.h"
#include "game/framework/PlaceDownload.h"

namespace Halvo {

struct DesignPreviewData;

/// Sky, ground and what lies around an area, as its model names them.
class AreaScenery final : public AreaSubPresenter {
 public:
  using AreaSubPresenter::AreaSubPresenter;
  void Initialize();
  bool IsFoundationReady() const { return _isFoundationBaseReady && _isFoundationFrontReady; }
  /// Something else may have been shown for a while.
  void Restore() const;
  /// What still loads doesn't come any more.
  void CancelLoads();

 private:
  using Update = std::function<Task<>(std::string code)>;
  void Follow(const Event<std::string>& changed, ScopedSubscription& load, const char* failure, Update update);

  ScopedSubscription _sky, _background, _foreground, _foundation;
  bool _isFoundationBaseReady = false, _isFoundationFrontReady = false;
};

/// What happens when the player leaves for another area, and when its answer comes.
class AreaEntry final : public AreaSubPresenter {
 public:
  using AreaSubPresenter::AreaSubPresenter;
  void Publish(MethodTable& methods);

  void WillEnterArea();
  void OnAreaEnter(std::shared_ptr<AreaEnterData> entered);
  void OnRequestAreaEnter(bool isSuccess);
  /// The player stays here after all.
  void CancelLeaving();

  // ---- what must be downloaded first
  int64_t MissingBytes(const AreaEnterAreaData& area, const AreaResponse& response) const;
  /// Before the garden becomes another one. Calls if the player wants all that it needs, and isn't asked again then.
  void AskForDownload(const std::shared_ptr<DesignPreviewData>& design, Callback<void()> agreed);
  /// Whether the player lets so much come. From then on its progress is seen.
  Task<bool> MayDownload(int64_t bytes);
  void HideDownloadState() { _download.Hide(); }

  // ---- the mood of the place
  void PlayAreaBgm(std::string areaId);
  void ApplyAreaEffect();
  void ApplyShortcut();

 private:
  void RegisterUsers(const DataList<AreaAvatarData>& users);
  void SetOwner(const AreaEnterData& entered);
  /// Some townspeople are only there while their story is told.
  void SendAwayTownspeople(AreaEnterAreaData& area) const;
  static void RemoveFurniture(std::string_view code, AreaEnterAreaData& area);
  void ResetGardenArea();

  Task<bool> Agrees(int64_t bytes);

  PlaceDownload _download;
  bool _hasAgreed = false;
  ScopedSubscription _shortcut;
  ScreenLock _led;  // until that opens what the player came for: something else would lie beneath it
};

}  // namespace Halvo
