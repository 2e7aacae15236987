#pragma once
#include "game/core/services/StartUp.h"
#include "game/foundation/qnkit/ComponentSingleton.h"

namespace Halvo {

/// Opens a prepared mail to the support desk, with what it needs to know and the packed log.
class MailerSupport final : public QNKit::ComponentSingleton<MailerSupport> {
 public:
  enum class ReqId { Top, Setting, GemShop };  // where the player asked
  /// Both hear what the player should know. A device without a mail program of its own keeps a draft.
  void Open(ReqId reqId, std::string zovivuriId, Callback<void(std::string)> onError,
            Callback<void(std::string)> onDraft = {});

 private:
  static std::string Body(ReqId reqId, const std::string& zovivuriId);
};

struct MailUtil {
  static bool EnableMailer();
};

}  // namespace Halvo
