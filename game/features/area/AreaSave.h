#pragma once
#include <unordered_set>

#include "game/features/area/AreaSubPresenter.h"
#include "game/protocol/commands/Area.h"

namespace Halvo {

/// Tells the server what the player has changed while furnishing, or takes all of it back.
class AreaSave final : public AreaSubPresenter {
 public:
  using AreaSubPresenter::AreaSubPresenter;
  void Publish(MethodTable& methods);

  /// Remembers what stands there and what lies around it.
  void Begin();
  AreaSaveCommand CreateAreaSaveCommand() const;
  void SaveEdit(Callback<void()> complete);
  void CancelEdit();
  /// Lays out a garden from the book of gardens.
  void ReplaceDesign(const std::string& type, const std::string& code, bool isSavedBefore);
  /// What was being saved when the answer got lost is sent again, unless the server has it already. What stands there
  /// is right.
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
  /// The server may never get it: whoever ends the program now may lose it.
  bool IsLate() const;
  void SyncViewWithModel();
  /// From furnishing, with or without a change.
  void ComeBack();

  struct Codes {
    std::string Sky, Background, Foreground, Foundation;
  };
  Codes _before;
  std::unordered_set<uint64_t> _stood;     // what had a view when it began
  std::optional<AreaSaveCommand> _change;  // until the server has it
  double _sentAt = 0;                      // real seconds
  LoadingScreenLock _waiting;
  ScopedSubscription _sends;
  bool _isLost = false;    // the answer, so the server may have it or not
  bool _isBehind = false;  // what grows there, since the server was asked while the player was furnishing
  bool _isDesign = false, _isSavedBefore = false;
  bool _hasFailed = false;  // a piece went back, or nothing was saved: no reason to cheer
  Callback<void()> _complete;
};

}  // namespace Halvo
