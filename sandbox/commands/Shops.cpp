// Buying: for coins at zov's, for gems at zize's, on wheels and at the water.
#include "sandbox/Shops.h"

#include "game/protocol/commands/Payment.h"
#include "sandbox/News.h"
#include "sandbox/Offers.h"
#include "sandbox/Paginate.h"
#include "sandbox/Rewards.h"
#include "sandbox/Tasks.h"
#include "sandbox/records/Diary.h"
#include "sandbox/records/Purchases.h"
#include "sandbox/records/Purse.h"

namespace Sandbox {
namespace {

constexpr const char *FOR_COINS = "npc_dividud", *FOR_GEMS = "npc_dedazav";
constexpr const char *SALE = "special", *TOP = "top";

struct ShopRow {
  std::string Code;
  int32_t Minutes = 0;  // that it stays; 0: always

  void Describe(auto& field) { FIELDS(field, Code, Minutes); }
};
struct OfferRow {
  std::string Shop, Code, Tab;
  int32_t Zoru = 0, Gems = 0, OriginalGems = 0;
  int32_t Count = 1;    // pieces in one purchase
  int32_t Minutes = 0;  // from the player's first look
  int32_t Days = 0;     // it is there for so long, then anew. What has two prices is always there, but cheaper then
  int32_t Pause = 0;    // days between
  std::optional<int32_t> Limit;
  bool Top = false;

  void Describe(auto& field) {
    FIELDS(field, Shop, Code, Tab, Zoru, Gems, OriginalGems, Count, Minutes, Days, Pause, Limit, Top);
  }
};
struct GemProductRow {
  std::string Code, Description, Template, Notice;
  std::vector<std::string> Flags;
  int32_t Yen = 0, Gems = 0, Bonus = 0, Limit = 0, Days = 0;
  Amounts Gives;

  void Describe(auto& field) {
    FIELDS(field, Code, Description, Template, Notice, Flags, Yen, Gems, Bonus, Limit, Days, Gives);
  }
};
struct ShopsRows {
  std::vector<ShopRow> Shops;
  std::vector<OfferRow> Offers;
  std::vector<GemProductRow> GemProducts;

