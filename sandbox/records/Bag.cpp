#include "sandbox/records/Bag.h"

#include "sandbox/Clock.h"
#include "sandbox/Count.h"
#include "sandbox/Refused.h"
#include "sandbox/Tables.h"

namespace Sandbox {

int32_t Bag::Count(std::string_view code, int64_t now) const {
  int32_t count = 0;
  for (const Stack& stack : Stacks) {
    if (stack.Code == code && !stack.IsExpired(now)) AddClamped(count, stack.Count);
  }
  return count;
}

void Bag::Add(std::string_view code, int32_t count, int64_t now) {
  std::optional<int64_t> end;
  if (code.ends_with(EXPIRED)) {
    code.remove_suffix(EXPIRED.size());
    end = now;
  } else if (const ItemRow* const item = Tables::Find(Tables::Get().Items, code); item && item->Days > 0) {
    end = now + item->Days * DAY;
  }
  const auto same = std::ranges::find_if(Stacks, [&](auto& stack) { return stack.Code == code && stack.End == end; });
  if (same != Stacks.end()) AddClamped(same->Count, count);
  else Stacks.push_back({std::string(code), count, now, end});
}

void Bag::Take(std::string_view code, int32_t count, int64_t now) {
  if (count < 0 || Count(code, now) < count) throw Refused("item.noStock");
  const auto end = [](const Stack& stack) { return stack.End.value_or(INT64_MAX); };
  std::vector<Stack*> stacks;
  for (Stack& stack : Stacks) {
    if (stack.Code == code && !stack.IsExpired(now)) stacks.push_back(&stack);
  }
  std::ranges::sort(stacks, {}, [&](const Stack* stack) { return end(*stack); });
  for (Stack* const stack : stacks) {
    const int32_t part = std::min(count, stack->Count);
    stack->Count -= part;
    count -= part;
  }
  std::erase_if(Stacks, [](const Stack& stack) { return stack.Count == 0; });
}

void Bag::ThrowAway(std::string_view code, int32_t count, int64_t now) {
  const auto hasExpired = [&](const Stack& stack) { return stack.Code == code && stack.IsExpired(now); };
  if (count < 0) throw Refused("item.noStock");
  if (std::ranges::none_of(Stacks, hasExpired)) throw Refused("item.notExpiredItem");
  for (Stack& stack : Stacks) {
    if (!hasExpired(stack)) continue;
    const int32_t part = std::min(count, stack.Count);
    stack.Count -= part;
    count -= part;
  }
  std::erase_if(Stacks, [](const Stack& stack) { return stack.Count == 0; });
}

}  // namespace Sandbox

COMPILE_JSON(Sandbox::Bag)
