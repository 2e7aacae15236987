#include "tools/content/IncrementalBuild.h"

#include <fmt/format.h>

#include <atomic>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <sstream>
#include <thread>

#include "engine/base/Files.h"

namespace Content {

using namespace Engine;

int32_t HashForLists(std::string_view bytes) {
  uint32_t hash = 2166136261;
  for (const char byte : bytes) hash = hash * 16777619 ^ uint8_t(byte);
  return int32_t(hash);
}

IncrementalBuild::IncrementalBuild(std::string target, std::string name)
    : _target(std::move(target)), _list(_target + "/" + name + ".made") {
  Load();
}

uint64_t IncrementalBuild::HashOf(const std::string& source) {
  const auto known = _hashes.find(source);
  if (known != _hashes.end()) return known->second;
  const auto file = source.starts_with('/') ? Engine::Files::Read(source) : std::nullopt;
  return _hashes[source] = std::hash<std::string>()(file.value_or(source));
}

void IncrementalBuild::Add(std::string name, std::vector<std::string> sources, std::function<Products()> make) {
  std::string key;
  for (const auto* list : {&_code, &sources}) {
    for (const auto& source : *list) key += fmt::format("{:x}", HashOf(source));
  }
  _tasks.push_back({std::move(name), fmt::format("{:x}", std::hash<std::string>()(key)), std::move(make)});
}

// ---- The list: a line for each entry, followed by a line for each of its files

void IncrementalBuild::Load() {
  std::ifstream lines(_list);
  Made* made = nullptr;
  for (std::string line; std::getline(lines, line);) {
    std::istringstream words(line);
    std::string name;
    if (line.starts_with(' ') && made) {
      File file;
      words >> file.Hash >> file.Size >> std::ws;
      std::getline(words, name);
      made->Files[name] = file;
    } else {
      std::string key;
      words >> key >> std::ws;
      std::getline(words, name);
      made = &(_made[name] = {key, {}});
    }
  }
}

void IncrementalBuild::Save() const {
  std::string text;
  for (const auto& [name, made] : _made) {
    text += made.Key + " " + name + "\n";
    for (const auto& [path, file] : made.Files) text += fmt::format(" {} {} {}\n", file.Hash, file.Size, path);
  }
  Engine::Files::Write(_list, text);
}

bool IncrementalBuild::IsUpToDate(const Task& task) const {
  const auto made = _made.find(task.Name);
  if (made == _made.end() || made->second.Key != task.Key) return false;
  return std::ranges::all_of(made->second.Files, [&](const auto& file) {
    return Engine::Files::Size(_target + "/" + file.first) == file.second.Size;
  });
}

// ---- Building

IncrementalBuild::Made IncrementalBuild::Write(const Task& task) const {
  Made made{task.Key, {}};
  for (const auto& [path, bytes] : task.Make()) {
    made.Files[path] = {HashForLists(bytes), bytes.size()};
    Engine::Files::Write(_target + "/" + path, bytes);
  }
  return made;
}

size_t IncrementalBuild::Run() {
  std::vector<const Task*> todo;
  std::map<std::string, Made> made;
  for (const Task& task : _tasks) {
    if (IsUpToDate(task)) made[task.Name] = std::move(_made[task.Name]);
    else todo.push_back(&task);
  }

  std::atomic<size_t> next = 0;
  std::mutex mutex;
  std::string faults;
  const auto run = [&] {
    for (size_t i; (i = next++) < todo.size();) {
      try {
        Made one = Write(*todo[i]);
        const std::lock_guard lock(mutex);
        made[todo[i]->Name] = std::move(one);
      } catch (const std::exception& e) {
        const std::lock_guard lock(mutex);
        faults += fmt::format("{}{}: {}", faults.empty() ? "" : "\n", todo[i]->Name, e.what());
      }
    }
  };
  {
    std::vector<std::jthread> threads;
    // Half of the cores, since other parts of the project are being built at the same time.
    const unsigned others = std::max(2u, std::thread::hardware_concurrency()) / 2;
    for (unsigned i = 1; i < others && i < todo.size(); ++i) threads.emplace_back(run);
    run();
  }

  std::swap(_made, made);
  std::set<std::string> wanted;
  for (const auto& [path, file] : Files()) wanted.insert(path);
  for (const auto& [name, old] : made) {
    for (const auto& [path, file] : old.Files) {
      if (!wanted.contains(path)) Engine::Files::Remove(_target + "/" + path);
    }
  }
  Save();
  if (!faults.empty()) throw std::runtime_error(faults);
  return todo.size();
}

std::map<std::string, IncrementalBuild::File> IncrementalBuild::Files() const {
  std::map<std::string, File> files;
  for (const auto& [name, made] : _made) files.insert(made.Files.begin(), made.Files.end());
  return files;
}

}  // namespace Content
