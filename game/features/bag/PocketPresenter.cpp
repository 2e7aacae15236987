#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/ModeUtility.h"
#include "game/features/bag/PocketDetailView.h"
#include "game/features/bag/PocketListView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/BaseView.h"
#include "game/framework/ModalOpener.h"
#include "game/framework/PagedSource.h"
#include "game/framework/UsedItem.h"

namespace Halvo {

class PocketView final : public BaseView {
 public:
  PocketListView& ListView() const { return *_listView; }
  PocketDetailView& DetailView() const { return *_detailView; }
  void Initialize(const std::string& sceneName) override {
    BaseView::Initialize(sceneName);
    _listView->Initialize(UITextureLoader());
    _detailView->Initialize(UITextureLoader());
  }
  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _listView, _detailView);
  }

 private:
  WeakRef<PocketListView> _listView;
  WeakRef<PocketDetailView> _detailView;
};

/// The bag: shows the player's items, uses them and throws them away.
class PocketPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "Pocket"; }
  void OnInitialize() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }
  void Publish(MethodTable& methods) override;

  void OpenPocket(const std::string& category, const std::string& subCategory);
  void HideUIMotion(bool doMotion, bool doResetSelfMode, bool doCloseScene);

  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  using Item = std::shared_ptr<UserItemData>;

  void RequestItemList(const std::string& category);
  void OnSelectedItem(const Item& item);
  void OnClickUseButton(const Item& item);
  void RequestRemoveItem(const Item& item);

  WeakRef<PocketView> _view;
  std::string _category;    // category of the requested list
  bool _isAnother = false;  // whether the old list is still shown, until the new one has arrived
  PagedSource<UserItemListData> _items{*this, 15};
  ModalOpener _detail;
};

void PocketPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("OpenPocket", *this, &PocketPresenter::OpenPocket);
  methods.Add("HideUIMotion", *this, &PocketPresenter::HideUIMotion);
  methods.Add("AskAnew", [this] { _items.Refresh(); });
}

void PocketPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  auto& list = _view->ListView();
  list.OnSelectTab = [this](const std::string& category) { RequestItemList(category); };
  list.OnSelectItem = [this](const Item& item) { OnSelectedItem(item); };
  list.OnNearEnd = [this] { _items.More(); };
  list.CloseButton().OnClick([this] { HideUIMotion(true, true, true); });
  _items.OnPage = [this](const auto& page) {
    if (std::exchange(_isAnother, false)) _view->ListView().Open(_category);
    _view->ListView().SetThumbnail(*page);
  };
  auto& detail = _view->DetailView();
  detail.OnClickUseButton = [this](const Item& item) { OnClickUseButton(item); };
  detail.OnClickRemoveButton = [this](const Item& item) { RequestRemoveItem(item); };
  detail.OnClickCloseButton = [this] { _detail.Close(); };
}

// ---- Opening and closing

void PocketPresenter::OpenPocket(const std::string& category, const std::string&) {
  _isOpen = true;
  _view->ListView().Upper({*this, [this, category] { RequestItemList(category); }});
  Pipe(ProjectScene::Area(), "StartPullUpUI", SelectMode::Pocket);
}

void PocketPresenter::HideUIMotion(bool doMotion, bool doResetSelfMode, bool doCloseScene) {
  if (!std::exchange(_isOpen, false)) return;
  if (doResetSelfMode) Pipe(ProjectScene::Area(), "EndPullUpUI");
  _detail.Close();
  _view->ListView().Lower(doMotion, {*this, [this, doCloseScene] {
                                       if (doCloseScene) Main().CloseScene(ProjectScene::Pocket());
                                     }});
}

// ---- List

void PocketPresenter::RequestItemList(const std::string& category) {
  struct Kind {
    const char *Key, *Type, *Category;
  };
  static constexpr Kind KINDS[]{
      {"all", "all", nullptr},
      {"instant", "instant", nullptr},
      {"heal", "instant", "heal"},
      {"harvest", "material", "harvest"},
      {"food", "material", "food"},
      {"craft", "material", "craft"},
      {"crystal", "material", "crystal"},
      {"cooking", "cooking", nullptr},
      {"fishing", "fishing", nullptr},
  };
  _category = category.empty() ? "all" : category;
  _isAnother = true;
  const auto* const known = std::ranges::find(KINDS, _category, &Kind::Key);
  const Kind kind = known == std::end(KINDS) ? KINDS[0] : *known;
  _items.Open([this, kind](int page, int size) {
    UserItemListCommand command{.Type = kind.Type, .Page = page, .Size = size};
    if (kind.Category) command.Category = kind.Category;
    return Send(command);
  });
}

// ---- Item

void PocketPresenter::OnSelectedItem(const Item& item) {
  static constexpr std::string_view FOR_PLANTS[]{"boost", "luck", "shizukusan"};
  if (_detail.IsOpen()) return;
  const bool isForPlant = std::ranges::find(FOR_PLANTS, item->Category) != std::end(FOR_PLANTS);
  const auto stamina = Main().GetUserStamina();
  const PocketUse use{.IsUsable = UsedItem::IsUsedAtOnce(item->Category) || (isForPlant && Main().IsSelfArea()),
                      .IsStaminaMax = stamina && stamina->Value >= stamina->Max,
                      .IsGaugeMax = Ask(ProjectScene::Abundance(), "IsMax", false),
                      .IsUnlimited = stamina && stamina->IsActiveUnlimitedStamina()};
  _view->DetailView().UpdateData(item, use);
  _detail.Open(_view->DetailView(), SceneCanvas::Pocket::Base, 0);
}

/// Uses an item. If it works on plants, the player chooses one in the garden.
void PocketPresenter::OnClickUseButton(const Item& item) {
  _detail.Close();
  if (UsedItem::IsUsedAtOnce(item->Category)) {
    UsedItem(Main()).Use(*item);
  } else if (!item->Target.empty()) {
    const auto carried = std::make_shared<UserItemData>();
    carried->Code = item->Code;
    carried->Quantity = item->Quantity;
    carried->Category = item->Category;
    Pipe(ProjectScene::AreaUI(), "EnterItemMode", carried, nullptr);
  } else {
    return;
  }
  HideUIMotion(true, true, true);
}

void PocketPresenter::RequestRemoveItem(const Item& item) {
  const UserItemRemoveCommand command{.Quantity = item->Quantity, .Code = item->Code.substr(0, item->Code.find(':'))};
  Send(command,
       {*this,
        [this](const auto&) {
          _detail.Close();
          RequestItemList(_category);
        }},
       {*this, [this](const VeskClientException& why) {
          // After a lost answer the items may be deleted, and the player reads a general error.
          if (!why.IsOutcomeUnknown()) ShowErrorToast("削除に失敗しました");
          _detail.Close();
        }});
}

REGISTER_COMPONENT(PocketView);
REGISTER_COMPONENT(PocketPresenter);

}  // namespace Halvo
