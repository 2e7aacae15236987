#include "game/features/help/FaqPages.h"

#include "game/core/services/Logger.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

// ---- First page

void FaqTopView::Initialize() {
  _manualButton->OnClick([this] { OnClickCategory(FaqConst::CategoryManual); });
  _qaButton->OnClick([this] { OnClickCategory(FaqConst::CategoryQA); });
}

// ---- Scrolling columns

void FaqColumn::Initialize(float gap) {
  constexpr float BESIDE_THE_GUIDE = 45, EDGE = 13;
  _scrollContainer = UIComponentFactory::Instance().CreateVerticalLayout(YRAlignment::Left, false, false);
  _scrollContainer->SetPadding({.Left = BESIDE_THE_GUIDE, .Top = EDGE, .Bottom = EDGE, .Paddings = {gap}});
  Scroll().SetContent(*_scrollContainer);
}

void FaqColumn::Refresh(bool toTop) {
  _scrollContainer->Refresh();
  Scroll().SetViewportSize(_scrollContainer->Width(), _scrollContainer->Height(), toTop);
}

YRThickButton& FaqCategoryListView::AddCategoryButton(const FaqCategoryData& category) {
  auto& entry = UIComponentFactory::Make<FaqCategoryButton>("help/Category");
  entry.SetIconText(std::to_string(_scrollContainer->ListCount() + 1));
  entry.Button().SetText(category.Name);
  _scrollContainer->AddLeft(entry);
  return entry.Button();
}

// ---- Manual

void FaqManualContentView::UpdateData(const FaqItemData& item, const PictureLoader& load, float loadStartDelay) {
  Question = item.Question;
  _descriptionText->SetText(item.Description);
  _figureImage->SetImage(nullptr);
  _loading.Cancel();
  if (!item.Img.empty()) _loading = Start(*this, LoadPicture(item.Img, load, loadStartDelay));
}

Task<> FaqManualContentView::LoadPicture(std::string name, PictureLoader load, float delay) {
  co_await Seconds(delay);
  const auto picture = co_await Try(load(name));
  if (picture && *picture.Value) _figureImage->SetImage(*picture.Value);
  else Log::Error("Not found faq image ", name);
}

void FaqManualView::Initialize(FaqManualContentView::PictureLoader loader) {
  constexpr float GAP = 16, ABOVE = -14;
  _loadPicture = std::move(loader);
  const Vec2 slide = Template::Load("help/Slide")->Original().RectangleOrNull()->Size();
  _slideController->Initialize(401, 231, false);
  _slideController->Setup(slide.x, slide.y, GAP, ABOVE);
  _slideController->OnTappedHandler = [this] { _slideController->Next(); };
  _slideController->OnTurn = [this](int way) {
    _dots->Turn(way, _slideController->CurrentIndex() + 1, _slideController->Duration / 2);
  };
  _dots = Node::Create("dots").Add<PageDots>();
  _dots->AddTo(*_pager);
  _dots->LargeCellSize = 8;  // large dots, because new players don't expect further pages
}

void FaqManualView::UpdateContent(const FaqCategoryData& category) {
  constexpr float APART = 0.25f, MAX_LENGTH = 1;
  ResetContent();
  float delay = 0;
  for (auto& item : category.List) {
    auto& slide = UIComponentFactory::Make<FaqManualContentView>("help/Slide");
    slide.UpdateData(*item, _loadPicture, delay);
    _slides.push_back(slide);
    delay = std::min(delay + APART, MAX_LENGTH);
  }
  _slideController->Reset();
  _slideController->SetData(_slides);
  _dots->SetPages(int(_slides.size()));
}

void FaqManualView::ResetContent() {
  for (auto& slide : _slides) {
    if (slide) slide->Host().Destroy();
  }
  _slides.clear();
  _slideController->SetData({});
}

// ---- Questions and answers

void FaqQAContentItem::SetItem(std::string iconText, YRColor color, std::string text) {
  _iconText->SetText(std::move(iconText));
  _iconBackground->SetYRColor(color);
  _text->SetText(std::move(text));
  _text->SetSize(_text->Width(), std::max(_text->Height(), TextHeight()));
}

void FaqQAContentView::Initialize() {
  _questionButton->OnClick([this] {
    _isOpen ? HideAnswer() : ShowAnswer();
    TappedQuestionHandler(*this);
  });
}

void FaqQAContentView::UpdateData(const FaqItemData& item) {
  _questionItem->SetItem("Q", YRColor::PinkFF7C79, item.Question);
  _answerItem->SetItem("A", YRColor::Green78DBAD, item.Answer);
  HideAnswer();
}

void FaqQAContentView::ShowAnswer() {
  constexpr float AROUND = 34, APART = 2;
  _isOpen = true;
  _answerBackground->Show();
  _answerBackground->SetSize(_answerBackground->Width(), _answerItem->TextHeight() + AROUND);
  _answerItem->Show();
  SetSize(Width(), _questionButton->Height() + APART + _answerBackground->Height());
}

void FaqQAContentView::HideAnswer() {
  _isOpen = false;
  _answerBackground->Hide();
  _answerItem->Hide();
  SetSize(Width(), _questionButton->Height());
}

void FaqQAView::UpdateContent(const FaqCategoryData& category) {
  for (auto& item : category.List) {
    auto& row = UIComponentFactory::Make<FaqQAContentView>("help/Question");
    row.Initialize();
    row.TappedQuestionHandler = [this](FaqQAContentView& tapped) { OnTappedQuestion(tapped); };
    row.UpdateData(*item);
    _scrollContainer->AddLeft(row);
  }
  Refresh(true);
}

/// Scrolls the clicked question to the top if the column is long enough.
void FaqQAView::OnTappedQuestion(FaqQAContentView& row) {
  Refresh();
  const float hidden = _scrollContainer->Height() - Scroll().Height();
  if (hidden <= 0) return;
  Scroll().SetVerticalScrollPosition(std::clamp(1 + row.Y() / hidden, 0.f, 1.f), true, 0.15f, Ease::InOutCirc);
}

void FaqQAView::ResetContent() {
  _scrollContainer->ResetAll();
  Refresh(true);
}

REGISTER_COMPONENT(FaqTopView);
REGISTER_COMPONENT(FaqCategoryButton);
REGISTER_COMPONENT(FaqCategoryListView);
REGISTER_COMPONENT(FaqManualContentView);
REGISTER_COMPONENT(FaqManualView);
REGISTER_COMPONENT(FaqQAContentItem);
REGISTER_COMPONENT(FaqQAContentView);
REGISTER_COMPONENT(FaqQAView);

}  // namespace Halvo
