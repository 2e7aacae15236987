#pragma once
#include "game/framework/RootPresenter.h"

namespace Halvo {

/// Root presenter for scenes that run without the rest of the game, in tests and with `--call`. They can fill its model
/// and see what was requested. Requests to the server are passed to `Answer`; without it they stay unanswered.
class MainPresenterMock : public RootPresenter {
 public:
  static inline Callback<void(const std::shared_ptr<ServerRequestCommand>&)> Answer;

  std::vector<std::string> Entered;  // areas that were requested by RequestAreaEnter()

  MainPresenterMock() { Model.IsSelfArea = Model.IsUserArea = true; }
  void OnInitialize() override {}

  // ---- IMainPresenter
  /// Created by the first call.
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
  // Requests are kept, since a destroyed one reports that its answer was lost.
  std::vector<std::shared_ptr<ServerRequestCommand>> _asked;
};

}  // namespace Halvo
