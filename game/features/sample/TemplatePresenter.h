#pragma once
#include "game/features/sample/TemplateView.h"
#include "game/framework/BasePresenter.h"

namespace Halvo {

/// What a screen knows. Whoever subscribes to a value hears each change.
struct TemplateModel {
  ObservableValue<int> ClickCounter{0};
};

/// The smallest whole screen, for those who want to build one: a presenter that steers, a view that shows, and a model
/// that remembers. No way in the game leads here: ./run --scene Template
class TemplatePresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "Template"; }
  void OnInitialize() override;
  void Close() override;

  /// Others call it by its name: Pipe(ProjectScene::Parse("Template"), "Test", data).
  void Test(const OrderedMap<CallValue>& data);
  /// How commands are sent, with arguments that no server likes.
  void SendSamples();
  void LogSample();

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  WeakRef<TemplateView> _view;  // the layout's component of this kind
  std::unique_ptr<TemplateModel> _model;
};

}  // namespace Halvo
