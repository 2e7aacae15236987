#pragma once
#include "game/features/garden/ActionContinueConfirmView.h"
#include "game/features/garden/AreaUISubPresenter.h"
#include "game/features/garden/EditModeView.h"
#include "game/features/garden/FurnitureStock.h"
#include "game/framework/PagedSource.h"
#include "game/ui/toolkit/YRBalloon.h"
#include "game/ui/windows/YRConfirmWindow.h"

namespace Halvo {

/// Garden editor: places, moves, removes and stores furniture, soil and scenery. The Area scene changes the garden;
/// this class sends it the player's actions and counts what can still be placed.
class EditTools final : public AreaUISubPresenter {
 public:
  using Item = std::shared_ptr<FurnitureData>;
  using FurniturePage = std::shared_ptr<UserFurnitureTargetListData>;

  using AreaUISubPresenter::Initialize;
  void Initialize(AreaUIPresenter& tools, IMainPresenter& main, WeakRef<ITextureLoader> loader) override;
  void Publish(MethodTable& methods) override;
  void DidEnterArea() override;
  void OnCloseGardeningMenu() override { HideLockBalloon(); }
  void HideLockBalloon() override;

  void SetEditMode();

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _editModeView, _actionContinueConfirm, _showSceneConfirmView);
  }

 private:
  using Action = Callback<void()>;
  using Question = ActionContinueConfirmView::Question;

  // ---- Starting and ending
  void BindMenu();
  void BindView();
  void BindList();
  void BindButtons();
  void BindQuestions();
  void OnClickEditButton();
  /// `firstAutoFaq`: whether the help has just opened by itself.
  void OpenEditor(bool firstAutoFaq);
  void OnClickSubmitButton();
  void EndEdit(MethodName how, Action saved = {});
  void OnClickTrunkRoomButton();
  void SaveAndOpenTrunkRoom();
  void OpenTrunkRoom();
  void LockTrunkRoom();
  void UnlockTrunkRoom();
  void OnClickAreaDesignButton();
  void OnClickFarmAnimalButton();
  void LockEditButton();
  void UnlockEditButton();

  // ---- Editing modes and the held piece
  void SetMoveMode(const EditModeType& type, MethodName areaMode);
  void SetType(const EditModeType& type);
  void SetContinuousPutMode();
  void DisablePortalContinuousPut(const std::string& code);
  void SetBulkRmoveMode();
  void RequestContinuousPutFurniture(int diffX, int diffY);
  Task<> CopyOnceKnown(std::string code, int diffX, int diffY);
  void ConfirmRemoveFurniture(Action remove, bool bulkMode);
  void ShowEditConfirm(Action onCancel, Action onContinue, const Question& question);
  void HideEditConfirm();
  void OnCompleteLowerFurnitureList();
  bool IsType(const EditModeType& type) const { return _editModeView->Type() == &type; }
  void CallArea(MethodName method) const { Pipe(ProjectScene::Area(), std::move(method)); }
  std::string HeldCode() const { return AskArea("GetCurrentSelectFurnitureCode", std::string()); }
  bool IsHeld(const std::string& code) const { return HeldCode() == code; }
  template <class T> T AskArea(MethodName method, T otherwise) const {
    return Reciprocate(ProjectScene::Area(), std::move(method)).Or(std::move(otherwise));
  }

  // ---- The furniture list (EditFurniture.cpp)
  void OpenFurnitureList(const std::string& category);
  void OnFurniturePage(const UserFurnitureTargetListData& reply);
  void OnSelectFurinuteCategoryTab(const std::string& category, const std::string& subCategory, bool isNeedReset);
  void SearchFurnitureList(const std::string& word);
  void FavoriteFurniture(const Item& item);
  void CheckStars();
  DataList<EventTaskData> QuestTasks() const;

  // ---- Selecting a piece and dragging it into the garden
  void SelectFurniture(const Item& item, Action complete = {});
  void SelectScenery(const Item& item);
  void PullOutFurnitureFromItemList(const Item& item, Vec2 screen);
  void PullOutFurniture(Vec2 screen);
  void LoadDescriptionThen(const std::string& code, Callback<void(const FurnitureDescription&)> then);
  Task<> LoadDescription(std::string code, Callback<void(const FurnitureDescription&)> then);
  void SelectAreaFurniture(const std::string& code, bool showBalloon);
  void RequestAreaFurniture(const std::string& code, bool showBalloon);
  /// Returns the command that requests the record of this single piece.
  static UserFurnitureTargetListCommand RequestFor(const std::string& code);
  void RecieveSelectAreaFurniture(const Item& item, bool showBalloon);
  void ShowSelectedAreaFurniture(const Item& item);

  // ---- Counts
  /// Returns whether one more piece can be placed. Otherwise tells the player why not.
  bool CanPut(const std::string& code);
  void RequestSoilCapacity();
  std::string LimitText(bool isSoil) const;
  void Book(const std::string& code, int count);
  void ShowNumbers(const std::string& code);
  void ShowCapacity(bool isSoil);
  void OnEditFurniturePut(const std::string& code);
  void OnEditFurnitureRemoved(const OrderedMap<int>& counts);

  WeakRef<EditModeView> _editModeView;
  WeakRef<ActionContinueConfirmView> _actionContinueConfirm;
  WeakRef<YRConfirmWindow> _showSceneConfirmView;
  WeakRef<YRBalloon> _editLockInfoBalloon;
  bool _showedTutorialEditFaq = false, _isTrunkRoomLocked = false;

  FurnitureStock _stock;
  static constexpr int PAGE = 15;
  PagedSource<UserFurnitureTargetListData> _furniture{*this, PAGE};
  std::string _tab, _searchWord;             // tab and search word of the requested list
  std::vector<std::string> _uncertainStars;  // codes whose star may have changed, because the reply was lost
  ScopedSubscription _starCheck;
  Throttle _areaFurnitureRequests{0.5};
  ScopedSubscription _copying;                  // requests the record of a piece before copying it
  std::string _loadingSelectFurnitureMetaCode;  // selected piece whose description is still loading
  bool _isDraggedOut = false;  // whether the piece that is loading was dragged out; it is then placed once loaded
};

}  // namespace Halvo
