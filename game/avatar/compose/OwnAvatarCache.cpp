#include "game/avatar/compose/OwnAvatarCache.h"

#include "engine/async/Background.h"
#include "engine/base/Files.h"
#include "game/content/Checksum.h"
#include "game/content/FBSFactory.h"
#include "game/core/services/DirectoryUtility.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/Settings.h"

namespace Halvo {

static constexpr const char *KEYS = "AvatarPartsKeys", *FLAGS = "aflg", *SHEET = "self_";

/// Identifies a cached avatar by resolution, content version, account and look.
static std::string CacheKey(const std::string& look, bool isLowQuality) {
  return StringUtility::join(isLowQuality ? "2x " : "3x ", Settings::Text("contentVersion"), " ",
                             LocalPreferences::ZoviVuriId.Get(), " ", look);
}

/// Appends a checksum to a file. Readers of the table ignore it.
static void SealFile(const FBSFactory& store, const char* code) {
  if (auto file = store.LoadFile(code)) store.SaveFile(code, AddChecksum(std::move(*file)));
}

static FBSFactory::File LoadSealed(const FBSFactory& store, const std::string& code) {
  auto file = store.LoadFile(code);
  return file ? RemoveChecksum(std::move(*file)) : std::nullopt;
}

/// The avatar that is being written.
struct PendingWrite {
  std::string Key;
  OwnAvatarCache Avatar;
};
static std::shared_ptr<const PendingWrite> pendingWrite;
struct WriteGuard {
  std::shared_ptr<const PendingWrite> Own;
  ~WriteGuard() {
    if (pendingWrite == Own) pendingWrite = nullptr;
  }
};

Task<std::optional<OwnAvatarCache>> OwnAvatarCache::Load(std::string look, bool isLowQuality) {
  if (pendingWrite) {
    if (pendingWrite->Key == CacheKey(look, isLowQuality)) co_return pendingWrite->Avatar;
    co_return std::nullopt;
  }
  const FBSFactory& store = FBSFactory::Instance();
  if (!LoadSealed(store, KEYS) || !LoadSealed(store, FLAGS)) co_return std::nullopt;
  const auto keys = store.LoadStringArray(KEYS);
  const auto flags = store.LoadAvatarFlag(FLAGS);
  if (!keys || keys->empty() || keys->front() != CacheKey(look, isLowQuality) || !flags) co_return std::nullopt;

  std::vector<Bytes> files;  // read before the first co_await, since another avatar may replace these files
  for (size_t i = 1; i < keys->size(); ++i) {
    auto file = LoadSealed(store, SHEET + (*keys)[i]);
    if (!file) co_return std::nullopt;
    files.push_back(std::move(*file));
  }
  std::vector<Engine::AsyncResult<PartSheetRef>> reads;
  for (Bytes& file : files) {
    reads.push_back(
        Background([file = std::move(file)]() mutable -> PartSheetRef { return PartSheet::Read(std::move(file)); }));
  }
  auto parts = co_await Try(All(std::move(reads)));
  if (!parts) co_return std::nullopt;  // a sheet is invalid
  co_return OwnAvatarCache{std::move(*parts.Value), *flags};
}

Task<> OwnAvatarCache::Save(OwnAvatarCache avatar, std::string look, bool isLowQuality) {
  const auto own = std::make_shared<const PendingWrite>(CacheKey(look, isLowQuality), std::move(avatar));
  const WriteGuard end{pendingWrite = own};
  const auto write = Background([parts = own->Avatar.Parts] {
    std::vector<Bytes> files;
    for (const PartSheetRef& part : parts) files.push_back(part->Write());
    return files;
  });
  const std::vector<Bytes> files = co_await write;
  if (pendingWrite != own) co_return;  // a newer avatar has replaced this one
  const FBSFactory& store = FBSFactory::Instance();
  store.DeleteFiles(std::string(SHEET) + "*");
  store.DeleteFile(FLAGS);
  store.DeleteFile(KEYS);
  std::vector<std::string> keys{own->Key};
  for (size_t i = 0; i < files.size(); ++i) {
    keys.push_back(own->Avatar.Parts[i]->Metadata.Name);
    store.SaveFile(SHEET + keys.back(), AddChecksum(files[i]));
  }
  store.SaveStringArray(KEYS, keys);
  store.SaveAvatarFlag(FLAGS, own->Avatar.Flags);
  for (const char* const code : {KEYS, FLAGS}) SealFile(store, code);
}

bool OwnAvatarCache::IsSaving() { return pendingWrite != nullptr; }

void OwnAvatarCache::Clear() {
  pendingWrite = nullptr;
  FBSFactory::Instance().DeleteFile(KEYS);
}

void OwnAvatarCache::DeleteOldPictures() {
  const std::string folder = PersistentDataPathUtility::GetPersistentDataPath() + "/tex/self_";
  if (!Files::Exists(folder + "cloth.key")) return;
  for (const char* file : {"front.png", "front.meta", "back.png", "back.meta"}) Files::Remove(folder + file);
}

}  // namespace Halvo
