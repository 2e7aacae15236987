#include "game/core/records/SharedData.h"

#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"

namespace Halvo {
namespace {

constexpr std::pair<std::string_view, std::string_view> BY_TYPE[]{
    {"coin", "おとどけや報酬などで入手でき、zovのショップでアイテムを購入できます。"},
    {"tesselCoin", "ギフトや報酬などでも入手でき、アイテムの購入やガチャに使用できます。"},
    {"lune", "ギフトや報酬などで入手でき、ガチャを回す際に使用します。"},
    {"lunepart", "集めるとガチャを回す際に使用するルーンと交換ができます。"},
    {"skinset", "自身のプロフィールアイコンやお庭ボタンをデコれるアイテムです。"},
    {"design", "お庭帳の設計図から設定できます。\n所持している家具が設計図通りに配置されます。"},
};
constexpr std::pair<std::string_view, std::string_view> BY_CODE[]{
    {"furniture", "もようがえで配置できます。"},
    {"cloth", "見ためでトブにきせかえることができます。"},
    {"faceparts", "見ためでトブにきせかえることができます。"},
    {"farmanimal", "どうぶつからお庭に出すことができます。"},
    {"soil", "もようがえで配置でき、植物を植えることができます。"},
};

}  // namespace

void ResponseData::ReadLists(const Json& reply) {
  static constexpr std::array<std::string_view, 7> KEYS{"quest.add",   "quest.proceed",          "quest.complete",
                                                        "abundance",   "presentchance.complete", "user.stamina.update",
                                                        "user.levelup"};
  const auto isList = [](const JsonMember& member) { return std::ranges::find(KEYS, member.Key) != KEYS.end(); };
  if (std::ranges::none_of(reply.Map(), isList)) return;
  auto lists = std::make_shared<ReplyLists>();
  FillRecord(reply, *lists);
  Lists = std::move(lists);
}

std::string BaseItemData::Description() const {
  if (!RawDescription.empty()) return RawDescription;
  for (auto& [type, text] : BY_TYPE) {
    if (Type == type) return std::string(text);
  }
  for (auto& [start, text] : BY_CODE) {
    if (Code.starts_with(start)) return std::string(text);
  }
  return {};
}

bool BaseItemData::IsExpired() const { return End && *End < Time::ToMilliseconds(VeskClock::UtcNow()); }

std::shared_ptr<BaseItemData> BaseItemData::GetItemData() const { return std::make_shared<BaseItemData>(*this); }

std::shared_ptr<DropData> DropData::Clone() const {
  auto drop = std::make_shared<DropData>();
  drop->Type = Type;
  drop->Value = Value;
  drop->Divide = Divide;
  drop->Code = Code;
  drop->Method = Method;
  drop->Name = Name;
  drop->Rare = Rare;
  drop->Thumbnail = Thumbnail;
  return drop;
}

std::string LockData::ToString() const {
  std::string text = "{";
  const auto add = [&](std::string_view key, const std::string& value) {
    text += StringUtility::join(text.size() > 1 ? "," : "", "\"", key, "\":\"", value, "\"");
  };
  if (!Type.empty()) add("type", Type);
  add("level", TextOf(Level));
  if (!Quest.empty()) add("quest", Quest);
  add("complete", TextOf(Complete));
  if (!Description.empty()) add("description", Description);
  if (!Code.empty()) add("code", Code);
  return text + "}";
}

int64_t UnlimitedStaminaData::LeftMilliSec() const {
  return std::chrono::duration_cast<std::chrono::milliseconds>(ExpireOffset() - VeskClock::UtcNow()).count();
}

bool StaminaData::IsActiveUnlimitedStamina() const {
  return UnlimitedStamina && UnlimitedStamina->IsActive && UnlimitedStamina->ExpireOffset() > VeskClock::UtcNow();
}

std::shared_ptr<StaminaData> UserStaminaUpdateData::ConvertStaminaData() const {
  auto data = std::make_shared<StaminaData>();
  if (Stamina) {
    data->Min = Stamina->Min;
    data->Max = Stamina->Max;
    data->Value = Stamina->Value;
    data->Time = Stamina->Time;
  }
  data->StaminaInterval = StaminaInterval;
  data->UnlimitedStamina = UnlimitedStamina;
  return data;
}

}  // namespace Halvo

COMPILE_RECORD(Halvo::ReplyLists)
