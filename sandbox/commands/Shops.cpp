// Shops: zov's for coins, zize's for gems, the wagon, and the fishing spots.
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
  int32_t Minutes = 0;  // how long the shop stays; 0: always

  void Describe(auto& field) { FIELDS(field, Code, Minutes); }
};
struct OfferRow {
  std::string Shop, Code, Tab;
  int32_t Zoru = 0, Gems = 0, OriginalGems = 0;
  int32_t Count = 1;    // pieces per purchase
  int32_t Minutes = 0;  // length of the offer, counted from the player's first look
  int32_t Days = 0;     // length of the period in which the item is available, or cheaper if it has two prices
  int32_t Pause = 0;    // days between two periods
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

/// Returns the offers of all shops. zov's are added for everything with a price in coins.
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

// ---- Sales and visits

/// Time of a sale, or of a visit of the wagon. Limits count separately for each.
struct Occasion {
  int64_t Number = 0, Start = 0, End = 0;
  bool IsOnDemand = false;  // started for all players by a developer, perhaps during another one
};

const OfferRow& SaleRow() {
  static const OfferRow& row = Tables::First(AllOffers(), SALE, &OfferRow::Tab);
  return row;
}

/// Returns the current or last sale: started on demand, regular, or the player's first.
Occasion Sale(Transaction& transaction) {
  const WorldState& world = transaction.World.State;
  if (transaction.Now < world.SaleEnd) return {world.Sales, world.SaleStart, world.SaleEnd, true};
  const Season season = SeasonAt(transaction.Now, SaleRow().Days, SaleRow().Pause);
  if (season.IsOn(transaction.Now)) return {season.Number, season.Start, season.End};
  return {0, transaction.Read<Purchases>().SaleStart, transaction.Read<Purchases>().SaleEnd};
}

Occasion Visit(Transaction& transaction) {
  const WorldState& world = transaction.World.State;
  const Purchases& purchases = transaction.Read<Purchases>();
  const bool isForAll = transaction.Now < world.WagonEnd && purchases.VisitSentAway != world.Visits;
  if (isForAll) return {world.Visits, world.WagonStart, world.WagonEnd, true};
  return {0, purchases.WagonStart, purchases.WagonEnd};
}

void Bind(Offer& offer, const Occasion& occasion) {
  offer.Period = occasion.Number;
  offer.Start = occasion.Start;
  offer.End = occasion.End;
  // What was bought on demand is counted separately, so that the regular offer's limit doesn't start anew afterwards.
  if (occasion.IsOnDemand) offer.Code += " on demand";
}

/// Returns whether a recurring offer is not available now.
bool IsPausing(const OfferRow& row, int64_t now) {
  return row.Days > 0 && row.Tab != SALE && !SeasonAt(now, row.Days, row.Pause).IsOn(now);
}
int32_t GemsFor(const OfferRow& row, int64_t now) {
  return IsPausing(row, now) && row.OriginalGems > 0 ? row.OriginalGems : row.Gems;
}

// ---- Offers

Offer TermsOf(Transaction& transaction, const OfferRow& row) {
  const ThingRow* const thing = Tables::Get().Find(row.Code);
  Offer offer{.Kind = "buy.item", .Code = row.Shop + " " + row.Code, .Lock = thing, .Limit = row.Limit};
  if (thing) offer.Name = thing->Name;
  if (row.Count > 1) offer.Name += " " + std::to_string(row.Count) + "こいり";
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

std::shared_ptr<ShopListItemData> ToItem(Transaction& transaction, const QuestDemand& demand, const OfferRow& row) {
  const Offer offer = TermsOf(transaction, row);
  auto item = MakeItem<ShopListItemData>(row.Code);
  item->Name = offer.Name;
  item->Limit = RemainingOf(transaction, offer);
  item->Lot = row.Count;
  item->Price = PriceOf(row, transaction.Now);
  item->QuestTaskCount = demand.For(row.Code);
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

// ---- Lists

struct ShopDemand : QuestDemand {
  std::set<std::string_view> Materials;

  explicit ShopDemand(Transaction& transaction)
      : QuestDemand(transaction, "buy"), Materials(MaterialsForQuests(transaction)) {}
};

/// Returns whether an item appears in a tab. zov's first tab shows what quests need, and a selection that changes every
/// day.
bool IsInTab(Transaction& transaction, const ShopDemand& demand, const OfferRow& row, std::string_view tab,
             std::string_view category = {}) {
  if (row.Tab == SALE || tab == SALE) return row.Tab == tab && transaction.Now < Sale(transaction).End;
  if (IsPausing(row, transaction.Now) && row.OriginalGems == 0) return false;
  if (tab == TOP && row.Shop == FOR_COINS) {
    constexpr int64_t DAYS = 8;
    const int64_t place = &row - AllOffers().data();
    return place % DAYS == DayOf(transaction.Now) % DAYS || demand.Know(row.Code) ||
           demand.Materials.contains(row.Code);
  }
  if (tab == TOP) return row.Top;
  const std::string_view type = TypeOf(row.Code);
  const bool isType = tab.empty() || tab == row.Tab || tab == type || (tab == "item" && row.Tab == "expendables");
  return isType && (category.empty() || category == type || IsInCategory(row.Code, category));
}

DataList<ShopListItemData> Shelf(Transaction& transaction, std::string_view shop, std::string_view tab,
                                 std::string_view category) {
  const ShopDemand demand(transaction);
  DataList<ShopListItemData> items;
  for (const OfferRow& row : AllOffers()) {
    if (row.Shop != shop || !IsInTab(transaction, demand, row, tab, category)) continue;
    auto item = ToItem(transaction, demand, row);
    // Marks only one of several items that would do for the same task.
    const auto isMarked = [&](auto& one) { return one->QuestTaskCount > 0 && demand.IsSame(one->Code, row.Code); };
    if (std::ranges::any_of(items, isMarked)) item->QuestTaskCount = 0;
    items.push_back(std::move(item));
    items.back()->Order = int32_t(items.size());
  }
  return items;
}

std::string TabName(std::string_view shop, std::string_view tab) {
  return "tab " + std::string(shop) + " " + std::string(tab);
}

/// Returns the tabs. Each is new until the player has opened it.
std::shared_ptr<ShopListTabData> TabsOf(Transaction& transaction, std::string_view shop, const std::string& open) {
  const auto isSeen = [&](std::string_view tab) {
    return std::ranges::find(transaction.Read<Diary>().Seen, TabName(shop, tab)) !=
           transaction.Read<Diary>().Seen.end();
  };
  const ShopDemand demand(transaction);
  auto tabs = std::make_shared<ShopListTabData>();
  const auto fill = [&](std::string_view tab, std::shared_ptr<ShopListTabInfoData>& info) {
    info = std::make_shared<ShopListTabInfoData>();
    info->IsView = std::ranges::any_of(
        AllOffers(), [&](const OfferRow& row) { return row.Shop == shop && IsInTab(transaction, demand, row, tab); });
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
    MarkBadgeSeen(transaction, "shop", DailyBadgeCode(transaction));  // clears the shop's badge in the menu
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
  auto push = std::make_shared<SpotShopActivateData>();
  if (transaction.Now < Visit(transaction).End) push->Shop = WAGON;
  return push;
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

  // ---- Sales and the wagon

  game.Add([&](Transaction& transaction, const ShopDedazavCheckCommand&) {
    ShopDedazavCheckData reply;
    if (transaction.Read<Player>().IsTutorial) return reply;
    if (transaction.Read<Purchases>().SaleEnd == 0) {  // players who come during a sale get no sale of their own
      const bool isOn = transaction.Now < Sale(transaction).End;
      Purchases& purchases = transaction.Change<Purchases>();
      purchases.SaleStart = transaction.Now;
      purchases.SaleEnd = transaction.Now + (isOn ? 0 : game.ScaledDuration(SaleRow().Minutes * MINUTE));
    }
    const Offer offer = TermsOf(transaction, SaleRow());
    const bool isSoldOut = RemainingOf(transaction, offer) == 0;  // a sold-out sale needs no countdown
    if (transaction.Now < *offer.End && !isSoldOut) reply.Expire = double(*offer.End);
    reply.IsNew = reply.Expire > 0 && TabsOf(transaction, FOR_GEMS, {})->Special->IsNew;
    return reply;
  });

  game.Add([&](Transaction& transaction, const SpotShopCheckCommand&) {
    constexpr int64_t FIRST_DAY = 3;
    MarkDailyNewsClosed(transaction);  // clients send this command when the player has closed the day's news
    if (transaction.Read<Purchases>().WagonEnd == 0 && transaction.Read<Diary>().Days >= FIRST_DAY) {
      const int32_t minutes = Tables::Find(ReadTables<ShopsRows>().Shops, WAGON)->Minutes;
      Purchases& purchases = transaction.Change<Purchases>();
      purchases.WagonStart = transaction.Now;
      purchases.WagonEnd = transaction.Now + game.ScaledDuration(minutes * MINUTE);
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
    Purchases& purchases = transaction.Change<Purchases>();
    purchases.VisitSentAway = transaction.World.State.Visits;
    purchases.WagonEnd = std::min(purchases.WagonEnd, transaction.Now);
    return reply;
  });

  // ---- Gem store. Nothing can be bought here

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
      product.Rewards = MakeReward<PaymentRewardData>(row.Gives);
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
