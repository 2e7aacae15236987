#pragma once
#include <memory>
#include <set>

#include "game/core/names/Amounts.h"
#include "game/framework/Refetch.h"
#include "game/framework/Throttle.h"

namespace Halvo {

/// Loads a list from the server page by page. A reply has a `List`, the number of its `Page` from 1, a `Size` and a
/// `Maxpage`.
///
///   PagedSource<SellListData> _goods{*this, 30};  // a field of the presenter; 30 items per page
///   _goods.OnPage = [this](const auto& page) { _view->Add(*page); };
///   _goods.Open([this](int page, int size) { return Send(SellListCommand{.Sell = _code, .Page = page, .Size = size});
///   });
///
/// Call `_goods.More()` whenever the player comes near the end of the list. Only the latest request counts: answers for
/// a list that was replaced are dropped. Of requests that follow each other too quickly, only the last one is sent.
template <class Reply> class PagedSource {
 public:
  using Page = std::shared_ptr<Reply>;
  using Request = std::function<Task<Page>(int page, int size)>;  // may be a coroutine, and change the reply

  Callback<void(const Page&)> OnPage;  // called for each new page, and for known pages after Refresh()
  Callback<void()> OnFailed;           // called after the error was shown to the player; More() tries again

  PagedSource(Owner& owner, int size, double spacing = 0.2) : _owner(owner), _size(size), _throttle(spacing) {}

  /// Loads another list from its first page on.
  void Open(Request request) {
    Reset();
    _request = std::move(request);
    Ask(1, 1);
  }
  /// For a list whose codes are known in their order: `ask` loads the items of one page.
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
  /// Loads the next page, unless it is already being loaded or the list has ended.
  void More() {
    if (_request && !_isWaiting && HasMore()) Ask(_loaded + 1, 1);
  }
  /// Reloads all pages so far in one request. OnPage is called for each of them.
  void Refresh() {
    if (_request) Ask(1, std::max(1, _wanted));
  }
  /// Call it when the order on the server may change, for instance because favourites come first. Items that are listed
  /// keep their places, and each other item is still listed once. Items are identified by their Code. Not needed when
  /// items are added or removed: PagedSource notices that by the total in the next reply.
  void Reorder() { _isMixed = _isMoved = true; }
  /// Clears the list and cancels requests.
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
      // A request that has ended already must not replace one that its callback has started.
      if (flow.Active() && number == _asked) _running = flow;
    });
  }

  Task<> Fetch(Request request, int page, int pages, int number) {
    bool isMoved = std::exchange(_isMoved, false);
    int from = isMoved ? 1 : page;  // after a change, items that aren't listed yet may be on earlier pages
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
      reply.Take();  // rethrows the error, so that the player reads it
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
      // Set before the callback, so that a listener at the end of the list waits for the other pages.
      _isWaiting = part < pages;
      OnPage(Cut(*all, list, part));
    }
  }

  /// Adds one more page to the list. If the order on the server has changed, the page is filled with items that aren't
  /// listed yet.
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
    if (from == 1) _gone = before - (sent - added);  // listed items that are no longer among the first on the server
    const int listed = int(_listed.size());
    if (_total > 0) {
      const bool isEnd = (from == 1 ? sent : (reply.Page - 1) * _size + sent) >= _total;
      SetTotal(reply, isEnd ? listed : std::max(listed, _total + _gone));
    }
    _last = std::max(_last, (std::max(listed, TotalOf(reply)) + _size - 1) / _size);
    reply.Maxpage = _last;
    reply.List = PartOf(_listed, reply.Page);
  }
  /// Returns how many items the list has on the server, or 0 if the reply doesn't tell.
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

  /// Corrects numbers of the reply that make no sense, so that the view neither misplaces the page nor allocates too
  /// much.
  void Limit(Reply& reply, int page, int pages) const {
    const auto limit = [](int32_t& count) { count = std::clamp(count, 0, MAX_LIST_TOTAL); };
    reply.Page = page;
    if (reply.Size < 1 || reply.Size > pages * _size) reply.Size = pages * _size;
    limit(reply.Maxpage);
    if constexpr (requires { reply.Total; }) limit(reply.Total);
    if constexpr (requires { reply.Max; }) limit(reply.Max);
  }

  /// Returns one page of a reply that has several, as if it had been requested alone.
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
  int _loaded = 0, _wanted = 0, _last = 0;  // numbers of pages: loaded, requested, and on the server
  int _total = 0;                           // number of items on the server, by the last reply
  int _gone = 0;                            // listed items that the server has moved or removed
  int _asked = 0;                           // number of the latest request
  bool _isWaiting = false;
  List _listed;  // all items that have been loaded
  // Whether the order has changed since the first page, and since the last page.
  bool _isMixed = false, _isMoved = false;
  Throttle _throttle;
  ScopedSubscription _running, _failed;
};

}  // namespace Halvo
