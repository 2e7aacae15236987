#include "game/protocol/records/AvatarData.h"

namespace Halvo {

void FacepartsData::SetValue(const std::string& key) {
  if (key.starts_with("faceparts_eye")) Eye = key;
  else if (key.starts_with("faceparts_mouth")) Mouth = key;
}

void FacepartsData::Remove(const std::string& key) {
  if (Eye == key) Eye.reset();
  else if (Mouth == key) Mouth.reset();
}

template <class T> static std::shared_ptr<T> CopyOf(const std::shared_ptr<T>& record) {
  return record ? std::make_shared<T>(*record) : nullptr;
}

std::shared_ptr<BodyData> BodyData::Clone() const {
  auto copy = std::make_shared<BodyData>(*this);
  copy->Color = CopyOf(Color);
  copy->Position = CopyOf(Position);
  copy->Part = CopyOf(Part);
  copy->Faceparts = CopyOf(Faceparts);
  return copy;
}

std::shared_ptr<AvatarData> AvatarData::Clone() const {
  auto copy = std::make_shared<AvatarData>();
  copy->Code = Code;
  copy->Name = Name;
  copy->ZamuId = ZamuId;
  copy->Body = Body ? Body->Clone() : nullptr;
  copy->Direction = Direction;
  copy->IsSelf = IsSelf;
  copy->IsGod = IsGod;
  copy->HasFishingTempRod = HasFishingTempRod;
  copy->IsDefault = IsDefault;
  return copy;
}

}  // namespace Halvo
