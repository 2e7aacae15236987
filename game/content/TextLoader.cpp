#include "game/content/TextLoader.h"

#include "engine/async/Background.h"
#include "engine/base/Files.h"
#include "game/content/Checksum.h"

namespace Halvo {

Task<TextLoader::Fetched> TextLoader::GetReq(std::string url) {
  Log.Debug("load: ", url);
  const Callback<void(WebRequest&)> names = [](WebRequest& request) {
    request.Header("Content-Type", "application/json");
  };
  WebReply reply = co_await Download(url, OnFailedConnection, {}, names);
  Fetched fetched{std::move(reply.Body), {}};
  co_return fetched;
}

BinaryLoader::BinaryLoader()
    : LoaderBase({.Logger = LoggerType::CoreContentBinaryLoader, .SaveDirName = "bin/", .DeleteAfterSeconds = 432000}) {
  LocalTempTimeDelete();
}

Task<BinaryLoader::Fetched> BinaryLoader::GetWebReq(std::string url) {
  const Callback<void(const WebRequest&)> tell = [this](const WebRequest& request) {
    LoadingState.Set(request.Progress());
    LoadingByte.Set(uint64_t(request.Received()));
  };
  WebReply reply = co_await Download(url, OnFailedConnection, tell);
  Log.Debug("Downloaded to: ", url);
  Fetched fetched{reply.Body, AddChecksum(reply.Body)};
  co_return fetched;
}

Task<Bytes> BinaryLoader::AsyncBinLoad(std::string path) {
  const auto read = [path] {
    auto file = Files::Read(path);
    auto content = file ? RemoveChecksum(std::move(*file)) : std::nullopt;
    if (!content) throw std::runtime_error("damaged: " + path);
    return std::move(*content);
  };
  co_return co_await Background(read);
}

}  // namespace Halvo
