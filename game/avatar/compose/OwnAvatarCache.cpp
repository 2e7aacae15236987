#include "game/avatar/compose/OwnAvatarCache.h"

#include "engine/async/Background.h"
#include "engine/base/Files.h"
#include "game/content/FBSFactory.h"
#include "game/content/Sealed.h"
#include "game/core/services/DirectoryUtility.h"
#include "game/core/services/LocalPreferences.h"

namespace Halvo {

static constexpr const char *KEYS = "AvatarPartsKeys", *FLAGS = "aflg", *SHEET = "self_";

/// How fine the sheets are, whose, and which look: another account may have used this device before, or this one
/// another device.
static std::string TagOf(const std::string& look, bool isLowQuality) {
  return (isLowQuality ? "2x " : "3x ") + LocalPreferences::ZoviVuriId.Get() + " " + look;
}

/// Tables are read as well with a seal at their end.
static void SealFile(const FBSFactory& store, const char* code) {
  if (auto file = store.LoadFile(code)) store.SaveFile(code, Seal(std::move(*file)));
}

static FBSFactory::File LoadSealed(const FBSFactory& store, const std::string& code) {
  auto file = store.LoadFile(code);
  return file ? Unseal(std::move(*file)) : std::nullopt;
}

Task<std::optional<OwnAvatarCache>> OwnAvatarCache::Load(std::string look, bool isLowQuality) {
  const FBSFactory& store = FBSFactory::Instance();
  if (!LoadSealed(store, KEYS) || !LoadSealed(store, FLAGS)) co_return std::nullopt;
  const auto keys = store.LoadStringArray(KEYS);
  const auto flags = store.LoadAvatarFlag(FLAGS);
  if (!keys || keys->empty() || keys->front() != TagOf(look, isLowQuality) || !flags) co_return std::nullopt;

  std::vector<Bytes> files;  // all at once: another avatar may be kept meanwhile
  for (size_t i = 1; i < keys->size(); ++i) {
    auto file = LoadSealed(store, SHEET + (*keys)[i]);
    if (!file) co_return std::nullopt;
    files.push_back(std::move(*file));
  }
  std::vector<Engine::Load<PartSheetRef>> reads;
  for (Bytes& file : files) {
    reads.push_back(
        Background([file = std::move(file)]() mutable -> PartSheetRef { return PartSheet::Read(std::move(file)); }));
  }
  auto parts = co_await Try(All(std::move(reads)));
  if (!parts) co_return std::nullopt;  // one is damaged
  co_return OwnAvatarCache{std::move(*parts.Value), *flags};
}

Task<> OwnAvatarCache::Save(OwnAvatarCache avatar, std::string look, bool isLowQuality) {
  const auto write = Background([parts = avatar.Parts] {
    std::vector<Bytes> files;
    for (const PartSheetRef& part : parts) files.push_back(part->Write());
    return files;
  });
  const std::vector<Bytes> files = co_await write;
  const FBSFactory& store = FBSFactory::Instance();
  store.DeleteFiles(std::string(SHEET) + "*");
  store.DeleteFile(FLAGS);
  store.DeleteFile(KEYS);
  std::vector<std::string> keys{TagOf(look, isLowQuality)};
  for (size_t i = 0; i < files.size(); ++i) {
    keys.push_back(avatar.Parts[i]->Metadata.Name);
    store.SaveFile(SHEET + keys.back(), Seal(files[i]));
  }
  store.SaveStringArray(KEYS, keys);
  store.SaveAvatarFlag(FLAGS, avatar.Flags);
  for (const char* const code : {KEYS, FLAGS}) SealFile(store, code);
}

void OwnAvatarCache::Forget() { FBSFactory::Instance().DeleteFile(KEYS); }

void OwnAvatarCache::DeleteOldPictures() {
  const std::string folder = PersistentDataPathUtility::GetPersistentDataPath() + "/tex/self_";
  if (!Files::Exists(folder + "cloth.key")) return;
  for (const char* file : {"front.png", "front.meta", "back.png", "back.meta"}) Files::Remove(folder + file);
}

}  // namespace Halvo
