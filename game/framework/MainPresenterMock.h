#pragma once
#include "game/framework/RootPresenter.h"

namespace Halvo {

/// A root presenter for scenes that run without the rest of the game. Tests and `--call` fill its model and see what
/// was asked for. Requests go to Answer; without one they are never answered.
class MainPresenterMock : public RootPresenter {
 public:
  static inline Callback<void(const std::shared_ptr<ServerRequestCommand>&)> Answer;

  std::vector<std::string> Entered;  // the areas that were asked for

  MainPresenterMock() { Model.IsSelfArea = Model.IsUserArea = true; }
  void OnInitialize() override {}

  // ---- IMainPresenter
  /// Made for the first who needs it.
  Halvo::ContentLoader* ContentLoader() override;
  void OnLowMemory() override {}
  void OnStartPresenter(WeakRef<IPresenter> presenter) override;
  void OpenClient() override {}
  void ExecuteCommand(std::shared_ptr<ServerRequestCommand> command) override {
    _asked.push_back(command);
    if (Answer) Answer(command);
  }
  void Receive(const std::string&, const Json&) override {}
  void Receive(const std::shared_ptr<ServerRequestCommand>&, const std::shared_ptr<IResponse>&) override {}
  void OnEndDropItem(const std::vector<std::shared_ptr<DropData>>&) override {}
  void RequestFrontSetting(const std::vector<std::string>&) override {}
  void RequestAreaEnter(const std::string& code, bool) override { Entered.push_back(code); }
  void RequestSelfAreaEnter() override { Entered.push_back("self"); }

 private:
  std::vector<std::shared_ptr<ServerRequestCommand>> _asked;  // dropped, they would say that they are lost
};

}  // namespace Halvo
