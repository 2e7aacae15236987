#include "sandbox/Columns.h"

#include "sandbox/Tasks.h"

namespace Sandbox {
namespace {

using Say = std::function<void(const std::string& fault)>;

void CheckColumns(const Json& value, const Columns& columns, const Say& say) {
  for (const Json& row : value.List()) CheckColumns(row, columns, say);
  if (columns.Inner.empty()) return;
  for (auto& [name, member] : value.Map()) {
    const auto known = columns.Inner.find(name);
    if (known == columns.Inner.end()) say("there is no column \"" + std::string(name) + '"');
    else CheckColumns(member, known->second, say);
  }
}

void CheckQuest(const Json& quest, const Json& stories, const Say& say) {
  const auto label = quest["label"].Text(), type = quest["type"].Text();
  const bool isStep = std::ranges::count(STEP_LABELS, label) > 0;
  if (!isStep && !std::ranges::count(SINGLE_LABELS, label)) {
    say("no quest has the label \"" + std::string(label) + '"');
  } else if (isStep ? !type.empty() : !std::ranges::count(SINGLE_TYPES, type)) {
    say("no quest of this label has the type \"" + std::string(type) + '"');
  }
  for (const Json& task : quest["tasks"].List()) {
    const std::string_view type = task["type"].Text();
    if (std::ranges::find(TASK_TYPES, type) == std::end(TASK_TYPES)) {
      say("nothing counts for a task of the type \"" + std::string(type) + '"');
    }
  }
  if (label != "base") return;
  const std::string_view chapter = TypeOf(quest["code"].Text());
  if (std::ranges::none_of(stories.List(), [&](auto& story) { return story["code"].Text() == chapter; })) {
    say("\"stories\" has no row for " + std::string(chapter));
  }
}

}  // namespace

Columns& Columns::Known() {
  static Columns known;
  return known;
}

std::vector<std::string> FaultsOf(std::string_view file, const Json& tables) {
  std::vector<std::string> faults;
  for (auto& [table, rows] : tables.Map()) {
    std::string place(table);
    const Say say = [&](const std::string& fault) {
      faults.push_back(std::string(file) + ": " + place + ": " + fault);
    };
    const auto known = Columns::Known().Inner.find(table);
    if (known == Columns::Known().Inner.end()) {
      say("nobody reads this table");
      continue;
    }
    if (rows.GetKind() != Json::Kind::List) CheckColumns(rows, known->second, say);
    for (size_t i = 0; i < rows.List().size(); ++i) {
      const std::string_view code = rows[i]["code"].Text();
      place = code.empty() ? std::string(table) + " " + std::to_string(i + 1) : std::string(code);
      CheckColumns(rows[i], known->second, say);
      if (table == "quests") CheckQuest(rows[i], tables["stories"], say);
    }
  }
  return faults;
}

}  // namespace Sandbox
