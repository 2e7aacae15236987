#pragma once
#include "game/features/information/InformationListView.h"
#include "game/framework/SubPresenter.h"

namespace Halvo {

/// Data shared by the parts of InformationUIPresenter.
struct InformationUIModel {
  std::shared_ptr<InformationGetData> Data;
  std::shared_ptr<InformationNewsData> NewsData;
  std::shared_ptr<NotificationInformationUIData> NotificationData;  // news that the player hasn't seen yet
  std::string EventIconType;                                        // type of the InformationEventIcon; empty at first

  bool IsQuestMotion = false;  // whether a completed quest is being celebrated

  const std::shared_ptr<InformationBaseData>& Base() const { return Data ? Data->Base : NO_BASE; }
  const std::shared_ptr<InformationEventData>& Event() const { return Data ? Data->Event : NO_EVENT; }
  const std::shared_ptr<InformationArchiveData>& Archive() const { return Data ? Data->Archive : NO_ARCHIVE; }
  bool IsEventLock() const { return !Event() || Event()->IsLocked; }

 private:
  static inline const std::shared_ptr<InformationBaseData> NO_BASE;
  static inline const std::shared_ptr<InformationEventData> NO_EVENT;
  static inline const std::shared_ptr<InformationArchiveData> NO_ARCHIVE;
};

/// Base class of the parts of InformationUIPresenter.
class InformationSubPresenter : public SubPresenter {
 public:
  void Initialize(IMainPresenter& main, InformationListView& list, std::shared_ptr<InformationUIModel> model) {
    SubPresenter::Initialize(main, {});
    _list = list;
    _model = std::move(model);
  }

 protected:
  InformationListView& List() const { return *_list; }
  InformationUIModel& Model() const { return *_model; }

 private:
  WeakRef<InformationListView> _list;
  std::shared_ptr<InformationUIModel> _model;
};

}  // namespace Halvo
