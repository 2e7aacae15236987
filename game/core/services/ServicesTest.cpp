// Tests of preferences, error messages, URLs, dates and encryption.
#include <gtest/gtest.h>

#include <set>

#include "engine/base/Uptime.h"
#include "engine/data/JsonSerialization.h"
#include "game/core/names/Constant.h"
#include "game/core/names/EnumType.h"
#include "game/core/names/ProjectScene.h"
#include "game/core/records/SharedData.h"
#include "game/core/services/BinaryUtility.h"
#include "game/core/services/ColorUtility.h"
#include "game/core/services/DictionaryExtension.h"
#include "game/core/services/ErrorMessages.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/LockUtility.h"
#include "game/core/services/Settings.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/URLConfiguration.h"
#include "game/core/services/UserSettings.h"
#include "game/core/services/VeskClock.h"

using namespace Halvo;

TEST(Preferences, AreStoredUnderTheirKeys) {
  EXPECT_FALSE(LocalPreferences::IsMuteBgm.Get() || LocalPreferences::IsMuteBgm.Exists());
  LocalPreferences::IsMuteBgm.Set(true);
  EXPECT_EQ(KeyValueStore::Int("Halvo.LocalPreferences.IsMuteBgm"), 1);
  KeyValueStore::SetInt("Halvo.LocalDebugPreferences.NotchMode", 2);
  EXPECT_TRUE(LocalDebugPreferences::NotchMode.Get());
  LocalPreferences::CurrentStartUpProgress.Set(StartUpProgress::WaitPutAvatar);
  EXPECT_EQ(KeyValueStore::Int("Halvo.LocalPreferences.CurrentStartUpProgress"), 33);

  const auto& checked = LocalPreferences::AccountLinkLastChecked;
  const DateTime moment(Ticks(1'234'567'890'123'456'7));
  checked.Set(moment);
  EXPECT_EQ(checked.Get(), moment);
  checked.Set(DateTime());
  EXPECT_EQ(KeyValueStore::Text("AccountLinkLastChecked"),
            "5233041986427387904");  // ticks since the year 1, marked as UTC
  checked.Set(std::nullopt);
  EXPECT_FALSE(checked.Get());
  KeyValueStore::SetText("AccountLinkLastChecked", "yesterday");
  EXPECT_FALSE(checked.Get());
}

TEST(ErrorMessages, ContainAllDetails) {
  std::set<std::string_view> keys;
  for (auto& [key, text] : ErrorMessages::All()) {
    EXPECT_TRUE(keys.insert(key).second) << key;
    EXPECT_FALSE(text.empty()) << key;
  }
  EXPECT_EQ(ErrorMessages::getMessage("point.noStamina"), "スタミナが足りません");
  EXPECT_EQ(ErrorMessages::getMessage("Point.noStamina"), "error.Point.noStamina");
  EXPECT_EQ((VeskClientException{"shop.termEnd", nullptr, true, true}.Message()), "購入期間が終了しました");
  EXPECT_EQ((VeskClientException{"Other"}.Message()), "内部エラーが発生しました\nエラーコード#Other");
  for (auto [status, name] : {std::pair{1000, "Normal"},
                              {1006, "Abnormal"},
                              {1011, "ServerError"},
                              {1015, "TlsHandshakeFailure"},
                              {1012, "Other"},
                              {0, "Other"}}) {
    EXPECT_EQ(NameOf(ToWebsocketExceptionCode(status)), name);
  }
}

TEST(Addresses, PointToTheContentServer) {
  Settings::Set("contentHost", "c");
  Settings::Set("upcontentHost", "u");
  UserSettings::Host = "game:1";
  EXPECT_EQ(URLConfiguration::ServerUrl(), std::vector<std::string>{"wss://game:1/"});
  EXPECT_EQ(ContentConfiguration::JsonUrl("furniture_portal_garden"),
            "https://c/content/item/furniture/json/furniture_portal_garden.json");
  EXPECT_EQ(ContentConfiguration::PngUrl("furniture_landsky_1908"),
            "https://c/content/item/furniture/object/1x/furniture_landsky_1908.png");
  EXPECT_EQ(ContentConfiguration::PngUrl("plant_rose", 2),
            "https://c/content/item/plant/object/2x/plant_rose_level2.png");
  EXPECT_EQ(URLConfiguration::GetUserThumbnailURL("abc", "left"), "");
  EXPECT_TRUE(URLConfiguration::GetUserThumbnailURL("abcdef", "left")
                  .starts_with("https://u/upcontent/thumb/body/left/ab/cd/abcdef.png?"));
  EXPECT_TRUE(URLConfiguration::GetUserAreaDesignThumbnailURL("design-3", "abcd")
                  .starts_with("https://u/upcontent/thumb/design/3/ab/cd/abcd.png?"));

  struct Case {
    const char *type, *code, *thumbnail, *url;
  };
  for (auto& [type, code, thumbnail, url] : std::vector<Case>{
           {"lost", "x", "", ""},
           {"", "", "", ""},
           {"coin", "x", "", "https://c/content/item/status/2x/icon_divur.png"},
           {"skinset", "sky", "t", "https://c/content/item/skin/img/2x/sky.png"},
           {"itemset", "itemset_a", "t", "https://c/content/item/itemset/img/2x/t.png"},
           {"plant", "plant_rose", "", "https://c/content/item/plant/img/2x/plant_rose.png"},
           {"", "plant_rose", "t", "https://c/content/item/plant/img/2x/t.png"},
       }) {
    BaseItemData item;
    item.Type = type;
    item.Code = code;
    item.Thumbnail = thumbnail;
    EXPECT_EQ(URLConfiguration::GetItemThumbnailURL(item, true), url);
  }
}

