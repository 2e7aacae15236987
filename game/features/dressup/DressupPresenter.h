#pragma once
#include "game/features/dressup/DressupView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/ModalOpener.h"
#include "game/framework/PagedSource.h"

namespace Halvo {

/// Screen on which the player tries on clothes and face parts before a mirror. Other players see the new look once it
/// is saved.
class DressupPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "Dressup"; }
  void OnInitialize() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  using Item = DressupListView::Item;

  // ---- clothes
  void OnSelectCategoryTab(const std::string& category, const std::string& subCategory);
  void RequestItemList(const std::string& tab, const std::string& word);
  void RequestSearch(const std::string& word);
  void OnReceiveList(const std::string& tab, const UserClothListData& page);
  void RequestFavoriteItem(const Item& item);
  Task<> CheckStars();
  void PrepareItem(const Item& item);
  void OnSelectedItem(const Item& item);
  void RemoveAllClothes();

  // ---- the face
  void OnSelectCreateCategoryTab(const std::string& tab);
  void ShowCreateTab(const std::string& tab);
  void OnSelectedBodyParts(const CreateItemData& item);
  void OnSelectedColor(int32_t index);
  void UpdatePartsPosition(int32_t step);

  // ---- the mirror
  static std::shared_ptr<AvatarData> ToTryOn(const AvatarData& self);
  BodyData& Body() const { return *_data->Body; }
  void OnEdited();
  void TakeBack();
  void UpdatePreview(Callback<void()> onComplete = {});
  void SetNaked(bool isNaked);
  void ShowCreateView();
  void ShowDressupView();

  // ---- saving and leaving: DressupSaving.cpp
  void Save(bool isAgain = false);
  Task<> RequestSave(bool isAgain);
  void GiveUpSaving();
  Task<> ShowToOthers();
  Task<> CompletePreview();
  Task<> SaveThumbnails();
  void EndSaving();
  void CloseScene();
  void OnLeaveFor(const char* question, Callback<void()> open);
  /// Asks before the back key discards an unsaved look. Returns false if there is none.
  bool AskBeforeBack();
  void OpenStorage();
  void OpenStyleBook();
  void BackFromStorageScene();
  void BackFromStyleBookScene(bool isClose);
  void UpdateDressup();

  WeakRef<DressupView> _view;
  std::shared_ptr<AvatarData> _data;  // the look in the mirror; its body is what will be saved
  std::shared_ptr<BodyData> _shown;   // the body that the mirror has shown last
  PagedSource<UserClothListData> _clothes{*this, 45};
  std::vector<Item> _uncertainStars;  // items whose star may have changed, because the reply was lost
  std::string _searched;              // word whose results are listed
  std::string _createCategory, _createSubCategory;
  bool _isEdited = false;
  bool _isNaked = false;  // whether the mirror hides all clothes; this isn't saved
  ModalOpener _alert, _question;
  ScreenLock _away;

  bool _isSaving = false, _keepScene = false;
  Callback<void()> _saveAgain;        // saves again after a lost connection, then continues on the way out
  Callback<void()> _openScene;        // opens the next scene after saving
  std::optional<bool> _backFromBook;  // set if the player returned from the style book during saving; its value tells
                                      // whether this scene closes, too
  bool _applyingStyleBook = false;
};

}  // namespace Halvo
