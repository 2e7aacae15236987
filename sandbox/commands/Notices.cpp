// Commands for announcements, presents, login bonuses, and the badges on the menus.
#include "game/protocol/commands/Notices.h"

#include "game/protocol/commands/Faq.h"
#include "game/protocol/commands/FrontSetting.h"
#include "game/protocol/commands/Notifications.h"
#include "sandbox/Events.h"
#include "sandbox/Fair.h"
#include "sandbox/Fishing.h"
#include "sandbox/News.h"
#include "sandbox/Places.h"
#include "sandbox/Rewards.h"
#include "sandbox/Shops.h"
#include "sandbox/Tasks.h"
#include "sandbox/records/Diary.h"
#include "sandbox/records/Relationships.h"

namespace Sandbox {
namespace {

struct GiftRow {
  std::string Code, Person, Description;
  Amounts Gives;
  int32_t Days = 0, Minutes = 0;
  bool Past = false;

  void Describe(auto& field) { FIELDS(field, Code, Person, Description, Gives, Days, Minutes, Past); }
};
struct BonusRow {
  std::string Type;
  Amounts Gives;
  bool Recommended = false;

  void Describe(auto& field) { FIELDS(field, Type, Gives, Recommended); }
};
/// Length of a limited login bonus, and the announcement that explains it.
struct BonusTermRow {
  std::string Type, News;
  int32_t Days = 0;

  void Describe(auto& field) { FIELDS(field, Type, News, Days); }
};
struct MilestoneRow {
  int32_t Days = 0;
  Amounts Gives;

  void Describe(auto& field) { FIELDS(field, Days, Gives); }
};
struct NoticesRows {
  std::vector<GiftRow> Gifts;
  std::vector<BonusRow> LoginBonus;
  std::vector<BonusTermRow> BonusTerms;
  std::vector<MilestoneRow> Milestones;

  void Describe(auto& field) { FIELDS(field, Gifts, LoginBonus, BonusTerms, Milestones); }
};

// ---- Announcements

std::string UrlOf(const Game& game, const std::string& news) { return game.Address + "/news/" + news; }

std::shared_ptr<AnnounceItemButtonsData> ToButton(Transaction& transaction, const NewsRow& row) {
  auto button = std::make_shared<AnnounceItemButtonsData>();
  button->Type = row.Button;
  if (row.Button == "link") button->Url = UrlOf(transaction.World, row.Code);
  button->GachaCode = row.Gacha;
  button->ShopCode = row.Shop;
  button->AreaCode = row.Place;
  button->PromId = row.Promotion;
  const std::vector<std::string>& entered = transaction.Read<Diary>().Promotions;
  button->Disabled = std::ranges::find(entered, row.Promotion) != entered.end();
  return button;
}

/// Returns the period as clients print it. They show dates, so it ends on its last day, not when the next day begins.
std::shared_ptr<TermData> PrintedTerm(std::shared_ptr<TermData> term) {
  if (term) term->End -= double(DAY);
  return term;
}

bool IsThere(const NewsRow& row, int64_t now) { return row.Days <= 0 || SeasonAt(now, row.Days, row.Pause).IsOn(now); }
int64_t TermStart(const NewsRow& row, int64_t now) { return SeasonAt(now, row.Days, row.Pause).Start; }

/// Returns the name under which an announcement is stored as read. Recurring ones get their start time, so that each
/// time counts as new.
std::string ReadAs(const NewsRow& row, int64_t now) {
  return row.Days > 0 ? row.Code + " " + std::to_string(TermStart(row, now)) : row.Code;
}

AnnounceListData Announcements(Transaction& transaction) {
  const std::vector<std::string>& read = transaction.Read<Diary>().News;
  const int64_t created = transaction.Read<Player>().CreateTime;
  AnnounceListData reply;
  reply.IsFirstView = read.empty();
  const auto list = [&](const std::vector<NewsRow>& rows, DataList<AnnounceItemData>& to) {
    for (const NewsRow& row : rows) {
      if (!IsThere(row, transaction.Now) || IsForBonus(row)) continue;
      auto item = std::make_shared<AnnounceItemData>();
      item->Code = item->BannerUrl = row.Code;
      item->Title = row.Title;
      item->IconType = item->Type = row.Icon;
      item->Order = int32_t(to.size() + 1);
      item->Date = double(row.Days > 0 ? TermStart(row, transaction.Now) : created - int64_t(to.size()) * DAY);
      item->Buttons.push_back(ToButton(transaction, row));
      item->IsNew = std::ranges::find(read, ReadAs(row, transaction.Now)) == read.end();
      to.push_back(std::move(item));
    }
  };
  list(Tables::Get().News, reply.List);
  list(Tables::Get().Banners, reply.Banners);
  std::ranges::stable_sort(reply.List, std::greater(), &AnnounceItemData::Date);
  reply.Notification = int32_t(std::ranges::count_if(
      reply.List, [&](auto& item) { return item->Date > double(transaction.Read<Diary>().NewsListed); }));
  return reply;
}

/// Returns the recommendations. Clients show three, so each day begins with another one. On the first day there is only
/// one.
AnnounceLpListData Pickups(Transaction& transaction) {
  AnnounceLpListData reply;
  std::vector<const NewsRow*> rows;
  for (const NewsRow& row : Tables::Get().Pickups) {
    if (IsThere(row, transaction.Now)) rows.push_back(&row);
  }
  const size_t before = size_t(std::max<int64_t>(transaction.Read<Diary>().Days - 1, 0));
  const size_t count = std::min<size_t>(rows.size(), before > 0 ? rows.size() : 1);
  for (size_t i = 0; i < count; ++i) {
    const NewsRow& row = *rows[(before + i) % rows.size()];
    auto item = std::make_shared<AnnounceLpData>();
    item->Name = row.Title;
    item->Image = row.Code;
    if (row.Days > 0) item->Term = PrintedTerm(TermOf(SeasonAt(transaction.Now, row.Days, row.Pause)));
    item->Buttons.push_back(ToButton(transaction, row));
    reply.List.push_back(std::move(item));
  }
  return reply;
}

// ---- Presents

struct Present {
  std::string Code;
  GiftRow Row;
  int64_t Time;
  std::optional<int64_t> End;

