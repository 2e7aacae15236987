#pragma once
#include "engine/base/Log.h"
#include "engine/scene/Node.h"
#include "game/core/services/StringUtility.h"

namespace Halvo {

/// Console log for developers. The running game prints only errors, since AppLogger sets that level; tests and single
/// scenes print more. Warnings are always discarded.
class Log {
 public:
  template <class... A> static void Debug(const A&... parts) { Engine::Log::Info(StringUtility::join(parts...)); }
  template <class... A> static void Info(const A&... parts) { Engine::Log::Warning(StringUtility::join(parts...)); }
  template <class... A> static void Warning(const A&...) {}
  template <class... A> static void Error(const A&... parts) { Engine::Log::Error(StringUtility::join(parts...)); }
  static void Exception(std::exception_ptr error, const Owner* context = nullptr) {
    LogError(std::move(error), context);
  }
};

/// Interface of logs that can be switched off.
class ILogger {
 public:
  virtual ~ILogger() = default;
  template <class... A> void Debug(const A&... parts) { WriteDebug(StringUtility::join(parts...)); }
  template <class... A> void Info(const A&... parts) { WriteInfo(StringUtility::join(parts...)); }
  template <class... A> void Warning(const A&...) {}
  template <class... A> void Error(const A&... parts) { WriteError(StringUtility::join(parts...)); }
  virtual void Exception(std::exception_ptr error, const Owner* context = nullptr) = 0;

 protected:
  virtual void WriteDebug(const std::string& text) = 0;
  virtual void WriteInfo(const std::string& text) = 0;
  virtual void WriteError(const std::string& text) = 0;
};

/// Groups of classes whose logs are switched off together.
enum class LoggerType {
  AppLogger,
  AreaAreaObjectsLayerView,
  AreaAreaObjectManipulator,
  AreaAvatarDirector,
  AreaAreaBehaviour,
  AreaGarden,
  AreaMultiCellSelector,
  AreaAreaPresenter,
  AvatarAvatarCreator,
  ClientVeskClient,
  CoreContentTextureLoader,
  CoreContentAssetLoader,
  CoreContentTextLoader,
  CoreContentListLoader,
  AreaObjectManager,
  CoreContentBinaryLoader
};

/// Provides the console log, or for groups that are switched off a log that only writes errors. Components get their
/// log once and keep it.
class Logger {
 public:
  static ILogger& GetLogger(LoggerType type);
  /// Switches off all other groups.
  static void Initialize(const std::vector<LoggerType>& enabled);
  static void Enable(const std::vector<LoggerType>& types);
  static void Disable(const std::vector<LoggerType>& types);
};

}  // namespace Halvo