  void Describe(auto& field) { FIELDS(field, Shops, Offers, GemProducts); }
};

/// zov sells whatever has a price in coins.
const std::vector<OfferRow>& AllOffers() {
  static const std::vector<OfferRow> offers = [] {
    std::vector<OfferRow> all = ReadTables<ShopsRows>().Offers;
    const auto add = [&](const auto& things, const char* tab) {
      for (const ThingRow& thing : things) {
        if (thing.Zoru > 0) all.push_back({.Shop = FOR_COINS, .Code = thing.Code, .Tab = tab, .Zoru = thing.Zoru});
      }
    };
    const Tables& tables = Tables::Get();
    add(tables.Items, "material");
    add(tables.Clothes, "cloth");
    add(tables.Soils, "furniture");
    add(tables.Furniture, "furniture");
    add(tables.Scenery, "furniture");
    return all;
  }();
  return offers;
}

// ---- what comes and goes

/// A sale, or a visit of the shop on wheels. What one can have once, one can have once in each.
struct Occasion {
  int64_t Number = 0, Start = 0, End = 0;
  bool IsOnDemand = false;  // for all, and perhaps in the middle of another one
};

const OfferRow& SaleRow() {
  static const OfferRow& row = Tables::First(AllOffers(), SALE, &OfferRow::Tab);
  return row;
}

/// The last one: on demand, by the calendar, or the player's first.
Occasion Sale(Transaction& transaction) {
  const WorldState& world = transaction.World.State;
  if (transaction.Now < world.SaleEnd) return {world.Sales, world.SaleStart, world.SaleEnd, true};
  const Season season = SeasonAt(transaction.Now, SaleRow().Days, SaleRow().Pause);
  if (season.IsOn(transaction.Now)) return {season.Number, season.Start, season.End};
  return {0, transaction.Read<Purchases>().SaleStart, transaction.Read<Purchases>().SaleEnd};
}

Occasion Visit(Transaction& transaction) {
  const WorldState& world = transaction.World.State;
  const Purchases& own = transaction.Read<Purchases>();
  const bool isForAll = transaction.Now < world.WagonEnd && own.VisitSentAway != world.Visits;
  if (isForAll) return {world.Visits, world.WagonStart, world.WagonEnd, true};
  return {0, own.WagonStart, own.WagonEnd};
}

void Bind(Offer& offer, const Occasion& occasion) {
  offer.Period = occasion.Number;
  offer.Start = occasion.Start;
  offer.End = occasion.End;
  if (occasion.IsOnDemand) offer.Code += " on demand";  // counts apart, or the other one would begin anew after it
}

/// Whether it is there only now and then, and not now.
bool IsPausing(const OfferRow& row, int64_t now) {
  return row.Days > 0 && row.Tab != SALE && !SeasonAt(now, row.Days, row.Pause).IsOn(now);
}
int32_t GemsFor(const OfferRow& row, int64_t now) {
  return IsPausing(row, now) && row.OriginalGems > 0 ? row.OriginalGems : row.Gems;
}

// ---- offers

Offer TermsOf(Transaction& transaction, const OfferRow& row) {
  const ThingRow* const thing = Tables::Get().Find(row.Code);
  Offer offer{.Kind = "buy.item", .Code = row.Shop + " " + row.Code, .Lock = thing, .Limit = row.Limit};
  if (thing) offer.Name = thing->Name;
  if (row.Count > 1) offer.Name += " " + std::to_string(row.Count) + "こ";
  if (row.Gems > 0) offer.Price["tesselCoin"] = GemsFor(row, transaction.Now);
  else offer.Price["coin"] = row.Zoru;
  if (IsUnique(row.Code)) offer.Limit = Owned(transaction, row.Code) > 0 ? 0 : row.Limit.value_or(1);
  if (row.Tab == SALE) {
    Bind(offer, Sale(transaction));
  } else if (row.Shop == WAGON) {
    Bind(offer, Visit(transaction));
  } else if (row.Days > 0 && (!IsPausing(row, transaction.Now) || row.OriginalGems == 0)) {
    const Season season = SeasonAt(transaction.Now, row.Days, row.Pause);
    Bind(offer, {season.Number, season.Start, season.End});
  }
  return offer;
}

std::shared_ptr<PriceData> PriceOf(const OfferRow& row, int64_t now) {
  auto price = std::make_shared<PriceData>();
  price->Coin = row.Zoru;
  price->TesselCoin = GemsFor(row, now);
  price->OriginalPrice = std::max({row.OriginalGems, row.Gems, row.Zoru});
  if (price->TesselCoin < row.OriginalGems) price->Rate = 100 - 100 * price->TesselCoin / row.OriginalGems;
  return price;
}

void ShowSet(const SetRow& set, ShopListItemData& item) {
  for (auto& [code, count] : set.Gives) {
    item.InnerItems.push_back(MakeItem(code));
    item.InnerItems.back()->Value = count;
  }
}

std::shared_ptr<ShopListItemData> ToItem(Transaction& transaction, const QuestDemand& wishes, const OfferRow& row) {
  const Offer offer = TermsOf(transaction, row);
  auto item = MakeItem<ShopListItemData>(row.Code);
  item->Name = offer.Name;
  item->Limit = RemainingOf(transaction, offer);
  item->Lot = row.Count;
  item->Price = PriceOf(row, transaction.Now);
  item->QuestTaskCount = wishes.For(row.Code);
  if (offer.Lock) ShowLock(transaction, *offer.Lock, *item);
  item->Term = TermOf(offer);
  if (row.Tab == SALE) item->Template = "pink";
  if (const SetRow* const set = Tables::Find(Tables::Get().Sets, row.Code)) ShowSet(*set, *item);
  else if (row.Count == 1) item->Quantity = Owned(transaction, row.Code);
  if (const ItemRow* const thing = Tables::Find(Tables::Get().Items, row.Code)) {
    if (thing->Days > 0) item->LimitTerm = double(transaction.Now + thing->Days * DAY);
    auto& effect = *item->Effects.emplace_back(std::make_shared<ItemEffectData>());
    effect.Type = CategoryOf(row.Code);
    effect.Power = row.Count > 1 ? row.Count : thing->Power;
  }
  return item;
}

// ---- lists

struct ShopWishes : QuestDemand {
  std::set<std::string_view> Materials;