  bool IsExpired(int64_t now) const { return End && *End <= now; }
};

std::vector<Present> PresentsFor(Transaction& transaction) {
  const std::vector<GiftRow>& rows = ReadTables<NoticesRows>().Gifts;
  const int64_t created = transaction.Read<Player>().CreateTime,
                free = transaction.Read<Player>().FreeSince(transaction.Now);
  std::vector<Present> presents;
  for (const GiftRow& row : rows) {
    const int64_t length = row.Days * DAY + row.Minutes * MINUTE;
    std::optional<int64_t> end;
    if (length > 0) end = free + length;  // players can't receive presents during the tutorial
    if (row.Past) end = created;
    presents.push_back({row.Code, row, created, end});
  }
  const std::vector<int64_t>& more = transaction.Read<Diary>().Presents;
  for (size_t i = 0; i < more.size(); ++i) {
    presents.push_back({"present_" + std::to_string(i), rows[i % rows.size()], more[i], {}});
  }
  const auto& parcels = transaction.Read<Diary>().Parcels;
  for (size_t i = 0; i < parcels.size(); ++i) {
    const auto& [person, description, gives, time] = parcels[i];
    presents.push_back({Diary::ParcelCode(i), {"", person, description, gives}, time, {}});
  }
  return presents;
}

std::shared_ptr<GiftData> ToGift(const Present& present, int64_t now) {
  auto gift = std::make_shared<GiftData>();
  gift->Code = present.Code;
  gift->Type = present.Row.Person;
  gift->Description = present.Row.Description;
  gift->Time = double(present.Time);
  if (present.End) {
    gift->Term = TermFrom(present.Time, *present.End);
    gift->Expired = present.IsExpired(now);
  }
  gift->Rewards = MakeReward<GiftRewardData>(present.Row.Gives);
  if (!gift->Rewards.empty()) gift->Name = gift->Rewards.front()->Name;
  return gift;
}

/// Calls a function for each waiting present, or with `isPast` for each received or expired one.
template <class F> void ForGifts(Transaction& transaction, bool isPast, F call) {
  for (const Present& present : PresentsFor(transaction)) {
    const bool isReceived = transaction.Read<Diary>().Gifts.Has(present.Code);
    if ((isReceived || present.IsExpired(transaction.Now)) == isPast) call(present);
  }
}

GiftListData Gifts(Transaction& transaction) {
  GiftListData reply;
  ForGifts(transaction, false, [&](const Present& present) { reply.List.push_back(ToGift(present, transaction.Now)); });
  reply.Notification = int32_t(reply.List.size());
  return reply;
}

DataList<DropData> Receive(Transaction& transaction, const Present& present) {
  if (present.IsExpired(transaction.Now)) throw Refused("gift.expired");
  transaction.Change<Diary>().Gifts[present.Code] = transaction.Now;
  return Give(transaction, present.Row.Gives);
}

// ---- Login bonuses

std::vector<const BonusRow*> BonusOf(std::string_view type) {
  std::vector<const BonusRow*> rows;
  for (const BonusRow& row : ReadTables<NoticesRows>().LoginBonus) {
    if (row.Type == type) rows.push_back(&row);
  }
  return rows;
}

/// Returns the period of a limited bonus. Null if it has no end.
std::shared_ptr<TermData> TermOf(const Diary& diary, const BonusTermRow& row) {
  const int64_t* const since = diary.BonusSince.Find(row.Type);
  return since ? TermFrom(StartOf(*since), StartOf(*since + row.Days)) : nullptr;
}

bool IsOver(const Diary& diary, std::string_view type, int64_t now) {
  const auto& rows = ReadTables<NoticesRows>().BonusTerms;
  const auto row = std::ranges::find(rows, type, &BonusTermRow::Type);
  const auto term = row == rows.end() ? nullptr : TermOf(diary, *row);
  return term && term->End <= double(now);
}

DataList<LoginBonusItemData> ToItems(const Amounts& gives, int32_t day, bool recommended) {
  auto items = MakeReward<LoginBonusItemData>(gives);
  for (auto& item : items) {
    item->Step = day;
    item->Divide = 1;
    if (recommended) item->Tag = "recommend";
  }
  return items;
}

LoginBonusGetData LoginBonuses(Transaction& transaction) {
  const Diary& diary = transaction.Read<Diary>();
  LoginBonusGetData reply;
  const auto fill = [&]<class T>(std::string_view type, T& bonus) {
    if constexpr (std::same_as<T, std::shared_ptr<LoginBonusData>>) {
      const int32_t* const day = diary.BonusDays.Find(type);
      if (!day) return;
      bonus = std::make_shared<LoginBonusData>();
      bonus->Code = bonus->Image = "loginbonus_" + std::string(type);
      bonus->Step = *day - 1;
      for (const BonusRow* row : BonusOf(type)) {
        const auto items = ToItems(row->Gives, int32_t(bonus->List.size() + 1), row->Recommended);
        bonus->List.insert(bonus->List.end(), items.begin(), items.end());
      }
      for (const BonusTermRow& row : ReadTables<NoticesRows>().BonusTerms) {
        if (row.Type != type) continue;
        bonus->Term = PrintedTerm(TermOf(diary, row));
        bonus->Url = UrlOf(transaction.World, row.News);
      }
    }
  };
  reply.Describe(fill);
  for (const MilestoneRow& row : ReadTables<NoticesRows>().Milestones) {
    if (row.Days != diary.Days) continue;
    reply.Cumulative.push_back(std::make_shared<LoginBonusCumulativeData>());
    reply.Cumulative.back()->Days = row.Days;
    reply.Cumulative.back()->List = ToItems(row.Gives, row.Days, false);
  }
  return reply;
}

// ---- Badges

/// Returns the badge, or null if the player has seen it.
std::shared_ptr<NotificationBadgeData> Badge(Transaction& transaction, const char* type, const std::string& code,
                                             const char* text = "", const char* kind = "new") {
  if (IsBadgeSeen(transaction, type, code)) return nullptr;
  auto badge = std::make_shared<NotificationBadgeData>();
  badge->Type = type;
  badge->Code = code;
  badge->BadgeType = kind;
  badge->Text = text;
  return badge;
}

bool IsNew(const Diary& diary, std::string_view type) {
  return std::ranges::find(diary.NewThings, type) != diary.NewThings.end();
}

}  // namespace

bool IsForBonus(const NewsRow& row) {
  return std::ranges::find(ReadTables<NoticesRows>().BonusTerms, row.Code, &BonusTermRow::News) !=
         ReadTables<NoticesRows>().BonusTerms.end();
}

bool IsBadgeSeen(Transaction& transaction, const char* type, const std::string& code) {
  const std::vector<std::string>& seen = transaction.Read<Diary>().Seen;
  return std::ranges::find(seen, type + (" " + code)) != seen.end();
}

void MarkBadgeSeen(Transaction& transaction, const std::string& type, const std::string& code) {
  constexpr ptrdiff_t MAX_OF_TYPE = 20;  // more than one, since several places can have a badge at the same time
  if (IsBadgeSeen(transaction, type.c_str(), code)) return;
  std::vector<std::string>& seen = transaction.Change<Diary>().Seen;
  const auto isOfType = [&](const std::string& one) { return one.starts_with(type + " "); };
  if (std::ranges::count_if(seen, isOfType) >= MAX_OF_TYPE) seen.erase(std::ranges::find_if(seen, isOfType));
  seen.push_back(type + " " + code);
}

std::string DailyBadgeCode(const Transaction& transaction) { return "day_" + std::to_string(DayOf(transaction.Now)); }

void GiveLoginRewards(Transaction& transaction) {
  constexpr int64_t LONG_AWAY = 7;
  const int64_t today = DayOf(transaction.Now), last = transaction.Read<Diary>().LastDay;
  if (today <= last) {  // the notices may have been lost with the connection: send them again unless they were closed
    if (transaction.Read<Diary>().BonusSeen != last) transaction.Change<Diary>().BonusShown = 0;
    return;
  }
  Diary& diary = transaction.Change<Diary>();
  diary.LastDay = today;
  ++diary.Days;
  if (last != 0 && today - last > LONG_AWAY) diary.BonusDays["comeback"] = 0;
  if (diary.Days == 1) diary.BonusDays["beginner"] = diary.BonusDays["normal"] = 0;
  if (diary.Days == 2) {  // not on the first day, when there is enough to read
    diary.BonusDays["special"] = 0;
    diary.BonusSince["special"] = today;
  }
  std::vector<std::string> over;
  for (auto& [type, day] : diary.BonusDays) {
    const auto rows = BonusOf(type);
    if (type == "normal" && size_t(day) >= rows.size()) day = 0;
    if (size_t(day) >= rows.size() || IsOver(diary, type, transaction.Now)) over.push_back(type);
    else Give(transaction, rows[size_t(day++)]->Gives);
  }
  for (const std::string& type : over) {
    diary.BonusDays.Remove(type);
    diary.BonusSince.Remove(type);
  }
  for (const MilestoneRow& row : ReadTables<NoticesRows>().Milestones) {
    if (row.Days == diary.Days) Give(transaction, row.Gives);
  }
}

void MarkItemsSeen(Transaction& transaction, std::string_view type) {
  if (IsNew(transaction.Read<Diary>(), type)) std::erase(transaction.Change<Diary>().NewThings, type);
}

bool HasNewSpots(Transaction& transaction) {
  return !transaction.Read<Player>().IsTutorial && !IsBadgeSeen(transaction, "spot", DailyBadgeCode(transaction));
}

std::shared_ptr<InformationNewsData> BuildNewsPush(Transaction& transaction) {
  auto news = std::make_shared<InformationNewsData>();
  // During the tutorial the bonus is sent with each push, because clients show it only afterwards.
  const int64_t day = transaction.Read<Diary>().LastDay;
  const bool isShown = transaction.Read<Diary>().BonusShown == day;
  if (!isShown) transaction.Change<Diary>().BonusShown = day;
  if (!isShown || transaction.Read<Player>().IsTutorial) {
    news->Loginbonus = std::make_shared<LoginBonusGetData>(LoginBonuses(transaction));
    // The recommendations are sent only once a day, so that their badges don't return.
    news->Pickup = std::make_shared<AnnounceLpListData>(Pickups(transaction));
  }
  news->Announce = std::make_shared<AnnounceListData>(Announcements(transaction));
  news->Gift = std::make_shared<GiftListData>(Gifts(transaction));
  return news;
}

void MarkDailyNewsClosed(Transaction& transaction) {
  const int64_t day = transaction.Read<Diary>().LastDay;
  if (transaction.Read<Diary>().BonusSeen != day) transaction.Change<Diary>().BonusSeen = day;
}

COMMANDS(Notices) {
  game.Add([](Transaction& transaction, const AnnounceListCommand&) {
    AnnounceListData reply = Announcements(transaction);
    transaction.Change<Diary>().NewsListed = transaction.Now;
    MarkDailyNewsClosed(transaction);  // the announcements are the last page of the guided tour
    return reply;
  });
  game.Add([](Transaction& transaction, const AnnounceLpListCommand&) { return Pickups(transaction); });
  game.Add([](Transaction& transaction, const AnnounceReadCommand& command) {
    const std::string code = command.Code.value_or("");
    const Tables& tables = Tables::Get();
    const NewsRow* const news = Tables::Find(tables.News, code);
    const NewsRow* const row = news ? news : Tables::Find(tables.Banners, code);
    if (!row) throw Refused("request.invalid");
    auto& read = transaction.Change<Diary>().News;
    const std::string name = ReadAs(*row, transaction.Now);
    if (std::ranges::find(read, name) == read.end()) read.push_back(name);
  });
  game.Add([&](Transaction& transaction, const PromotionCrossInviteCommand& command) {
    const std::string& id = command.PromId;
    const auto& rows = Tables::Get().Pickups;
    if (id.empty() || std::ranges::find(rows, id, &NewsRow::Promotion) == rows.end()) throw Refused("request.invalid");
    const std::vector<std::string>& entered = transaction.Read<Diary>().Promotions;
    if (std::ranges::find(entered, id) == entered.end()) transaction.Change<Diary>().Promotions.push_back(id);
    PromotionCrossInviteData reply;
    reply.Url = game.Address + "/invite";
    return reply;
  });

  game.Add([](Transaction& transaction, const GiftListCommand&) { return Gifts(transaction); });
  game.Add([](Transaction& transaction, const GiftHistoryListCommand&) {
    GiftHistoryListData reply;
    ForGifts(transaction, true, [&](const Present& present) {
      auto& gift = reply.List.emplace_back(ToGift(present, transaction.Now));
      const int64_t* const received = transaction.Read<Diary>().Gifts.Find(present.Code);
      if (!received) return;
      gift->Time = double(*received);
      gift->Expired = false;
    });
    std::ranges::stable_sort(reply.List, std::greater(), [](auto& gift) { return gift->Time; });
    return reply;
  });
  game.Add([](Transaction& transaction, const GiftReceiveCommand& command) {
    GiftReceiveData reply;
    const std::vector<Present> presents = PresentsFor(transaction);
    const auto present = std::ranges::find(presents, command.Code.value_or(""), &Present::Code);
    if (present == presents.end()) throw Refused("gift.noGift");
    if (transaction.Read<Diary>().Gifts.Has(present->Code)) throw Refused("gift.alreadyReceived");
    reply.Drops = Receive(transaction, *present);
    return reply;
  });
  game.Add([](Transaction& transaction, const GiftReceiveAllCommand&) {
    GiftReceiveAllData reply;
    ForGifts(transaction, false, [&](const Present& present) {
      const auto drops = Receive(transaction, present);
      reply.Drops.insert(reply.Drops.end(), drops.begin(), drops.end());
    });
    return reply;
  });

  game.Add([](Transaction& transaction, const LoginBonusGetCommand&) { return LoginBonuses(transaction); });

  // ---- Badges

  game.Add([](Transaction& transaction, const NotificationCheckCommand&) {
    const Diary& diary = transaction.Read<Diary>();
    const Relationships& circle = transaction.Read<Relationships>();
    NotificationCheckData reply;
    NotificationMenuData menu;
    menu.Friend = !circle.AskedBy.empty() || circle.NewFriends > 0 || circle.NewHelp > 0;
    menu.Body = IsNew(diary, "cloth");
    menu.Item = IsNew(diary, "item");
    menu.Skinset = IsNew(diary, "skinset");
    for (const PlaceRow& place : Tables::Get().Places) {
      if (place.IsNew && ToMap(transaction, place)->Notification && !menu.Area)
        menu.Area = Badge(transaction, "area", place.Code);
    }
    menu.Shop = Badge(transaction, "shop", DailyBadgeCode(transaction), "", "arrival");
    menu.Gacha = Badge(transaction, "gacha", NewestGachas(transaction), "", "newRelease");
    reply.TesselCoinShop = GemStoreNotice(transaction);
    NotificationGardenMenuData garden;
    garden.Animal = HasNewAnimals(transaction);
    garden.Furniture = IsNew(diary, "furniture");
    garden.Gardenbook = HasNewDesigns(transaction);
    // Clients mark a menu as new if its record exists at all.
    if (menu.Friend || menu.Body || menu.Item || menu.Skinset || menu.Area || menu.Shop || menu.Gacha) {
      reply.Menu = std::make_shared<NotificationMenuData>(std::move(menu));
    }
    if (garden.Animal || garden.Furniture || garden.Gardenbook) {
      reply.GardenMenu = std::make_shared<NotificationGardenMenuData>(garden);
    }
    reply.InformationUI = std::make_shared<NotificationInformationUIData>();
    if (IsFairOpen(transaction.World)) {
      reply.InformationUI->Event =
          Badge(transaction, "event", "event_turnipfair " + std::to_string(int64_t(FairTerm(transaction.Now)->Start)),
                "かいさいちゅう");
    }
    if (HasNewSpots(transaction))
      reply.InformationUI->Spot = Badge(transaction, "spot", DailyBadgeCode(transaction), "あたらしい おねがい");
    reply.Fishing = std::make_shared<NotificationFishingDataList>();
    reply.Fishing->List = FishingBadges(transaction);
    return reply;
  });
  game.Add([](Transaction& transaction, const NotificationUpdateCommand& command) {
    // Types of the badges in the reply above.
    constexpr std::string_view TYPES[]{"area", "shop", "gacha", "gemStore", "event", "spot", "fishing"};
    constexpr size_t MAX_LENGTH = 100;
    const std::string type = command.Type.value_or(""), code = command.Code.value_or("");
    const bool isKnown = std::ranges::find(TYPES, type) != std::end(TYPES);
    if (!isKnown || code.size() > MAX_LENGTH) throw Refused("badRequest");
    MarkBadgeSeen(transaction, type, code);
  });

  // ---- Help, and settings that clients request at their start

  game.Add([](ConnectedClient&, const FaqListCommand& command) {
    FaqListData reply;
    for (const HelpRow& row : Tables::Get().Help) {
      if (command.Type != row.Type) continue;
      auto category = std::make_shared<FaqCategoryData>();
      category->Code = row.Code;
      category->Name = row.Name;
      category->Type = row.Type;
      for (const SlideRow& slide : row.Slides) {
        category->List.push_back(std::make_shared<FaqItemData>());
        category->List.back()->Question = slide.Question;
        category->List.back()->Answer = category->List.back()->Description = slide.Text;
        category->List.back()->Img = slide.Picture;
      }
      reply.List.push_back(std::move(category));
    }
    return reply;
  });

  game.Add([](ConnectedClient&, const FrontSettingCommand& command) {
    FrontSettingData reply;
    const auto fill = [&](std::string_view key, std::shared_ptr<FrontSettingEnableData>& setting) {
      if (std::ranges::find(command.Params, key) == command.Params.end()) return;
      setting = std::make_shared<FrontSettingEnableData>();
      setting->Enable = true;
    };
    reply.Describe(fill);
    return reply;
  });
  game.Add([](Transaction& transaction, const FrontLogCommand& log) {
    if (log.Data && (log.Type == "complete_movie" || log.Type == "skip_movie"))
      MarkFilmSeen(transaction, log.Data->Code);
  });
}

}  // namespace Sandbox
