#pragma once
#include "game/features/designs/AreaDesignModel.h"
#include "game/features/designs/AreaDesignView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/ModalOpener.h"

namespace Halvo {

/// Designs: copies of the player's garden in slots, and official ones. The player looks at them, saves the present
/// garden, or replaces it by one of them.
class AreaDesignPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "AreaDesign"; }
  void OnInitialize() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }
  /// Loads the first list, then shows the screen.
  Task<> OpenAreaDesign();

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  using Design = AreaDesignModel::Design;
  using List = std::shared_ptr<DesignListData>;
  using Preview = std::shared_ptr<DesignPreviewData>;
  using Action = Callback<void()>;

  // ---- Lists and previews
  static DesignListCommand ListCommandFor(const std::string& type, int page);
  void RequestAreaDesignList(const std::string& type, int page, Callback<void(const List&)> receive);
  void Reload(const std::string& type, bool updateSelect);
  void OnTab(bool records);
  void ReadMore();
  void ReceiveAreaDesignList(const DesignListData& reply, bool updateSelect);
  void OnSelectAreaDesign(const std::string& type, const Design& design, bool tapped);
  void RequestPreviewAreaDesign(const std::string& type, const std::string& code,
                                Callback<void(const Preview&)> receive);
  void ShowAddSlot(const AreaDesignData& design);
  void HideAddSlot();
  void ShowHint();
  void ShowPopup();
  void HidePopup();
  /// Returns an action that hides the message window, then calls `then`.
  Action HidePopupThen(Action then = {});
  void Leave();
  void CloseAreaDesignScene();
  std::string UserCode() const;

  // ---- Changes on the server (AreaDesignChanges.cpp)
  void SaveAreaDesign(Action completed, std::string storageCode, std::string title, Action cancelled);
  Task<> RequestSaveAreaDesign(std::string storageCode, std::string title, Action completed, bool isLast);
  void ShowItemsConfirmAreaDesignWindow(const std::string& type, const std::string& code);
  void ShowNotices(const std::string& type, const std::string& code, const Preview& preview);
  void ShowSaveConfirmAreaDesignWindow(const std::string& type, const std::string& code);
  void ReplaceAreaDesign(const std::string& type, const std::string& code, bool isSaved);
  void ApplyDesign(const std::string& type, const std::string& code, bool isSaved);
  void ShowConfirmRemoveAreaDesignWindow(const std::string& storageCode, const std::string& title);
  Task<> RemoveAreaDesign(std::string storageCode);
  Task<> RequestDesignStorageExpand(std::string storageCode);
  void ShowGemShop();

  WeakRef<AreaDesignView> _view;
  AreaDesignModel _model;
  ModalOpener _popup;
  TextureRef _garden;                                // picture of the present garden
  ScopedSubscription _listRequest, _previewRequest;  // only the latest request of each kind counts
};

}  // namespace Halvo
