#include "game/ui/toolkit/SearchDrawer.h"

#include "engine/base/Strings.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

static constexpr float SLIDE = 0.05f, WIDEN = 0.15f, HEIGHT = 38;

void SearchDrawer::Initialize() {
  _searchToggleButton->OnClick([this] { _searchTextField->IsActive() ? Close() : Open(); });
  if (!_searchTextField) {
    _searchTextField = UIComponentFactory::Instance().CreateInputField(256, 32, "検索", 70);
    _searchTextField->SetFontFamily("Arial", "Arial").SetAlignment(TextAnchor::Left);
    _searchTextField->AddTo(*this);
    _searchTextField->SetPosition(_searchToggleButton->X() + _searchToggleButton->Width(), -6);
  }
  _searchTextField->OnEndEdit = [this](const std::string& word) { Search(std::string(Strings::Trim(word))); };
  _searchTextField->Hide();
}

void SearchDrawer::Clear() {
  if (_searchTextField->InputField().Focused()) return;
  ForgetWord();
  _searchTextField->SetInputText("");
}

void SearchDrawer::Search(const std::string& word) {
  if (std::exchange(_word, word) != word) OnSearch(word);
}

void SearchDrawer::Widen(float width, Callback<void()> done) {
  Motion::Cancel(Host(), Channel::Size);
  Motion::Cancel(_image->Host(), Channel::Size);
  Motion::Resize(_image->Host(), {width, HEIGHT}, WIDEN).With(Ease::InOutQuad);
  Motion::Resize(Host(), {width, HEIGHT}, WIDEN).With(Ease::InOutQuad).OnEnd(std::move(done));
}

void SearchDrawer::Show() {
  BaseUIComponent::Show();
  Motion::Cancel(Host(), Channel::XY);
  Motion::MoveX(Host(), 0, SLIDE).With(Ease::InOutQuad);
  Open();
}

void SearchDrawer::Hide() {
  if (!IsActive()) return;
  _word.clear();
  _searchTextField->Hide();
  _searchTextField->SetInputText("");
  _searchArrowText->SetText("É");
  Widen(60);
  Motion::Cancel(Host(), Channel::XY);
  Motion::MoveX(Host(), Width(), SLIDE).With(Ease::InOutQuad).OnEnd([this] { BaseUIComponent::Hide(); });
}

void SearchDrawer::Open() {
  _searchTextField->Show();
  _searchArrowText->SetText("Ç");
  Widen(320);
}

void SearchDrawer::Close() {
  _searchArrowText->SetText("É");
  Widen(60, [this] {
    _searchTextField->Hide();
    _searchTextField->SetInputText("");
    Search("");
  });
}

REGISTER_COMPONENT(SearchDrawer);

}  // namespace Halvo
