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
      for (const Thing& thing : things) {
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
Occasion Sale(Transaction& deed) {
  const WorldState& world = deed.World.State;
  if (deed.Now < world.SaleEnd) return {world.Sales, world.SaleStart, world.SaleEnd, true};
  const Season season = SeasonAt(deed.Now, SaleRow().Days, SaleRow().Pause);
  if (season.IsOn(deed.Now)) return {season.Number, season.Start, season.End};
  return {0, deed.Read<Purchases>().SaleStart, deed.Read<Purchases>().SaleEnd};
}

Occasion Visit(Transaction& deed) {
  const WorldState& world = deed.World.State;
  const Purchases& own = deed.Read<Purchases>();
  const bool isForAll = deed.Now < world.WagonEnd && own.VisitSentAway != world.Visits;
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

Offer TermsOf(Transaction& deed, const OfferRow& row) {
  const Thing* const thing = Tables::Get().Find(row.Code);
  Offer offer{.Kind = "buy.item", .Code = row.Shop + " " + row.Code, .Lock = thing, .Limit = row.Limit};
  if (thing) offer.Name = thing->Name;
  if (row.Count > 1) offer.Name += " " + std::to_string(row.Count) + "こ";
  if (row.Gems > 0) offer.Price["tesselCoin"] = GemsFor(row, deed.Now);
  else offer.Price["coin"] = row.Zoru;
  if (IsSingle(row.Code)) offer.Limit = Owned(deed, row.Code) > 0 ? 0 : row.Limit.value_or(1);
  if (row.Tab == SALE) {
    Bind(offer, Sale(deed));
  } else if (row.Shop == WAGON) {
    Bind(offer, Visit(deed));
  } else if (row.Days > 0 && (!IsPausing(row, deed.Now) || row.OriginalGems == 0)) {
    const Season season = SeasonAt(deed.Now, row.Days, row.Pause);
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

std::shared_ptr<ShopListItemData> ToItem(Transaction& deed, const Wishes& wishes, const OfferRow& row) {
  const Offer offer = TermsOf(deed, row);
  auto item = MakeItem<ShopListItemData>(row.Code);
  item->Name = offer.Name;
  item->Limit = LeftOf(deed, offer);
  item->Lot = row.Count;
  item->Price = PriceOf(row, deed.Now);
  item->QuestTaskCount = wishes.For(row.Code);
  if (offer.Lock) ShowLock(deed, *offer.Lock, *item);
  item->Term = TermOf(offer);
  if (row.Tab == SALE) item->Template = "pink";
  if (const SetRow* const set = Tables::Find(Tables::Get().Sets, row.Code)) ShowSet(*set, *item);
  else if (row.Count == 1) item->Quantity = Owned(deed, row.Code);
  if (const ItemRow* const thing = Tables::Find(Tables::Get().Items, row.Code)) {
    if (thing->Days > 0) item->LimitTerm = double(deed.Now + thing->Days * DAY);
    auto& effect = *item->Effects.emplace_back(std::make_shared<ItemEffectData>());
    effect.Type = CategoryOf(row.Code);
    effect.Power = row.Count > 1 ? row.Count : thing->Power;
  }
  return item;
}

// ---- lists

struct ShopWishes : Wishes {
  std::set<std::string_view> Materials;

  explicit ShopWishes(Transaction& deed) : Wishes(deed, "buy"), Materials(WishedMaterials(deed)) {}
};

/// Whether the player finds it behind this tab. zov recommends what quests need, and something new each day.
bool IsBehind(Transaction& deed, const ShopWishes& wishes, const OfferRow& row, std::string_view tab,
              std::string_view category = {}) {
  if (row.Tab == SALE || tab == SALE) return row.Tab == tab && deed.Now < Sale(deed).End;
  if (IsPausing(row, deed.Now) && row.OriginalGems == 0) return false;
  if (tab == TOP && row.Shop == FOR_COINS) {
    constexpr int64_t DAYS = 8;
    const int64_t place = &row - AllOffers().data();
    return place % DAYS == DayOf(deed.Now) % DAYS || wishes.Know(row.Code) || wishes.Materials.contains(row.Code);
  }
  if (tab == TOP) return row.Top;
  const std::string_view type = TypeOf(row.Code);
  const bool isType = tab.empty() || tab == row.Tab || tab == type || (tab == "item" && row.Tab == "expendables");
  return isType && (category.empty() || category == type || IsAmong(row.Code, category));
}

DataList<ShopListItemData> Shelf(Transaction& deed, std::string_view shop, std::string_view tab,
                                 std::string_view category) {
  const ShopWishes wishes(deed);
  DataList<ShopListItemData> items;
  for (const OfferRow& row : AllOffers()) {
    if (row.Shop != shop || !IsBehind(deed, wishes, row, tab, category)) continue;
    auto item = ToItem(deed, wishes, row);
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
std::shared_ptr<ShopListTabData> TabsOf(Transaction& deed, std::string_view shop, const std::string& open) {
  const auto isSeen = [&](std::string_view tab) {
    return std::ranges::find(deed.Read<Diary>().Seen, TabName(shop, tab)) != deed.Read<Diary>().Seen.end();
  };
  const ShopWishes wishes(deed);
  auto tabs = std::make_shared<ShopListTabData>();
  const auto fill = [&](std::string_view tab, std::shared_ptr<ShopListTabInfoData>& info) {
    info = std::make_shared<ShopListTabInfoData>();
    info->IsView = std::ranges::any_of(
        AllOffers(), [&](const OfferRow& row) { return row.Shop == shop && IsBehind(deed, wishes, row, tab); });
    if (info->IsView && open == tab && !isSeen(tab)) deed.Change<Diary>().Seen.push_back(TabName(shop, tab));
    info->IsNew = info->IsView && !isSeen(tab);
  };
  tabs->Describe(fill);
  if (tabs->Special->IsView) {
    tabs->Special->Term = TermOf(TermsOf(deed, SaleRow()));
  }
  return tabs;
}

template <class Reply, class Asked> Reply List(Transaction& deed, const Asked& asked, std::string_view usual) {
  Reply reply;
  reply.Shop = asked.Shop.value_or("").empty() ? usual : std::string_view(*asked.Shop);
  if (!Tables::Find(ReadTables<ShopsRows>().Shops, reply.Shop)) throw Refused("shop.noShop");
  if (reply.Shop == FOR_GEMS) See(deed, "shop", OfToday(deed));  // the menu's mark tells of this one
  const std::string tab = asked.Type.value_or(""), category = asked.Category.value_or("");
  reply.Tabs = TabsOf(deed, reply.Shop, tab);
  Paginate(reply, Shelf(deed, reply.Shop, tab, category), asked.Page, asked.Size);
  return reply;
}

const OfferRow* FindOffer(std::string_view shop, std::string_view code) {
  const auto found =
      std::ranges::find_if(AllOffers(), [&](const OfferRow& row) { return row.Shop == shop && row.Code == code; });
  return found == AllOffers().end() ? nullptr : &*found;
}

}  // namespace

std::shared_ptr<ShopListItemData> OfferIn(Transaction& deed, std::string_view shop, std::string_view code) {
  const OfferRow* const row = FindOffer(shop, code);
  return row ? ToItem(deed, Wishes(deed, "buy"), *row) : nullptr;
}

std::shared_ptr<SpotShopActivateData> SpotShop(Transaction& deed) {
  auto news = std::make_shared<SpotShopActivateData>();
  if (deed.Now < Visit(deed).End) news->Shop = WAGON;
  return news;
}

std::shared_ptr<NotificationTesselCoinShopData> GemStoreNotice(Transaction& deed) {
  const auto& products = ReadTables<ShopsRows>().GemProducts;
  const auto row = std::ranges::find_if(products, [](auto& product) { return !product.Notice.empty(); });
  if (row == products.end() || IsSeen(deed, "gemStore", row->Code)) return nullptr;
  auto notice = std::make_shared<NotificationTesselCoinShopData>();
  notice->Type = "gemStore";
  notice->Code = row->Code;
  notice->Text = row->Notice;
  return notice;
}

COMMANDS(Shops) {
  game.Add([](Transaction& deed, const ShopDividudListCommand& asked) {
    return List<ShopListData>(deed, asked, FOR_COINS);
  });
  game.Add(
      [](Transaction& deed, const ShopDedazavListCommand& asked) { return List<ShopListData>(deed, asked, FOR_GEMS); });

  game.Add([](Transaction& deed, const ShopItemCommand& asked) {
    const std::string shop = asked.Shop.value_or(""), money = asked.MoneyType.value_or("");
    if (!Tables::Find(ReadTables<ShopsRows>().Shops, shop)) throw Refused("shop.noShop");
    const OfferRow* const row = FindOffer(shop, asked.Code.value_or(""));
    if (!row) throw Refused("shop.noItem");
    const Offer offer = TermsOf(deed, *row);
    if (!offer.Price.Has(money)) throw Refused("shop.moneyType");
    Buy(deed, offer, asked.Quantity);
    Give(deed, row->Code, row->Count * asked.Quantity);
    AddTaskProgress(deed, "buy", row->Code, asked.Quantity);
    if (const SetRow* const set = Tables::Find(Tables::Get().Sets, row->Code)) {
      for (auto& [part, pieces] : set->Gives) AddTaskProgress(deed, "buy", part, pieces * asked.Quantity);
    }

    ShopItemData reply;
    reply.Item = Gained<ShopItemDetailData>(row->Code, row->Count * asked.Quantity);
    reply.Item->Category = CategoryOf(row->Code);
    reply.Item->Limit = LeftOf(deed, TermsOf(deed, *row));
    reply.Item->Price = PriceOf(*row, deed.Now);
    (money == "coin" ? reply.Coin : reply.TesselCoin) = Owned(deed, money);
    return reply;
  });

  // ---- the sale, and the shop on wheels

  game.Add([&](Transaction& deed, const ShopDedazavCheckCommand&) {
    ShopDedazavCheckData reply;
    if (deed.Read<Player>().IsTutorial) return reply;
    if (deed.Read<Purchases>().SaleEnd == 0) {  // who comes during a sale needs none of his own
      const bool isOn = deed.Now < Sale(deed).End;
      Purchases& own = deed.Change<Purchases>();
      own.SaleStart = deed.Now;
      own.SaleEnd = deed.Now + (isOn ? 0 : game.Span(SaleRow().Minutes * MINUTE));
    }
    const int64_t end = Sale(deed).End;
    if (deed.Now < end) reply.Expire = double(end);
    reply.IsNew = reply.Expire > 0 && TabsOf(deed, FOR_GEMS, {})->Special->IsNew;
    return reply;
  });

  game.Add([&](Transaction& deed, const SpotShopCheckCommand&) {
    constexpr int64_t FIRST_DAY = 3;
    CloseNews(deed);  // clients ask for it next
    if (deed.Read<Purchases>().WagonEnd == 0 && deed.Read<Diary>().Days >= FIRST_DAY) {
      const int32_t minutes = Tables::Find(ReadTables<ShopsRows>().Shops, WAGON)->Minutes;
      Purchases& own = deed.Change<Purchases>();
      own.WagonStart = deed.Now;
      own.WagonEnd = deed.Now + game.Span(minutes * MINUTE);
    }
    return *SpotShop(deed);
  });
  game.Add([](Transaction& deed, const SpotShopListCommand& asked) {
    if (SpotShop(deed)->Shop.empty()) throw Refused("shop.termEnd");
    auto reply = List<SpotShopListData>(deed, asked, WAGON);
    const Occasion visit = Visit(deed);
    reply.Term = TermFrom(visit.Start, visit.End);
    return reply;
  });
  game.Add([](Transaction& deed, const SpotShopCloseCommand& asked) {
    SpotShopCloseData reply;
    reply.Success = asked.Shop == WAGON;
    if (!reply.Success || deed.Now >= Visit(deed).End) return reply;
    Purchases& own = deed.Change<Purchases>();
    own.VisitSentAway = deed.World.State.Visits;
    own.WagonEnd = std::min(own.WagonEnd, deed.Now);
    return reply;
  });

  // ---- gems for money, which nobody can spend here

  game.Add([](Transaction& deed, const PaymentProductsCommand&) {
    if (const auto notice = GemStoreNotice(deed)) See(deed, notice->Type, notice->Code);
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
      if (row.Days > 0) product.Term = TermOf(SeasonAt(deed.Now, row.Days));
    }
    return reply;
  });
  game.Add([](const Purse&, const PaymentLimitCommand&) { return PaymentLimitData(); });

  game.Add([](const Purchases& purchases, const PaymentHistoryListCommand& asked) {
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
    Paginate(reply, std::move(list), asked.Page, asked.Size);
    return reply;
  });
}

}  // namespace Sandbox
