// Tests of the log files on the device and of the support mail that includes them.
#include "game/core/services/AppLogger.h"

#include <zlib.h>

#include "engine/base/Strings.h"
#include "game/core/CoreTest.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/MailerSupport.h"
#include "game/core/services/Settings.h"

using namespace Halvo;

struct MailBox : LocalDevice {
  using LocalDevice::LocalDevice;
  std::optional<Mail> mail;
  std::string pack;  // content of the attachment
  AsyncResult<std::string> Send(const Mail& sent) override {
    mail = sent;
    if (!sent.Attachments.empty()) pack = Files::Read(sent.Attachments[0]).value_or("");
    return LocalDevice::Send(sent);
  }
};

class AppLog : public CoreTest {
 protected:
  void SetUp() override {
    setenv("TZ", "UTC", 1);
    tzset();
    Time::SetClock([this] { return _now; });
    Settings::Set("logPackPassword", "secret");
    Settings::Set("logPackSalt", "salt");
  }
  void TearDown() override { Engine::Log::SetLevel(LogLevel::Info); }

  std::string FileOf(int day) const { return Logs() + "/yr202401" + Format::D2(day) + ".txt"; }
  std::string Logs() const { return Device::Current().PathOf(Device::Folder::Private) + "/logs"; }
  /// Returns what was logged on a day, without the system information that is logged at each start.
  std::string Written(int day) const {
    std::string text = Files::Read(FileOf(day)).value_or("");
    const size_t start = text.find("[Debug]--------\n");
    return start == text.npos ? text : text.substr(start + 16);
  }

  DateTime _now = Time::FromMilliseconds(1'704'758'399'999);  // 2024-01-08 23:59:59.999
};

static std::string Unpack(const std::string& gzip) {
  std::string text(1 << 20, '\0');
  z_stream stream{};
  inflateInit2(&stream, 15 + 16);
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(gzip.data()));
  stream.avail_in = uInt(gzip.size());
  stream.next_out = reinterpret_cast<Bytef*>(text.data());
  stream.avail_out = uInt(text.size());
  EXPECT_EQ(inflate(&stream, Z_FINISH), Z_STREAM_END);
  text.resize(stream.total_out);
  inflateEnd(&stream);
  return text;
}

TEST_F(AppLog, WritesAFilePerDay) {
  for (int day = 1; day <= 7; ++day) Files::Write(FileOf(day), "old");
  auto& log = AppLogger::Instance();
  EXPECT_EQ(log.LogFiles().size(), AppLogger::SAVE_FILE_NUM + 1);
  EXPECT_TRUE(!Files::Exists(FileOf(2)) && Files::Exists(FileOf(3)));

  log.Debug("a", nullptr, 3);
  log.Info("nothing");
  log.Warning("nothing");
  _now += std::chrono::milliseconds(1);
  log.Error("庭");
  log.StopLog();
  log.Exception(std::make_exception_ptr(std::runtime_error("broken")), &log.Host());
  EXPECT_EQ(Written(8), "[2024/01/08 23:59:59.999][Debug]a3\n");
  EXPECT_EQ(Written(9),
            "[2024/01/09 00:00:00.000][Error]庭\n"
            "[2024/01/09 00:00:00.000][Exception]broken\n"
            "[2024/01/09 00:00:00.000][Exception]World/_Singleton Halvo.AppLogger\n");
  EXPECT_EQ(GetBytesReadable(3'905'945'600), "3.638 GB");
}

TEST_F(AppLog, CanBeUsedFromAllThreads) {
  constexpr size_t LINES = 500;
  auto& log = AppLogger::Instance();
  std::vector<std::thread> threads;
  for (char who : {'a', 'b', 'c', 'd'}) {
    threads.emplace_back([&log, line = std::string(200, who)] {
      for (size_t i = 0; i < LINES; ++i) log.Debug(line);
    });
  }
  for (size_t i = 0; i < LINES; ++i) log.StopLog();
  for (auto& thread : threads) thread.join();
  size_t whole = 0;
  const std::string text = Written(8);
  for (auto line : Strings::Split(text, '\n')) {
    whole += line.size() == 232 && line.substr(32).find_first_not_of(line[32]) == line.npos;
  }
  EXPECT_EQ(whole, 4 * LINES);
}

TEST_F(AppLog, IsUploadedForSupport) {
  const auto device = std::make_shared<MailBox>(DeviceSettings{.Root = Folder});
  Device::Use(device);
  std::string kept;
  for (int i = 0; i < 700; ++i) kept += "庭と";  // multi-byte characters that lie across all block boundaries
  Files::Write(FileOf(7), kept);
  AppLogger::Instance();
  LocalPreferences::CurrentStartUpProgress.Set(StartUpProgress::Complete);
  LocalPreferences::CurrentStartUpStatus.Set(StartUpStatus::NonError);
  LocalPreferences::LastStartUpProgress.Set(StartUpProgress::DownLoadInit);
  LocalPreferences::LastStartUpStatus.Set(StartUpStatus::NetworkError);

  std::string errors, notices;
  MailerSupport::Instance().Open(
      MailerSupport::ReqId::Setting, "../a", [&](std::string text) { errors += text; },
      [&](std::string text) { notices += text; });
  ASSERT_TRUE(device->mail && device->mail->Attachments.size() == 1) << errors;
  EXPECT_NE(device->mail->Body.find("お庭コード：../a\nreq_id：1112320051\n"), std::string::npos);
  EXPECT_EQ(StringUtility::Decrypt(Unpack(device->pack)), kept + *Files::Read(FileOf(8)));
  const std::filesystem::path pack = device->mail->Attachments[0];
  EXPECT_TRUE(pack.filename().string().starts_with(".._a_") && pack.extension() == ".gz") << pack;
  EXPECT_FALSE(Files::Exists(pack));
  EXPECT_EQ(errors, "");
  EXPECT_EQ(notices, "メールの したがきを ほぞんしました");

  Device::Use(std::make_shared<LocalDevice>(DeviceSettings{.Root = Folder, .HasMail = false}));
  MailerSupport::Instance().Open(MailerSupport::ReqId::Top, "", [&](std::string text) { errors += text; });
  EXPECT_EQ(errors, "メールアプリの設定がされていないため\nメールアプリを起動できません");
}
