#pragma once
#include "game/features/garden/ActionContinueConfirmView.h"
#include "game/features/garden/AreaUISubPresenter.h"
#include "game/features/garden/EditModeView.h"
#include "game/features/garden/FurnitureStock.h"
#include "game/framework/PagedSource.h"
#include "game/ui/toolkit/YRBalloon.h"
#include "game/ui/windows/YRConfirmWindow.h"

namespace Halvo {

/// The player changes the garden: puts furniture, soil and scenery, moves and stores them, and saves it all or not. The
/// garden itself does that; what is here asks for it, and keeps count of what can still be put.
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

  // ---- in and out
  void BindMenu();
  void BindView();
  void BindList();
  void BindButtons();
  void BindQuestions();
  void OnClickEditButton();
  void OnClickSubmitButton();
  void EndEdit(MethodName how, Action saved = {});
  void OnClickTrunkRoomButton();
  void SaveAndOpenTrunkRoom();
  void OpenTrunkRoom();
  void LockTrunkRoom();
  void UnlockTrunkRoom();
  void OnClickAreaDesignButton();
  void OnClickFarmAnimalButton();
  void HideOtherTools();
  void LockEditButton();
  void UnlockEditButton();

  // ---- ways of changing, and what is done with the piece in hand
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
  void ToArea(MethodName method) const { Pipe(ProjectScene::Area(), std::move(method)); }
  std::string CodeInHand() const { return AskArea("GetCurrentSelectFurnitureCode", std::string()); }
  bool IsInHand(const std::string& code) const { return CodeInHand() == code; }
  template <class T> T AskArea(MethodName method, T otherwise) const {
    return Reciprocate(ProjectScene::Area(), std::move(method)).Or(std::move(otherwise));
  }

  // ---- the list of furniture: EditFurniture.cpp
  void OpenFurnitureList(const std::string& category);
  void OnFurniturePage(const UserFurnitureTargetListData& reply);
  void OnSelectFurinuteCategoryTab(const std::string& category, const std::string& subCategory, bool isNeedReset);
  void SearchFurnitureList(const std::string& word);
  void FavoriteFurniture(const Item& item);
  DataList<EventTaskData> QuestTasks() const;

  // ---- choosing, and drawing out
  void SelectFurniture(const Item& item, Action complete = {});
  void SelectScenery(const Item& item);
  void PullOutFurnitureFromItemList(const Item& item, Vec2 screen);
  void PullOutFurniture(Vec2 screen);
  void WithDescription(const std::string& code, Callback<void(const FurnitureDescription&)> then);
  Task<> LoadDescription(std::string code, Callback<void(const FurnitureDescription&)> then);
  void SelectAreaFurniture(const std::string& code, bool showBalloon);
  void RequestAreaFurniture(const std::string& code, bool showBalloon);
  /// With this piece alone.
  static UserFurnitureTargetListCommand ListOf(const std::string& code);
  void RecieveSelectAreaFurniture(const Item& item, bool showBalloon);
  void ShowSelectedAreaFurniture(const Item& item);

  // ---- how many there are
  /// Else the player hears why not.
  bool CanPut(const std::string& code);
  void AskForFreeSoil();
  std::string LimitText(bool isSoil) const;
  void Book(const std::string& code, int count);
  void ShowNumbers(const std::string& code);
  void ShowFreePlaces(bool isSoil);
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
  std::string _tab, _searchWord;  // of the list that was asked for last
  Throttle _areaFurnitureRequests{0.5};
  ScopedSubscription _copying;                  // of a piece whose number the server still has to tell
  std::string _loadingSelectFurnitureMetaCode;  // chosen, but not known well enough to be put
  bool _isPulledOut = false;                    // all the same: it comes to the finger once it is known
};

}  // namespace Halvo
