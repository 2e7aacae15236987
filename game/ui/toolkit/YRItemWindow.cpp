#include "game/ui/toolkit/YRItemWindow.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

void YRItemWindow::Initialize(WeakRef<ITextureLoader> textureLoader) {
  _textureLoader = std::move(textureLoader);
  _closeButton->OnClick([this] {
    OnCloseHandler();
    Hide();
  });
}

void YRItemWindow::SetData(const BaseItemData& data) {
  const auto item = data.GetItemData();
  _nameText->SetText(item->Name);
  _descriptionText->SetText(item->Description());
  _copyrightText->SetText(item->Copyright);
  item->Copyright.empty() ? _copyrightText->Hide() : _copyrightText->Show();
  item->End ? _thumbnailImage->ShowLimitedRibbon() : _thumbnailImage->HideLimitedRibbon();
  _thumbnailImage->LoadItem(*item, _textureLoader);
}

YRLabelImage& YRLabelImage::Initialize(std::string text, uint32_t imageColor, int fontSize, uint32_t labelColor,
                                       float imageAlpha) {
  _image->SetColor(imageColor, imageAlpha).SetImageType(Fill::Sliced);
  _labelText->SetFontSize(fontSize).SetColor(labelColor).SetText(std::move(text));
  return *this;
}

YRLabelImage& YRLabelImage::UpdateLabelSetting(float x, float y, float labelWidth, float labelHeight,
                                               TextAnchor labelTextAnchor) {
  _labelText->SetSize(labelWidth, labelHeight);
  _labelText->SetAlignment(labelTextAnchor).SetPosition(x, y);
  return *this;
}

REGISTER_COMPONENT(YRItemWindow);
REGISTER_COMPONENT(YRItemThumbnail);
REGISTER_COMPONENT(YRLabelImage);
REGISTER_COMPONENT(YRIconLabel);

}  // namespace Halvo
