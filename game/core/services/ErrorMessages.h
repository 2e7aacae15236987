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
  /// Returns all messages by their keys. They are defined in ErrorMessageTable.cpp.
  static std::span<const std::pair<std::string_view, std::string_view>> All();

  /// Returns the message for players, or "error." and the key if there is none.
  static std::string getMessage(std::string_view key);
};

/// Reason why a request failed or the connection closed. Passed to error callbacks, never thrown.
struct VeskClientException {
  std::string Key;
  std::exception_ptr Exception;  // cause of a socket error
  bool ShowDetailMessage = false;
  bool IsTemporary = false;  // concerns a single request, not the connection or maintenance

  /// Returns whether it is unknown if the server has carried out the request.
  bool IsOutcomeUnknown() const { return Key == "disconnected" || Key == "cluster.timeout" || Key == "lost"; }
  std::string Message() const;
};

/// Thrown if the game's content can't be updated. After a fatal error the game can't start.
class ResourceUpdateException : public std::runtime_error {
 public:
  ResourceUpdateException(const std::exception& original, bool isFatal)
      : runtime_error(original.what()), _isFatal(isFatal) {}
  bool IsFatal() const { return _isFatal; }

 private:
  bool _isFatal;
};

/// Reasons why a socket closed. The names of the values are also keys of VeskClientException.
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
/// `closeStatus`: status of the WebSocket protocol, or 0 if there is none.
WebsocketExceptionCode ToWebsocketExceptionCode(int closeStatus);
std::string_view NameOf(WebsocketExceptionCode code);

}  // namespace Halvo