TEST(VeskClock, NotifiesWhenTheServersTimeJumps) {
  Owner owner;
  int jumps = 0;
  VeskClock::Jumped.Subscribe(owner, [&] { ++jumps; });
  const int64_t now = Time::ToMilliseconds(VeskClock::UtcNow());
  for (const auto& [time, expected] : {std::pair{now + 1'000, 0}, {now + 86'400'000, 1}, {now, 2}}) {
    VeskClock::Adjust(time);
    EXPECT_EQ(jumps, expected) << time - now;
  }
}

TEST(VeskClock, FollowsTheServersTime) {
  setenv("TZ", "Asia/Tokyo", 1);
  tzset();
  int64_t device = 1'000'000;
  Time::SetClock([&] { return Time::FromMilliseconds(device); });
  VeskClock::Adjust(device + 90'000);
  device += 5'000;
  EXPECT_EQ(Time::ToMilliseconds(VeskClock::UtcNow()), device + 90'000);
  const DateTime before = VeskClock::UtcNow();
  Time::SetUptime([passed = Time::Uptime()] { return passed; });
  device += 86'400'000;
  EXPECT_EQ(VeskClock::UtcNow(), before) << "somebody has set the clock, no day has passed";
  Time::SetUptime(nullptr);
  for (auto [hour, slot] : {std::pair{4, TimeSlot::Pm}, {5, TimeSlot::Am}, {18, TimeSlot::Am}, {19, TimeSlot::Pm}}) {
    VeskClock::Adjust((hour + 24 - 9) * 3'600'000);
    EXPECT_EQ(VeskClock::GetTimeSlotNow(), slot) << hour;
  }
  Time::SetClock(nullptr);
}

TEST(Dates, AreFormattedForDisplay) {
  constexpr double NEW_YEAR = 1'577'836'800'000;  // 2020-01-01 00:00 UTC
  for (auto& [text, expected] : std::vector<std::pair<std::string, const char*>>{
           {DateUtility::formatDisitColon(59), "00:59"},
           {DateUtility::formatDisitColon(3600), "01:00:00"},
           {DateUtility::formatDisitColon(360000), "100:00:00"},
           {DateUtility::RestTime(2 * 86400 - 1), "あと1日"},
           {DateUtility::RestTime(86400 - 1), "あと23時間"},
           {DateUtility::RestTime(3600 - 1), "あと59:59"},
           {DateUtility::formatDisitJp(0, "あと"), ""},
           {DateUtility::formatDisitJp(5, "あと"), "あと05秒"},
           {DateUtility::formatDisitJp(61, ""), "01分01秒"},
           {DateUtility::formatDisitJp(86399, ""), "23時間59分"},
           {DateUtility::formatDisitJp(86400, ""), "1日"},
           {DateUtility::formatForUnlimitedStamina(3599, "a"), "a59:59"},
           {DateUtility::formatForUnlimitedStamina(7200, "a"), "a2時間"},
           {DateUtility::EndTerm(NEW_YEAR, 8, "まで", true), "<size=8>2020/01/01 09:00</size>まで"},
           {DateUtility::EndTermDay(NEW_YEAR, 8, ""), "<size=8>01月01日</size>"},
           {DateUtility::ResetTerm(NEW_YEAR + 6 * 3.6e6, 8), "<size=8>午後3時</size>"},
           {DateUtility::ResetTermOfWeek(NEW_YEAR, 8), "<size=8>水曜日午前9時</size>"},
       }) {
    EXPECT_EQ(text, expected);
  }
}

TEST(StringUtility, JoinsShortensAndEncrypts) {
  EXPECT_EQ(StringUtility::join("a", nullptr, 3, ',', true, 0.5), "a3,True0.5");
  EXPECT_EQ(StringUtility::ApplyEllipsis("abcde", 5, "…"), "abcd…");
  EXPECT_EQ(StringUtility::ApplyEllipsis("庭とも", 4, "…"), "庭とも");
  EXPECT_EQ(StringUtility::FormatLimitOverValue(1000, 999, "+"), "999+");
  EXPECT_EQ(StringUtility::ColorTag(YRColor::GoldE2B761, "x"), "<color=#E2B761>x</color>");

  Settings::Set("logPackPassword", "secret");
  Settings::Set("logPackSalt", "salt");
  for (const char* text : {"", "庭のログ", "exactly sixteen!"}) {
    EXPECT_EQ(StringUtility::Decrypt(StringUtility::Encrypt(text)), text);
  }
  EXPECT_EQ(StringUtility::Encrypt("").size(), 24u);
  EXPECT_FALSE(StringUtility::Decrypt("????"));
  EXPECT_FALSE(StringUtility::Decrypt("AAAA"));
}

TEST(PartialEnum, HasOneObjectPerValue) {
  EXPECT_EQ(&ProjectScene::Parse("Area"), &ProjectScene::Area());
  EXPECT_EQ(&ProjectScene::Parse("Template"), &ProjectScene::Parse("Template"));
  EXPECT_FALSE(ProjectScene::IsDefined("Template") || ProjectScene::IsDefined("area"));
  EXPECT_EQ(ProjectScene::GetNames().size(), 38u);
  EXPECT_EQ(ProjectScene::GetNames().front() + ProjectScene::GetNames().back(), "MainSpotShop");
  EXPECT_EQ(ShopType::GetValues().back(), &ShopType::Gem());
  EXPECT_EQ(ShopType::Gem().ToString(), "gem");
}

TEST(Colours, ConvertToNumbers) {
  const SimpleColor half = ColorUtility::UintToSimpleColor(0xFF123456, 0.5f);
  EXPECT_EQ(half, SimpleColor(18, 52, 86, 127));
  EXPECT_EQ(ColorUtility::ColorToUint(half), 0x7F123456u);
  EXPECT_EQ(ColorUtility::UintToColor(0xFF000000, 1), ColorUtility::UintToColor(0, 1));
  EXPECT_EQ(SimpleColor(Colour{0.999f, 0, 1, 1}).R, 254);
}

TEST(Locks, ApplyBelowTheirLevel) {
  DataList<LockData> locks;
  for (auto [type, level, complete] : std::vector<std::tuple<const char*, int, bool>>{{"license", 1, false},
                                                                                      {"license", 2, true},
                                                                                      {"garden", 9, false},
                                                                                      {"garden", 10, true},
                                                                                      {"quest", 3, false},
                                                                                      {"quest", 4, true},
                                                                                      {"other", 5, false}}) {
    auto& lock = *locks.emplace_back(std::make_shared<LockData>());
    lock.Type = type;
    lock.Level = level;
    lock.Complete = complete;
  }
  std::string left;
  for (auto& lock : LockUtility::GetUserLockDataList(locks, 9)) left += lock->Type + std::to_string(lock->Level) + " ";
  EXPECT_EQ(left, "license1 garden10 quest3 ");
  EXPECT_EQ(RewardUtility::GetQuantityText(3, 5) + RewardUtility::GetQuantityText(5, 3) +
                RewardUtility::GetQuantityText(0, 0),
            "x3~x5");
}

TEST(DictionaryExtension, ConvertsCompatibleValues) {
  const auto json = Json::Parse(R"({"real":2.5,"text":" 12 ","yes":"TRUE","on":true,"null":null,"big":3e9,"list":[]})");
  using Read = DictionaryExtension;
  EXPECT_TRUE(Read::GetInt32(*json, "real") == 2 && Read::GetInt32(*json, "text") == 12 &&
              Read::GetInt32(*json, "on") == 1);
  EXPECT_TRUE(Read::GetInt32(*json, "null", 7) == 0 && Read::GetInt32(*json, "none", 7) == 7);
  EXPECT_TRUE(Read::GetSingle(*json, "real") == 2.5f && Read::GetSingle(*json, "none", 1.5f) == 1.5f);
  EXPECT_TRUE(Read::GetBoolean(*json, "yes") && Read::GetBoolean(*json, "real") &&
              !Read::GetBoolean(*json, "null", true));
  EXPECT_THROW(Read::GetInt32(*json, "big"), JsonError);
  EXPECT_THROW(Read::GetSingle(*json, "list"), JsonError);
  EXPECT_THROW(Read::GetBoolean(*json, "text"), JsonError);
}

TEST(BinaryUtility, RoundTripsValues) {
  PriceData price;
  price.Coin = 120;
  const Bytes bytes = BinaryUtility::Serialize(price);
  EXPECT_EQ(BinaryUtility::Deserialize<PriceData>(bytes)->Coin, 120);
  EXPECT_FALSE(BinaryUtility::Deserialize<TermData>(bytes));
  EXPECT_FALSE(BinaryUtility::Deserialize<PriceData>(bytes.substr(0, bytes.size() - 2)));
}
