#pragma once
#include "game/core/Halvo.h"

namespace Halvo {

/// The pages of the settings. Other scenes open one by its number.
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

/// What stands above a page. The one for linking an account keeps the title that it was opened from.
const char* TitleOf(SettingType page);

}  // namespace Halvo
