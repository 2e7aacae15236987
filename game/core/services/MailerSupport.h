#pragma once
#include "game/core/services/StartUp.h"
#include "game/foundation/qnkit/ComponentSingleton.h"

namespace Halvo {

/// Opens a prepared mail to the support desk, with what it needs to know and the packed log.
class MailerSupport final : public QNKit::ComponentSingleton<MailerSupport> {
 public:
  enum class ReqId { Top, Setting, GemShop };  // where the player asked
  void Open(ReqId reqId, std::string zovivuriId, Callback<void(std::string)> onError);

 private:
  static std::string Body(ReqId reqId, const std::string& zovivuriId);
};

struct MailUtil {
  static bool EnableMailer();
};

}  // namespace Halvo
