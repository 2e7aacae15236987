#pragma once
#include <exception>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

#include "game/core/Halvo.h"

namespace Halvo {

class ErrorMessages {
 public:
  /// All that there are, by their keys: a new one is a line in ErrorMessageTable.cpp.
  static std::span<const std::pair<std::string_view, std::string_view>> All();

  /// What the player reads. A key that is not in the table reads "error." and the key.
  static std::string getMessage(std::string_view key);
};

/// Why a request failed or the connection ended. A value that is handed to error callbacks, never thrown.
struct VeskClientException {
  std::string Key;
  std::exception_ptr Exception;  // behind a failure of the socket
  bool ShowDetailMessage = false;
  bool IsTemporary = false;  // about one request, not about the connection or a maintenance

  /// Nobody has refused it, and nobody knows whether it has happened.
  bool IsOutcomeUnknown() const { return Key == "disconnected" || Key == "cluster.timeout" || Key == "lost"; }
  std::string Message() const;
};

/// The content could not be brought up to date. After a fatal one the game cannot start.
class ResourceUpdateException : public std::runtime_error {
 public:
  ResourceUpdateException(const std::exception& original, bool isFatal)
      : runtime_error(original.what()), _isFatal(isFatal) {}
  bool IsFatal() const { return _isFatal; }

 private:
  bool _isFatal;
};

/// Why a socket closed. The names are keys of VeskClientException.
enum class WebsocketExceptionCode {
  Normal = 5000,
  Away,
  ProtocolError,
  UnsupportedData,
  Undefined,
  NoStatus,
  Abnormal,
  InvalidData,
  PolicyViolation,
  TooBig,
  MandatoryExtension,
  ServerError,
  TlsHandshakeFailure,
  Other
};
/// From the socket's close status, or 0 without one.
WebsocketExceptionCode ToWebsocketExceptionCode(int closeStatus);
std::string_view NameOf(WebsocketExceptionCode code);

}  // namespace Halvo
