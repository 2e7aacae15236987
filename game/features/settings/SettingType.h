#pragma once
#include "game/core/Halvo.h"

namespace Halvo {

/// Pages of the settings. Other scenes open them by number.
enum class SettingType {
  Top,
  Confort,
  Notification,
  UserInformation,
  GameSetting,
  QuestHistory,
  PaymentHistory,
  ServiceInformation,
  License,
  PrivacyPolicy,
  TermOfService,
  ActOnSettlement,
  ApplicationCurrency,
  SpecifiedCommercialTransactionsLaw,
  Bbs,
  MigrationWay,
  AccountLink,
  Inquiry,
  BlockList,
  ChatSetting,
};

/// Returns the title of a page. The page that links an account keeps the previous page's title.
const char* TitleOf(SettingType page);

}  // namespace Halvo
