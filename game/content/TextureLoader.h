#pragma once
#include "game/content/Download.h"
#include "game/content/LoaderBase.h"
#include "game/content/ResourceListProvider.h"
#include "game/core/services/ITextureLoader.h"

namespace Halvo {

/// Downloads pictures and caches them for five days after their last use, as the GPU wants them. Each view has its own
/// loader, and all share the cache folder.
class TextureLoader final : public LoaderBase<TextureRef>, public ITextureLoader {
 public:
  FailureHandler OnFailedConnection;
  static inline WeakRef<const ResourceListProvider> ListProvider;  // knows the hashes of the pictures

  explicit TextureLoader(bool isUILoader);
  ~TextureLoader() override { CancelOwned(); }

  Task<TextureRef> CreateLoadTask(std::string url) override { return LoaderBase::CreateLoadTask(std::move(url)); }
  bool ClearCacheFile(std::string_view url) override { return LoaderBase::ClearCacheFile(url); }
  void DeleteAllLocalTempTime() { LocalTempPurge(); }

 protected:
  std::optional<std::string> TempFileName(std::string_view url) const override;

 private:
  std::optional<int32_t> ListedHash(std::string_view url) const;
  Task<Fetched> MainLoadTask(std::string url) override { return GetWebReq(std::move(url)); }
  Task<TextureRef> LocalLoad(std::string path) override { return AsyncPngLoad(std::move(path)); }
  /// Destroys the texture after two seconds, so that its users can release it.
  void Destract(const TextureRef& texture) override;
  Task<Fetched> GetWebReq(std::string url);
  Task<TextureRef> AsyncPngLoad(std::string path);
};

}  // namespace Halvo