  explicit ShopWishes(Transaction& transaction)
      : QuestDemand(transaction, "buy"), Materials(MaterialsForQuests(transaction)) {}
};

/// Whether the player finds it behind this tab. zov recommends what quests need, and something new each day.
bool IsBehind(Transaction& transaction, const ShopWishes& wishes, const OfferRow& row, std::string_view tab,
              std::string_view category = {}) {
  if (row.Tab == SALE || tab == SALE) return row.Tab == tab && transaction.Now < Sale(transaction).End;
  if (IsPausing(row, transaction.Now) && row.OriginalGems == 0) return false;
  if (tab == TOP && row.Shop == FOR_COINS) {
    constexpr int64_t DAYS = 8;
    const int64_t place = &row - AllOffers().data();
    return place % DAYS == DayOf(transaction.Now) % DAYS || wishes.Know(row.Code) ||
           wishes.Materials.contains(row.Code);
  }
  if (tab == TOP) return row.Top;
  const std::string_view type = TypeOf(row.Code);
  const bool isType = tab.empty() || tab == row.Tab || tab == type || (tab == "item" && row.Tab == "expendables");
  return isType && (category.empty() || category == type || IsInCategory(row.Code, category));
}

DataList<ShopListItemData> Shelf(Transaction& transaction, std::string_view shop, std::string_view tab,
                                 std::string_view category) {
  const ShopWishes wishes(transaction);
  DataList<ShopListItemData> items;
  for (const OfferRow& row : AllOffers()) {
    if (row.Shop != shop || !IsBehind(transaction, wishes, row, tab, category)) continue;
    auto item = ToItem(transaction, wishes, row);
    // Of several hats one is marked, else all of them seem to be needed.
    const auto isMarked = [&](auto& one) { return one->QuestTaskCount > 0 && wishes.IsSame(one->Code, row.Code); };
    if (std::ranges::any_of(items, isMarked)) item->QuestTaskCount = 0;
    items.push_back(std::move(item));
    items.back()->Order = int32_t(items.size());
  }
  return items;
}

std::string TabName(std::string_view shop, std::string_view tab) {
  return "tab " + std::string(shop) + " " + std::string(tab);
}

/// A tab is new until the player has looked behind it.
std::shared_ptr<ShopListTabData> TabsOf(Transaction& transaction, std::string_view shop, const std::string& open) {
  const auto isSeen = [&](std::string_view tab) {
    return std::ranges::find(transaction.Read<Diary>().Seen, TabName(shop, tab)) !=
           transaction.Read<Diary>().Seen.end();
  };
  const ShopWishes wishes(transaction);
  auto tabs = std::make_shared<ShopListTabData>();
  const auto fill = [&](std::string_view tab, std::shared_ptr<ShopListTabInfoData>& info) {
    info = std::make_shared<ShopListTabInfoData>();
    info->IsView = std::ranges::any_of(
        AllOffers(), [&](const OfferRow& row) { return row.Shop == shop && IsBehind(transaction, wishes, row, tab); });
    if (info->IsView && open == tab && !isSeen(tab)) transaction.Change<Diary>().Seen.push_back(TabName(shop, tab));
    info->IsNew = info->IsView && !isSeen(tab);
  };
  tabs->Describe(fill);
  if (tabs->Special->IsView) {
    tabs->Special->Term = TermOf(TermsOf(transaction, SaleRow()));
  }
  return tabs;
}

template <class Reply, class Asked> Reply List(Transaction& transaction, const Asked& command, std::string_view usual) {
  Reply reply;
  reply.Shop = command.Shop.value_or("").empty() ? usual : std::string_view(*command.Shop);
  if (!Tables::Find(ReadTables<ShopsRows>().Shops, reply.Shop)) throw Refused("shop.noShop");
  if (reply.Shop == FOR_GEMS)
    MarkBadgeSeen(transaction, "shop", DailyBadgeCode(transaction));  // the menu's mark tells of this one
  const std::string tab = command.Type.value_or(""), category = command.Category.value_or("");
  reply.Tabs = TabsOf(transaction, reply.Shop, tab);
  Paginate(reply, Shelf(transaction, reply.Shop, tab, category), command.Page, command.Size);
  return reply;
}

const OfferRow* FindOffer(std::string_view shop, std::string_view code) {
  const auto found =
      std::ranges::find_if(AllOffers(), [&](const OfferRow& row) { return row.Shop == shop && row.Code == code; });
  return found == AllOffers().end() ? nullptr : &*found;
}

}  // namespace

std::shared_ptr<ShopListItemData> FindShopItem(Transaction& transaction, std::string_view shop, std::string_view code) {
  const OfferRow* const row = FindOffer(shop, code);
  return row ? ToItem(transaction, QuestDemand(transaction, "buy"), *row) : nullptr;
}

std::shared_ptr<SpotShopActivateData> SpotShop(Transaction& transaction) {
  auto news = std::make_shared<SpotShopActivateData>();
  if (transaction.Now < Visit(transaction).End) news->Shop = WAGON;
  return news;
}

std::shared_ptr<NotificationTesselCoinShopData> GemStoreNotice(Transaction& transaction) {
  const auto& products = ReadTables<ShopsRows>().GemProducts;
  const auto row = std::ranges::find_if(products, [](auto& product) { return !product.Notice.empty(); });
  if (row == products.end() || IsBadgeSeen(transaction, "gemStore", row->Code)) return nullptr;
  auto notice = std::make_shared<NotificationTesselCoinShopData>();
  notice->Type = "gemStore";
  notice->Code = row->Code;
  notice->Text = row->Notice;
  return notice;
}

COMMANDS(Shops) {
  game.Add([](Transaction& transaction, const ShopDividudListCommand& command) {
    return List<ShopListData>(transaction, command, FOR_COINS);
  });
  game.Add([](Transaction& transaction, const ShopDedazavListCommand& command) {
    return List<ShopListData>(transaction, command, FOR_GEMS);
  });

  game.Add([](Transaction& transaction, const ShopItemCommand& command) {
    const std::string shop = command.Shop.value_or(""), money = command.MoneyType.value_or("");
    if (!Tables::Find(ReadTables<ShopsRows>().Shops, shop)) throw Refused("shop.noShop");
    const OfferRow* const row = FindOffer(shop, command.Code.value_or(""));
    if (!row) throw Refused("shop.noItem");
    const Offer offer = TermsOf(transaction, *row);
    if (!offer.Price.Has(money)) throw Refused("shop.moneyType");
    Buy(transaction, offer, command.Quantity);
    Give(transaction, row->Code, row->Count * command.Quantity);
    AddTaskProgress(transaction, "buy", row->Code, command.Quantity);
    if (const SetRow* const set = Tables::Find(Tables::Get().Sets, row->Code)) {
      for (auto& [part, pieces] : set->Gives) AddTaskProgress(transaction, "buy", part, pieces * command.Quantity);
    }

    ShopItemData reply;
    reply.Item = MakeReward<ShopItemDetailData>(row->Code, row->Count * command.Quantity);
    reply.Item->Category = CategoryOf(row->Code);
    reply.Item->Limit = RemainingOf(transaction, TermsOf(transaction, *row));
    reply.Item->Price = PriceOf(*row, transaction.Now);
    (money == "coin" ? reply.Coin : reply.TesselCoin) = Owned(transaction, money);
    return reply;
  });

  // ---- the sale, and the shop on wheels

  game.Add([&](Transaction& transaction, const ShopDedazavCheckCommand&) {
    ShopDedazavCheckData reply;
    if (transaction.Read<Player>().IsTutorial) return reply;
    if (transaction.Read<Purchases>().SaleEnd == 0) {  // who comes during a sale needs none of his own
      const bool isOn = transaction.Now < Sale(transaction).End;
      Purchases& own = transaction.Change<Purchases>();
      own.SaleStart = transaction.Now;
      own.SaleEnd = transaction.Now + (isOn ? 0 : game.ScaledDuration(SaleRow().Minutes * MINUTE));
    }
    const int64_t end = Sale(transaction).End;
    if (transaction.Now < end) reply.Expire = double(end);
    reply.IsNew = reply.Expire > 0 && TabsOf(transaction, FOR_GEMS, {})->Special->IsNew;
    return reply;
  });

  game.Add([&](Transaction& transaction, const SpotShopCheckCommand&) {
    constexpr int64_t FIRST_DAY = 3;
    MarkDailyNewsClosed(transaction);  // clients ask for it next
    if (transaction.Read<Purchases>().WagonEnd == 0 && transaction.Read<Diary>().Days >= FIRST_DAY) {
      const int32_t minutes = Tables::Find(ReadTables<ShopsRows>().Shops, WAGON)->Minutes;
      Purchases& own = transaction.Change<Purchases>();
      own.WagonStart = transaction.Now;
      own.WagonEnd = transaction.Now + game.ScaledDuration(minutes * MINUTE);
    }
    return *SpotShop(transaction);
  });
  game.Add([](Transaction& transaction, const SpotShopListCommand& command) {
    if (SpotShop(transaction)->Shop.empty()) throw Refused("shop.termEnd");
    auto reply = List<SpotShopListData>(transaction, command, WAGON);
    const Occasion visit = Visit(transaction);
    reply.Term = TermFrom(visit.Start, visit.End);
    return reply;
  });
  game.Add([](Transaction& transaction, const SpotShopCloseCommand& command) {
    SpotShopCloseData reply;
    reply.Success = command.Shop == WAGON;
    if (!reply.Success || transaction.Now >= Visit(transaction).End) return reply;
    Purchases& own = transaction.Change<Purchases>();
    own.VisitSentAway = transaction.World.State.Visits;
    own.WagonEnd = std::min(own.WagonEnd, transaction.Now);
    return reply;
  });

  // ---- gems for money, which nobody can spend here

  game.Add([](Transaction& transaction, const PaymentProductsCommand&) {
    if (const auto notice = GemStoreNotice(transaction)) MarkBadgeSeen(transaction, notice->Type, notice->Code);
    PaymentProductsData reply;
    for (const GemProductRow& row : ReadTables<ShopsRows>().GemProducts) {
      auto& product = *reply.List.emplace_back(std::make_shared<PaymentProductData>());
      product.Code = product.Thumbnail = row.Code;
      product.Description = row.Description + "\nここでは かえません。";
      product.PaidAmount = row.Gems;
      product.PriceJPY = row.Yen;
      product.Limit = row.Limit;
      product.Template = row.Template;
      product.Flags = row.Flags;
      if (row.Bonus > 0) {
        product.Bonus = std::make_shared<PaymentProductBonusData>();
        product.Bonus->EarnedAmount = row.Bonus;
      }
      product.Rewards = Gained<PaymentRewardData>(row.Gives);
      if (row.Days > 0) product.Term = TermOf(SeasonAt(transaction.Now, row.Days));
    }
    return reply;
  });
  game.Add([](const Purse&, const PaymentLimitCommand&) { return PaymentLimitData(); });

  game.Add([](const Purchases& purchases, const PaymentHistoryListCommand& command) {
    DataList<PaymentHistoryData> list;
    for (const Purchases::Payment& payment : purchases.Payments) {
      auto& entry = *list.emplace_back(std::make_shared<PaymentHistoryData>());
      entry.Time = double(payment.Time);
      entry.TesselCoin = payment.Gems * payment.Pieces;
      entry.Content = std::make_shared<PaymentHistoryContentData>();
      entry.Content->Type = payment.Kind;
      entry.Content->Code = payment.Code;
      entry.Content->Name = payment.Name;
      entry.Content->Price = payment.Gems;
      entry.Content->Quantity = payment.Pieces;
    }
    std::ranges::reverse(list);
    PaymentHistoryListData reply;
    Paginate(reply, std::move(list), command.Page, command.Size);
    return reply;
  });
}

}  // namespace Sandbox
