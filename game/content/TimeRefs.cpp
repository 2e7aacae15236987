#include "game/content/TimeRefs.h"

#include <cstring>

#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "game/content/ContentPaths.h"
#include "game/content/InitFurnitureAsset.h"
#include "game/core/services/DirectoryUtility.h"
#include "game/core/services/Logger.h"
#include "game/foundation/qnkit/Utility.h"

namespace Halvo {
namespace {

// Four zero bytes end each name.
constexpr std::string_view SEPARATOR("\0\0\0\0", 4);

template <class T> void Put(Bytes& bytes, T number) {
  for (size_t i = 0; i < sizeof number; ++i) bytes += char(uint64_t(number) >> 8 * i);
}

class RefReader {
 public:
  explicit RefReader(std::string_view bytes) : _left(bytes) {}

  template <class T> T Number() {
    if (_left.size() < sizeof(T)) throw std::runtime_error("it ends too early");
    T number = 0;
    for (size_t i = 0; i < sizeof number; ++i) number |= T(T(uint8_t(_left[i])) << 8 * i);
    _left.remove_prefix(sizeof number);
    return number;
  }
  std::string Name() {
    const size_t end = _left.find(SEPARATOR);
    if (end == _left.npos) throw std::runtime_error("a name has no end");
    std::string name(_left.substr(0, end));
    _left.remove_prefix(end + SEPARATOR.size());
    return name;
  }

 private:
  std::string_view _left;
};

template <class Make> std::shared_ptr<TimeRefs> Share(std::weak_ptr<TimeRefs>& shared, Make make) {
  auto refs = shared.lock();
  if (!refs) shared = refs = std::make_shared<TimeRefs>(make());
  return refs;
}

}  // namespace

std::shared_ptr<TimeRefs> TimeRefs::OfFiles() {
  static std::weak_ptr<TimeRefs> shared;
  return Share(shared, [] {
    return Rules{.File = PersistentDataPathUtility::GetSecretPersistentDataPath() + "/time.dic",
                 .Kept = ContentPaths::TemporaryCache()};
  });
}

std::shared_ptr<TimeRefs> TimeRefs::OfBundles() {
  static std::weak_ptr<TimeRefs> shared;
  const auto stays = [](std::string_view name) {
    constexpr std::string_view FURNITURE = "furniture/";
    return name.starts_with("avatar/") ||
           (name.starts_with(FURNITURE) && IsInitFurnitureAsset(name.substr(FURNITURE.size())));
  };
  return Share(shared, [&] {
    return Rules{.File = PersistentDataPathUtility::GetSecretPersistentDataPath() + "/ab_time.dic",
                 .Kept = PersistentDataPathUtility::GetPersistentDataPath() + "/",
                 .Stays = stays};
  });
}

TimeRefs::TimeRefs(Rules rules) : _rules(std::move(rules)) { LocalTimeDicLoad(); }

TimeRefs::~TimeRefs() {
  if (_changed) LocalTimeDicSave();
}

void TimeRefs::LocalTimeDicSave() {
  _changed = false;
  Bytes bytes;
  Put(bytes, uint32_t(_folders.size()));
  for (auto& [folder, names] : _folders) {
    bytes.append(folder).append(SEPARATOR);
    Put(bytes, uint32_t(names.size()));
    for (auto& [name, lastUse] : names) {
      bytes.append(name).append(SEPARATOR);
      Put(bytes, lastUse);
    }
  }
  try {
    Files::Write(_rules.File, bytes);
  } catch (const std::exception& e) {
    Log::Error("cannot remember what the caches hold: ", e.what());
  }
}

void TimeRefs::LocalTimeDicLoad() {
  const auto bytes = Files::Read(_rules.File);
  if (!bytes) return;
  bool dropped = false;
  try {
    Read(*bytes, dropped);
  } catch (const std::exception& e) {
    Log::Error(_rules.File, " is damaged: ", e.what());
    CatchAndLog([&] { Files::Remove(_rules.File); });
    dropped = true;  // the entries before the damage are kept
  }
  if (dropped) LocalTimeDicSave();
}

void TimeRefs::Read(std::string_view bytes, bool& dropped) {
  RefReader reader(bytes);
  for (auto folders = reader.Number<int32_t>(); folders > 0; --folders) {
    const std::string path = reader.Name();
    const bool kept = path.starts_with(_rules.Kept);
    if (!kept) dropped = true;
    else if (!_folders.try_emplace(path).second) throw std::runtime_error(path + " is there twice");
    for (auto names = reader.Number<int32_t>(); names > 0; --names) {
      const std::string name = reader.Name();
      const auto lastUse = reader.Number<uint64_t>();
      if (kept && !_folders[path].emplace(name, lastUse).second) throw std::runtime_error(name + " is there twice");
    }
  }
}

void TimeRefs::SaveSoon() {
  if (std::exchange(_changed, true)) return;
  Start(_owner, [this]() -> Task<> {
    co_await NextFrame(1, Phase::EndOfFrame);
    if (_changed) LocalTimeDicSave();
  });
}

void TimeRefs::Stamp(const std::string& folder, const std::string& name) {
  _folders[folder][name] = QNKit::TimeUtility::GetLocalUnix();
  SaveSoon();
}

void TimeRefs::TimeDel(const std::string& folder, uint64_t maxAge) {
  const uint64_t now = QNKit::TimeUtility::GetLocalUnix();
  const bool changed = std::erase_if(_folders[folder], [&](auto& entry) {
    const auto& [name, lastUse] = entry;
    // Unsigned: a time in the future, from before the clock was set back, counts as very old.
    if (now - lastUse <= maxAge || (_rules.Stays && _rules.Stays(name))) return false;
    CatchAndLog([&] {
      const std::string path = folder + name;
      if (!Files::IsSafePath(name) || !Files::Exists(path)) return;
      Files::Remove(path);
      Log::Debug("ファイルを削除しました", path);
    });
    return true;
  });
  if (changed) LocalTimeDicSave();
}

void TimeRefs::ClearCacheList(const std::string& folder) {
  std::erase_if(_folders[folder], [&](auto& entry) { return !Files::Exists(folder + entry.first); });
  LocalTimeDicSave();
}

}  // namespace Halvo
