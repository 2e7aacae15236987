#include "game/avatar/balloons/SpeechBalloon.h"

#include "game/core/names/Constant.h"
#include "game/protocol/records/BalloonProperty.h"

namespace Halvo {

void SpeechBalloon::Detach(const Node& speaker, bool worldPositionStays) {
  if (std::exchange(_isDetached, true) || !View) return;
  Node& balloon = View->Host();
  _scale = balloon.Scale().x;
  _offset = balloon.Position().Flat();
  balloon.SetParent(speaker.Parent(), worldPositionStays);
  View->SetSortingLayer(SortingLayerDefine::Info);
  UpdateScale(speaker);
  UpdatePosition(speaker);
}

void SpeechBalloon::UpdatePosition(const Node& speaker) const {
  if (!_isDetached || !View) return;
  const Vec2 scale = speaker.Scale();
  View->Host().SetPosition(speaker.Position() + Vec3(_offset.x * scale.x, _offset.y * scale.y));
}

void SpeechBalloon::UpdateScale(const Node& speaker) const {
  if (!_isDetached || !View) return;
  const float scale = _scale * speaker.Scale().x;
  View->Host().SetScale({scale, scale});
}

void SpeechBalloon::SetFont(std::string_view font) const {
  if (!View) return;
  font == "A-OTF-UDShinMGoPr6N-DeBold" ? View->SetShinMaruGoFont() : View->SetSystemFont();
}

void SpeechBalloon::Customize(const BalloonProperty& property, const Node& speaker, float unit) {
  if (!View) return;
  View->UpdateBalloon(property.Type, true);
  View->Reverse(property.IsReverse);
  View->SetNameLabelColor(property.NameLabelColor);
  const Vec3 place = View->Host().Position() * unit;
  const Vec3 wanted(float(property.X.value_or(place.x)), float(property.Y.value_or(place.y)), place.z);
  if (!_isDetached) {
    View->Host().SetPosition(wanted);
    if (property.Scale) View->Host().SetScale({*property.Scale, *property.Scale});
    return;
  }
  _offset = wanted.Flat();
  UpdatePosition(speaker);
  if (property.Scale) _scale = *property.Scale;
  UpdateScale(speaker);
}

}  // namespace Halvo
