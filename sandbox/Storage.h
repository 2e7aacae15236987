#pragma once
#include "sandbox/Refused.h"
#include "sandbox/Tables.h"
#include "sandbox/records/Belongings.h"

namespace Sandbox {

/// Filter for a list of belongings. Empty fields filter nothing.
struct Choice {
  std::vector<std::string> Codes, Categories;
  std::string Word;  // part of the things' names
  bool OnlyFavorites = false;

  bool Fits(const std::string& code, const Belongings::Entry& kept) const {
    const auto fits = [&](std::string_view category) { return category == "all" || IsInCategory(code, category); };
    const ThingRow* const thing = Word.empty() ? nullptr : Tables::Get().Find(code);
    return (Codes.empty() || std::ranges::find(Codes, code) != Codes.end()) &&
           (Categories.empty() || std::ranges::any_of(Categories, fits)) &&
           (Word.empty() || (thing && thing->Name.find(Word) != thing->Name.npos)) &&
           (!OnlyFavorites || kept.Favorite > 0);
  }
};

/// Moves all matching things into the storage or out of it, except those in use.
template <class F> void Move(Belongings& belongings, Choice choice, bool putIn, F isInUse) {
  if (!choice.Codes.empty()) {  // the chosen things may have lost their star meanwhile, or another word was typed
    choice.OnlyFavorites = false;
    choice.Word.clear();
  }
  for (auto& [code, kept] : belongings.List) {
    if (choice.Fits(code, kept) && !isInUse(code)) kept.Storage = putIn ? kept.Count : 0;
  }
}

inline void ToggleFavorite(Belongings& belongings, const std::optional<std::string>& code, int64_t now) {
  Belongings::Entry* const kept = belongings.List.Find(code.value_or(""));
  if (!kept) throw Refused("item.noItem");
  kept->Favorite = kept->Favorite > 0 ? 0 : now;
}

/// Sorts things in the order of the filter's codes, or else favourites first, then the newest first.
template <class T> void Sort(DataList<T>& items, const Belongings& belongings, const Choice& choice) {
  std::ranges::stable_sort(items, {}, [&](auto& item) {
    const auto asked = std::ranges::find(choice.Codes, item->Code) - choice.Codes.begin();
    const Belongings::Entry& kept = *belongings.List.Find(item->Code);
    return std::tuple(asked, -kept.Favorite, -kept.Time);
  });
}

}  // namespace Sandbox
