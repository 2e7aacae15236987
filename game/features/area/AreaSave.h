#pragma once
#include <unordered_set>

#include "game/features/area/AreaSubPresenter.h"
#include "game/protocol/commands/Area.h"

namespace Halvo {

/// Saves the changes of edit mode on the server, or reverts them.
class AreaSave final : public AreaSubPresenter {
 public:
  using AreaSubPresenter::AreaSubPresenter;
  void Publish(MethodTable& methods);

  /// Saves the state at the beginning of edit mode.
  void Begin();
  AreaSaveCommand CreateAreaSaveCommand() const;
  void SaveEdit(Callback<void()> complete);
  void CancelEdit();
  /// Replaces the garden by a saved design.
  void ReplaceDesign(const std::string& type, const std::string& code, bool isSavedBefore);
  /// Sends a change again if its reply was lost and the server has not applied it. Otherwise updates plants and
  /// animals.
  void OnReconnect(const AreaEnterData& now);

 private:
  struct Change {
    std::vector<AreaSaveCommandMoveData> Moves;
    std::vector<AreaSaveCommandRemoveData> Removes;
  };
  using Things = std::vector<std::pair<Vec3, IPlaceChangableObject*>>;
  const IPlaceChangableObject* Find(uint64_t id) const;
  std::vector<AreaSaveCommandPlaceData> CreatePlaceData(const Things& things, CellType kind) const;
  Change CreateMoveRemoveData() const;
  Change CreateMoveRemoveSoilData() const;
  bool RequestAreaSave(Callback<void()> complete);
  void OnSaved(const std::shared_ptr<AreaUpdateData>& reply);
  void OnNotSaved(const VeskClientException& error);
  template <class T> void SendChange(const T& command);
  bool Has(const AreaEnterAreaData& area, const AreaSaveCommand& change) const;
  bool HasSoils(const AreaResponse& area, const AreaSaveCommandCategoryData& change) const;
  /// Returns whether the server may not have received the change, so that it could be lost if the program ends now.
  bool IsLate() const;
  void SyncViewWithModel();
  /// Leaves edit mode and shows all avatars again.
  void LeaveEditMode();

  struct Codes {
    std::string Sky, Background, Foreground, Foundation;
  };
  Codes _before;
  std::unordered_set<uint64_t> _initialIds;       // objects that existed at the beginning
  std::optional<AreaSaveCommand> _pendingChange;  // change that the server has not confirmed yet
  double _sentAt = 0;                             // when the change was sent, in seconds of Clock::Real
  LoadingScreenLock _loadingScreen;
  ScopedSubscription _sends;
  bool _isReplyLost = false;  // whether the reply was lost, so that the server may or may not have applied the change
  bool _arePlantsOutdated = false;  // whether plants may be outdated, since the connection was lost in edit mode
  bool _isDesign = false, _isSavedBefore = false;
  bool _isRefused = false;  // the server has refused the change, so that edit mode continues with it
  bool _hasFailed = false;  // whether an object was returned to its place; the avatar doesn't cheer then
  Callback<void()> _complete;
};

}  // namespace Halvo
