#pragma once
#include "game/features/help/FaqView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/ModalOpener.h"

namespace Halvo {

/// Presenter of the help. Other scenes open it at its first page or at a certain chapter.
class FaqPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "Faq"; }
  void OnInitialize() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }
  void Publish(MethodTable& methods) override;

  void Open();
  void OpenManualPage(const std::string& code, float delay);
  void OpenQAPage(const std::string& code, bool isFadeScreen, float delay);

  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  using List = std::shared_ptr<FaqListData>;
  enum class Backdrop { None, Falls };

  Task<> OpenPage(std::string type, std::string code, Backdrop curtain, float delay);
  Task<> ShowChapters(std::string type);
  Task<List> Load(std::string type);
  void ShowCategoryList(const std::string& type, const FaqListData& list);
  void OnClickClose();
  void HideUIMotion(bool doMotion);

  WeakRef<FaqView> _view;
  std::map<std::string, List> _lists;  // lists of chapters by type
  std::string _openContentCode;        // code of the requested chapter
  TaskHandle _opening;
  ScopedSubscription _reading;
  ScreenLock _leaving;
};

}  // namespace Halvo
