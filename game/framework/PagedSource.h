#pragma once
#include <memory>
#include <set>

#include "game/core/names/Amounts.h"
#include "game/framework/Refetch.h"
#include "game/framework/Throttle.h"

namespace Halvo {

/// Brings a list from the server, page by page. A reply has a `List`, its `Page` from 1, a `Size` and a `Maxpage`.
///
///   PagedSource<SellListData> _goods{*this, 30};  // a field of the presenter; 30 things make a page
///   _goods.OnPage = [this](const auto& page) { _view->Add(*page); };
///   _goods.Open([this](int page, int size) { return Send(SellListCommand{.Sell = _code, .Page = page, .Size = size});
///   });
///
/// and `_goods.More()` whenever the player comes near the end. Only the newest request counts: what is still on its way
/// when another list is opened is dropped. Requests that come too close after each other become one.
template <class Reply> class PagedSource {
 public:
  using Page = std::shared_ptr<Reply>;
  using Request = std::function<Task<Page>(int page, int size)>;  // a coroutine too; it may change the reply

  Callback<void(const Page&)> OnPage;  // one more, or one that is there already with what is new
  Callback<void()> OnFailed;           // the player reads why; More() asks again

  PagedSource(Owner& owner, int size, double spacing = 0.2) : _owner(owner), _size(size), _throttle(spacing) {}

  /// Another list, from its first page on.
  void Open(Request request) {
    Reset();
    _request = std::move(request);
    Ask(1, 1);
  }
  /// A list whose codes this device knows, in their order. `ask` brings what stands behind those of a page.
  void Open(std::vector<std::string> codes, std::function<Task<Page>(std::vector<std::string> some)> ask) {
    Open([codes = std::move(codes), ask = std::move(ask)](int page, int size) -> Task<Page> {
      const int total = int(codes.size()), first = std::min(total, (page - 1) * size),
                end = std::min(total, first + size);
      Page reply = std::make_shared<Reply>();
      if (first < end) reply = co_await ask({codes.begin() + first, codes.begin() + end});
      reply->Page = page;
      reply->Size = size;
      reply->Total = total;
      reply->Maxpage = (total + size - 1) / size;
      co_return reply;
    });
  }
  /// The next page, unless it is on its way or the list has ended.
  void More() {
    if (_request && !_isWaiting && HasMore()) Ask(_loaded + 1, 1);
  }
  /// All pages so far once more, by one request. They come one after the other.
  void Refresh() {
    if (_request) Ask(1, std::max(1, _wanted));
  }
  /// Call it when the order on the server may change, say because favourites come first. What is listed stays where it
  /// is, and of the rest each still comes once. Things are told apart by their Code. Not needed when things are added
  /// or removed: a page that tells another total than the one before does the same.
  void Reorder() { _isMixed = _isMoved = true; }
  /// Nothing is listed any more, and nothing comes.
  void Reset() {
    _throttle.Cancel();
    _running.Cancel();
    _failed.Cancel();
    _request = nullptr;
    _isWaiting = _isMixed = _isMoved = false;
    _listed.clear();
    _loaded = _wanted = _last = _total = _gone = 0;
    ++_asked;
  }

  int LoadedPage() const { return _loaded; }
  bool HasMore() const { return _loaded == 0 || _loaded < _last; }
  bool IsWaiting() const { return _isWaiting; }

 private:
  using List = decltype(Reply::List);

  void Ask(int page, int pages) {
    _running.Cancel();
    _failed.Cancel();
    _isWaiting = true;
    _wanted = std::max(_wanted, page + pages - 1);
    const int number = ++_asked;
    _throttle.Run(_owner, [this, page, pages, number] {
      const TaskHandle flow = Start(_owner, Fetch(_request, page, pages, number));
      if (flow.Active() && number == _asked) _running = flow;  // else its end has begun the next one
    });
  }

  Task<> Fetch(Request request, int page, int pages, int number) {
    bool isMoved = std::exchange(_isMoved, false);
    int from = isMoved ? 1 : page;  // what isn't listed yet may lie further ahead now
    auto reply = co_await Try(request(from, (page + pages - from) * _size));
    if (number == _asked && reply && from > 1 && TotalOf(**reply) != _total) {
      _isMixed = isMoved = true;
      from = 1;
      reply = co_await Try(request(from, (page + pages - from) * _size));
    }
    if (number != _asked) co_return;
    _isWaiting = false;
    if (!reply) {
      _isMoved |= isMoved;
      _wanted = _loaded;
      _failed = Refetch.Subscribe(_owner, [this, page, pages] { Ask(page, pages); });
      OnFailed();
      reply.Take();  // throws
    }
    const Page all = *reply;
    Limit(*all, page, pages);
    _loaded = std::max(_loaded, page + pages - 1);
    _total = TotalOf(*all);
    if (pages == 1) {
      if (from == page) _last = all->Maxpage;
      Continue(*all, from);
      co_return OnPage(all);
    }
    _last = all->Maxpage > 1 ? std::max(_last, pages + 1) : pages;
    _isMixed = _isMoved;
    const auto list = _listed = std::exchange(all->List, {});
    for (int part = 1; part <= pages && number == _asked; ++part) {
      _isWaiting = part < pages;  // who sees the end meanwhile would ask for more in place of the rest
      OnPage(Cut(*all, list, part));
    }
  }

  /// Adds one more page to the list. If the server's order has changed, the page is filled with what isn't listed yet.
  void Continue(Reply& reply, int from) {
    if (reply.Page == 1) {
      _listed.clear();
      _isMixed = _isMoved;
      _gone = 0;
    }
    if (!_isMixed) {
      _listed.insert(_listed.end(), reply.List.begin(), reply.List.end());
      return;
    }
    std::set<std::decay_t<decltype(CodeOf(_listed.front()))>> known;
    for (auto& thing : _listed) known.insert(CodeOf(thing));
    const int before = int(_listed.size()), sent = int(reply.List.size());
    for (auto& thing : reply.List) {
      if (known.insert(CodeOf(thing)).second) _listed.push_back(thing);
    }
    const int added = int(_listed.size()) - before;
    if (from == 1) _gone = before - (sent - added);  // listed here, but not among the server's first ones any more
    const int listed = int(_listed.size());
    if (_total > 0) {
      const bool isEnd = (from == 1 ? sent : (reply.Page - 1) * _size + sent) >= _total;
      SetTotal(reply, isEnd ? listed : std::max(listed, _total + _gone));
    }
    _last = std::max(_last, (std::max(listed, TotalOf(reply)) + _size - 1) / _size);
    reply.Maxpage = _last;
    reply.List = PartOf(_listed, reply.Page);
  }
  /// How many things the server has in this list, or 0 if it doesn't tell.
  static int TotalOf(const Reply& reply) {
    if constexpr (requires { reply.Total; }) return reply.Total;
    else if constexpr (requires { reply.Max; }) return reply.Max;
    else return 0;
  }
  static void SetTotal(Reply& reply, int total) {
    if constexpr (requires { reply.Total; }) reply.Total = total;
    else if constexpr (requires { reply.Max; }) reply.Max = total;
  }
  static const auto& CodeOf(const auto& thing) {
    if constexpr (requires { thing->Code; }) return thing->Code;
    else if constexpr (requires { thing->Item->Code; }) return thing->Item->Code;
    else return thing;
  }
  List PartOf(const List& list, int page) const {
    const auto at = [&](int index) { return list.begin() + std::min(index * _size, int(list.size())); };
    return {at(page - 1), at(page)};
  }

  /// Whatever a server says, a page lies where it was asked for, and no list is longer than what a player can own.
  void Limit(Reply& reply, int page, int pages) const {
    const auto limit = [](int32_t& count) { count = std::clamp(count, 0, MAX_LIST_TOTAL); };
    reply.Page = page;
    if (reply.Size < 1 || reply.Size > pages * _size) reply.Size = pages * _size;
    limit(reply.Maxpage);
    if constexpr (requires { reply.Total; }) limit(reply.Total);
    if constexpr (requires { reply.Max; }) limit(reply.Max);
  }

  /// As if this page had been asked for alone.
  Page Cut(const Reply& all, const List& list, int page) const {
    const auto part = std::make_shared<Reply>(all);
    part->List = PartOf(list, page);
    part->Page = page;
    part->Size = _size;
    part->Maxpage = _last;
    return part;
  }

  Owner& _owner;
  const int _size;
  Request _request;
  int _loaded = 0, _wanted = 0, _last = 0;  // pages
  int _total = 0;                           // as the last reply told
  int _gone = 0;                            // listed here, but moved or removed on the server
  int _asked = 0;                           // the number of the newest request
  bool _isWaiting = false;
  List _listed;                             // what has come
  bool _isMixed = false, _isMoved = false;  // since the first page; since the newest one
  Throttle _throttle;
  ScopedSubscription _running, _failed;
};

}  // namespace Halvo
