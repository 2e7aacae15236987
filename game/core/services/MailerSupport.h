#pragma once
#include "game/core/services/StartUp.h"
#include "game/foundation/qnkit/ComponentSingleton.h"

namespace Halvo {

/// Opens a prepared mail to the support desk, with information about the device and the packed log.
class MailerSupport final : public QNKit::ComponentSingleton<MailerSupport> {
 public:
  enum class ReqId { Top, Setting, GemShop };  // screen from which the player writes
  /// Both callbacks receive a message for the player. `onDraft` is called if the device has no mail program and saves a
  /// draft instead.
  void Open(ReqId reqId, std::string zovivuriId, Callback<void(std::string)> onError,
            Callback<void(std::string)> onDraft = {});

 private:
  static std::string Body(ReqId reqId, const std::string& zovivuriId);
};

struct MailUtil {
  static bool EnableMailer();
};

}  // namespace Halvo
