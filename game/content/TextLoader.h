#pragma once
#include "game/content/Download.h"
#include "game/content/LoaderBase.h"

namespace Halvo {

/// Downloads texts and keeps them in memory only.
class TextLoader final : public LoaderBase<std::string> {
 public:
  FailureHandler OnFailedConnection;

  TextLoader() : LoaderBase({.Logger = LoggerType::CoreContentTextLoader}) {}
  ~TextLoader() override { CancelOwned(); }

 private:
  Task<Fetched> MainLoadTask(std::string url) override { return GetReq(std::move(url)); }
  Task<std::string> LocalLoad(std::string) override { throw std::logic_error("texts are not kept"); }
  Task<Fetched> GetReq(std::string url);
};

/// Downloads other files and caches them for five days after their last use. No list has their hashes: a file never
/// changes under its name.
class BinaryLoader final : public LoaderBase<Bytes> {
 public:
  FailureHandler OnFailedConnection;
  ObservableValue<float> LoadingState;  // progress of the current download, from 0 to 1
  ObservableValue<uint64_t> LoadingByte;

  BinaryLoader();
  ~BinaryLoader() override { CancelOwned(); }

 private:
  Task<Fetched> MainLoadTask(std::string url) override { return GetWebReq(std::move(url)); }
  Task<Bytes> LocalLoad(std::string path) override { return AsyncBinLoad(std::move(path)); }
  Task<Fetched> GetWebReq(std::string url);
  Task<Bytes> AsyncBinLoad(std::string path);
};

}  // namespace Halvo
