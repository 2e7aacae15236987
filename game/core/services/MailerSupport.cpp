#include "game/core/services/MailerSupport.h"

#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "game/core/services/AppLogger.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/Settings.h"
#include "game/core/services/UserSettings.h"

namespace Halvo {

bool MailUtil::EnableMailer() { return Device::Current().CanMail(); }

std::string MailerSupport::Body(ReqId reqId, const std::string& zovivuriId) {
  const SystemInfo facts = Device::Current().GetSystemInfo();
  using Local = LocalPreferences;
  const std::string code =
      StringUtility::join(int(reqId), int(UserSettings::IsEnoughStorage), int(UserSettings::IsEnoughMemory), 2,
                          Format::D2(int(Local::CurrentStartUpProgress.Get())), int(Local::CurrentStartUpStatus.Get()),
                          Format::D2(int(Local::LastStartUpProgress.Get())), int(Local::LastStartUpStatus.Get()));
  return StringUtility::join(
      "お問い合わせ内容をご記入ください。\n"
      "※ なるべく詳しくご記入いただけますと、解決の近道となりますので、ご協力をお願いいたします。\n"
      "\n"
      "【お問い合わせ内容】\n"
      "発生した現象など、お問い合わせ内容についてご記入ください。\n"
      "\n"
      "【発生日時】\n"
      "発生した日時をご記入ください。\n"
      "\n"
      "【発生頻度】\n"
      "発生した頻度をご記入ください。\n"
      "\n"
      "【その他】\n"
      "その他、より詳細な状況などございましたら、ご記入をお願いいたします。\n"
      "\n"
      "※下記に該当する場合はメールが届かない可能性がございますので、お手数ですがあらかじめ設定等をご確認いただけますと"
      "幸いです。\n"
      "・ドメイン指定の受信設定をしている方で「",
      Settings::Text("supportDomain1"), "」「", Settings::Text("supportDomain2"),
      "」を設定していない場合\n"
      "・迷惑メールの受信制限等で該当メールの受信ができない設定をされている場合\n"
      "\n"
      "\n"
      "※これ以降の文章は、削除しないでください。\n"
      "\n"
      "【お客様情報】\n"
      "システム情報：",
      facts.System, "\n機種名：", facts.Model, "\nアプリバージョン：", facts.AppVersion, "\n",
      zovivuriId.empty() ? "" : "お庭コード：" + zovivuriId + "\n", "req_id：", code, "\n");
}

void MailerSupport::Open(ReqId reqId, std::string zovivuriId, Callback<void(std::string)> onError,
                         Callback<void(std::string)> onDraft) {
  if (!MailUtil::EnableMailer()) {
    return onError("メールアプリの設定がされていないため\nメールアプリを起動できません");
  }
  if (zovivuriId.empty()) zovivuriId = LocalPreferences::ZoviVuriId.Get();
  Mail mail{.To = Settings::Text("supportAddress"),
            .Subject = "アプリ版トブヴェスク問い合わせ",
            .Body = Body(reqId, zovivuriId),
            .Attachments = {}};
  std::optional<std::string> pack;
  try {
    pack = AppLogger::Instance().CreateAttachmentLogFile(zovivuriId);
  } catch (const FileError& e) {
    Log::Error(e.what());
    if (e.DiskFull) onError("ストレージの空き容量が不足しています");
  }
  if (pack) mail.Attachments.push_back(*pack);

  const auto clearAway = [pack] {
    if (pack) Files::Remove(*pack);
  };
  const auto sent = [clearAway, onDraft](const std::string& draft) {
    clearAway();
    if (!draft.empty()) onDraft("メールの したがきを ほぞんしました");
  };
  const auto failed = [clearAway, onError](std::exception_ptr error) {
    clearAway();
    Log::Exception(error);
    onError("メールアプリを起動できません");
  };
  Device::Current().Send(mail).Then(World::GlobalOwner(), sent, failed);
}

}  // namespace Halvo
