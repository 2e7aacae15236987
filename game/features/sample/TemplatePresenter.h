#pragma once
#include "game/features/sample/TemplateView.h"
#include "game/framework/BasePresenter.h"

namespace Halvo {

/// State of the screen. Subscribers of a value are notified of each change.
struct TemplateModel {
  ObservableValue<int> ClickCounter{0};
};

/// The smallest complete screen, as an example: a presenter with the logic, a view, and a model with the state. It
/// can't be reached in the game: ./run --scene Template
class TemplatePresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "Template"; }
  void OnInitialize() override;
  void Close() override;

  /// Other scenes call it by name: Pipe(ProjectScene::Parse("Template"), "Test", data).
  void Test(const OrderedMap<CallValue>& data);
  /// Sends commands. Their sample arguments are refused by every server.
  void SendSamples();
  void LogSample();

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  WeakRef<TemplateView> _view;  // the component of this class in the layout
  std::unique_ptr<TemplateModel> _model;
};

}  // namespace Halvo
