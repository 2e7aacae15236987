#include "game/core/services/ErrorMessages.h"

#include <array>
#include <unordered_map>

#include "game/core/services/Logger.h"

namespace Halvo {

std::string ErrorMessages::getMessage(std::string_view key) {
  static const std::unordered_map<std::string_view, std::string_view> MESSAGES(All().begin(), All().end());
  if (const auto found = MESSAGES.find(key); found != MESSAGES.end()) return std::string(found->second);
  const std::string text = "error." + std::string(key);
  Log::Info(text, " のエラーメッセージ登録がされていません");
  return text;
}

std::string VeskClientException::Message() const {
  return ShowDetailMessage ? ErrorMessages::getMessage(Key) : "内部エラーが発生しました\nエラーコード#" + Key;
}

WebsocketExceptionCode ToWebsocketExceptionCode(int closeStatus) {
  if (closeStatus >= 1000 && closeStatus <= 1011) return WebsocketExceptionCode(closeStatus + 4000);
  return closeStatus == 1015 ? WebsocketExceptionCode::TlsHandshakeFailure : WebsocketExceptionCode::Other;
}

std::string_view NameOf(WebsocketExceptionCode code) {
  static constexpr std::array<std::string_view, 14> NAMES{"Normal",
                                                          "Away",
                                                          "ProtocolError",
                                                          "UnsupportedData",
                                                          "Undefined",
                                                          "NoStatus",
                                                          "Abnormal",
                                                          "InvalidData",
                                                          "PolicyViolation",
                                                          "TooBig",
                                                          "MandatoryExtension",
                                                          "ServerError",
                                                          "TlsHandshakeFailure",
                                                          "Other"};
  return NAMES[size_t(code) - size_t(WebsocketExceptionCode::Normal)];
}

}  // namespace Halvo
