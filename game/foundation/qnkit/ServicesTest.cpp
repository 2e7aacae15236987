// Tests of components and managers, on a device with its own folders.
#include <gmock/gmock.h>
#include <unistd.h>

#include <thread>

#include "engine/base/Files.h"
#include "engine/data/Resources.h"
#include "engine/device/LocalDevice.h"
#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/foundation/qnkit/AESCryptService.h"
#include "game/foundation/qnkit/DelayCaller.h"
#include "game/foundation/qnkit/FileUtil.h"
#include "game/foundation/qnkit/Lazy.h"
#include "game/foundation/qnkit/LocalSaveManager.h"
#include "game/foundation/qnkit/LoggerManager.h"
#include "game/foundation/qnkit/MemorySweep.h"
#include "game/foundation/qnkit/SceneManager.h"
#include "game/foundation/qnkit/Screen.h"

namespace QNKit {
namespace {

using Engine::Component;
using Engine::Node;
using Engine::World;
using testing::ElementsAre;

struct ServicesTest : testing::Test {
  const std::string root = testing::TempDir() + "services-" + std::to_string(getpid());
  std::vector<std::string> logged;
  std::shared_ptr<void> handler = Engine::Log::Listen([this](auto& entry) { logged.emplace_back(entry.Text); });

  void WriteScene(const std::string& name, const std::string& nodes = "") {
    Engine::Files::Write(root + "/layouts/" + name + ".xml", "<scene name=\"" + name + "\">" + nodes + "</scene>");
  }
  template <class F> static void RunUntil(F isDone) {
    for (int i = 0; i < 1000 && !isDone(); ++i) {
      World::Step(0.03);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }

  ServicesTest() {
    Engine::Log::SetConsole(false);
    Engine::Resources::SetRoot(root);
    Engine::Device::Use(std::make_shared<Engine::LocalDevice>(Engine::DeviceSettings{.Root = root + "/"}));
  }
  ~ServicesTest() override {
    World::Close();
    Engine::Device::Use(nullptr);
    Engine::Resources::SetRoot("assets");
    Engine::Files::Remove(root);
    Engine::Time::SetClock(nullptr);
    Engine::Log::SetConsole(true);
  }
};

struct TestComponent : Component {};

TEST_F(ServicesTest, CallsAfterADelayUnlessCancelled) {
  std::string called;
  const auto call = [&](char name) { return [&, name] { called += name; }; };
  Node& node = Node::Create("executor");
  TestComponent& executor = node.Add<TestComponent>();
  const auto first = DelayCaller::DelayCall(0, call('a'));
  const auto second = DelayCaller::DelayCall(executor, 0.05, call('b'));
  DelayCaller::DelayCall(executor, 0.05, call('c'));
  EXPECT_EQ(*second, *first + 1);
  EXPECT_EQ(called, "");
  World::Step(0.03);
  EXPECT_EQ(called, "a");
  DelayCaller::CancelCall(second);
  DelayCaller::CancelCall({});
  World::Step(0.03);
  World::Step(0.03);
  EXPECT_EQ(called, "ac");

  Utility::WaitAction(call('d'), 0.01, executor);
  node.SetActive(false);
  EXPECT_FALSE(DelayCaller::DelayCall(executor, 0, call('e')));
  EXPECT_FALSE(DelayCaller::DelayCall(executor, 0, nullptr));
  World::Step(0.03);
  EXPECT_EQ(called, "ac");
  EXPECT_EQ(logged.back(), "DelayCaller._DelayCall : action == null");
  EXPECT_EQ(InvocationHelper::InvokeSafe(std::function<int(int)>(), 5), 0);
}

TEST_F(ServicesTest, LazyValuesAreRecreated) {
  int created = 0;
  bool isOld = false;
  Lazy<int> lazy([&] { return ++created; }, [&](int) { return isOld; });
  EXPECT_FALSE(lazy.IsValueCreated());
  EXPECT_EQ(lazy.Value() + lazy.Value(), 2);
  isOld = true;
  EXPECT_EQ(lazy.Value(), 2);
  lazy.DestroyAll();
  EXPECT_EQ(lazy.Value(), 0);
}

struct TestRecord {
  int Number = 5;
  std::string Text = "x";
  std::optional<Engine::DateTime> Time = Engine::DateTime();
  std::vector<int> List{1};
  void Describe(auto& field) {
    field("number", Number);
    field("text", Text);
    field("time", Time);
    field("list", List);
  }
};

TEST_F(ServicesTest, ClearsFieldsAndComponents) {
  TestRecord record;
  MemorySweepExtension::DisposeNonPrimitiveTypeFieldAndProperty(record);
  EXPECT_TRUE(record.Number == 5 && record.Text == "x" && record.Time && record.List.empty());
  int array[] = {1, 2};
  MemorySweepExtension::ClearOrFillDefault(array);
  EXPECT_THAT(array, ElementsAre(0, 0));
  const Engine::WeakRef<Node> node = Node::Create("swept");
  std::vector<Engine::WeakRef<Component>> components{node->Add<TestComponent>(), nullptr};
  MemorySweepExtension::DestroyComponents(components, true);
  EXPECT_TRUE(!node && components.empty());
}

struct TestSettings : LocalSaveSettings {
  bool IsConvertHashName() const override { return true; }
  bool Save(const std::string& filePath, const Json& dto) override {
    FileUtil::WriteText(filePath, dto.ToString());
    return true;
  }
  bool Load(const std::string& filePath, Json& dto) override {
    dto = Json::Deserialize(FileUtil::ReadText(filePath).value_or(""));
    return dto.HasValue();
  }
};

TEST_F(ServicesTest, SavesWithTheProjectsSettings) {
  int calls = 0;
  EXPECT_FALSE(LocalSaveManager::Save("a", 5));
  EXPECT_FALSE(LocalSaveManager::LoadAsync<int>("a", [&](int value) { calls += value == 0; }));
  EXPECT_EQ(calls, 1);
  LocalSaveManager::Define(std::make_unique<TestSettings>());
  EXPECT_TRUE(LocalSaveManager::Save("garden/one", std::string("rose")));
  std::string loaded;
  EXPECT_TRUE(LocalSaveManager::Load("garden/one", loaded));
  EXPECT_EQ(loaded, "rose");
  int number = 5;
  EXPECT_FALSE(LocalSaveManager::Load("garden/one", number));
  EXPECT_EQ(number, 0);
  EXPECT_TRUE(LocalSaveManager::Delete("garden/one"));
  EXPECT_FALSE(LocalSaveManager::Exist("garden/one"));
  LocalSaveManager::Define(std::make_unique<LocalSaveSettings>());
}

TEST_F(ServicesTest, StartsALogFileEachDay) {
  using namespace std::chrono;
  Engine::DateTime now = sys_days(year(2026) / 5 / 1) + 12h;
  Engine::Time::SetClock([&] { return now; });
  LoggerManager& logger = LoggerManager::Instance();
  const std::string first = logger.MakeFilePath();
  logger.LogFormat("Warning", "one");
  now += 24h;
  logger.LogFormat("Log", "two");
  EXPECT_THAT(FileUtil::ReadText(first).value(), testing::MatchesRegex("2026-05-01 ..:00:00 :000\tWarning\t\none\n"));
  EXPECT_EQ(logger.GetLogFilePaths(true).size(), 2u);

  auto outer = LoggerManager::StartEncrypt(), inner = LoggerManager::StartEncrypt();
  inner.reset();
  logger.LogFormat("Log", "secret");
  EXPECT_THAT(logged.back(), testing::HasSubstr("Logger.crypter == null"));
  CryptoSetting setting;
  setting.Hunks = {"ab", "cd"};
  logger.SetCrypter(setting.CreateAESCrypt());
  logger.LogFormat("Log", "secret");
  outer.reset();
  logger.LogFormat("Log", "open");
  const std::string log = FileUtil::ReadText(logger.MakeFilePath()).value();
  EXPECT_EQ(log.find("secret"), log.npos);
  EXPECT_TRUE(log.ends_with("\nopen\n"));
  EXPECT_THAT(log, testing::ContainsRegex("\n#\\$[^\n]{24}\n"));

  logger.Host().DestroyNow();
}

TEST_F(ServicesTest, DeletesOldLogFiles) {
  const std::string folder = LoggerManager::MakeBasePath(SaveFileDirectoryType::PrivateDocumentPath) + "/logs/";
  for (int i = 0; i < 10; ++i) Engine::Files::Write(folder + std::to_string(i), "");
  EXPECT_EQ(LoggerManager::Instance().GetLogFilePaths().size(), 7u);
  LoggerManager::Instance().Host().DestroyNow();
}

TEST_F(ServicesTest, ChangesScenesOneAtATime) {
  WriteScene("One");
  WriteScene("Two");
  const auto scenes = [] {
    std::string names;
    for (const auto& scene : Engine::Scenes::All()) names += scene->Name;
    return names;
  };
  const auto isChanged = [] { return !SceneManager::IsChangeScene(); };
  float progress = -1;
  SceneManager::RequestScene("One", SceneChangeParms().OnUpdate([&](float part) { progress = part; }));
  SceneManager::RequestScene("Two");
  EXPECT_EQ(logged.back(), "SceneManager: changing One now, so cant change Two");
  RunUntil(isChanged);
  EXPECT_EQ(scenes(), "One");
  EXPECT_EQ(progress, 1);

  bool isReady = false;
  SceneManager::RequestScene("Two", SceneChangeParms().SwitchWaitCompleteMode().OnComplete([&] { isReady = true; }));
  RunUntil([&] { return isReady; });
  World::Step(0.03);
  EXPECT_EQ(scenes(), "One");
  EXPECT_EQ(SceneManager::Instance().CurrentScene(), "Two");
  SceneManager::Complete();
  RunUntil(isChanged);
  EXPECT_EQ(scenes(), "Two");

  SceneManager::RequestScene("Nowhere");
  RunUntil(isChanged);
  EXPECT_EQ(SceneManager::Instance().CurrentScene(), "Two");
  EXPECT_EQ(scenes(), "Two");
}

TEST_F(ServicesTest, ManagersSurviveTheirScene) {
  WriteScene("First", R"(<node><SceneManager gotoDefaultScene="true" defaultScene="Second"/></node><node id="tree"/>)");
  WriteScene("Second");
  const auto load = Start(World::GlobalOwner(), []() -> Engine::Task<> { co_await Engine::Scenes::Load("First"); });
  RunUntil([] { return SceneManager::HasInstance() && SceneManager::IsChangeScene(); });
  RunUntil([] { return !SceneManager::IsChangeScene(); });
  EXPECT_FALSE(World::FindNode("tree"));
  ASSERT_TRUE(SceneManager::HasInstance());
  EXPECT_EQ(SceneManager::Instance().PrevScene(), "First");
  EXPECT_EQ(SceneManager::Instance().CurrentScene(), "Second");
}

TEST_F(ServicesTest, ReportsScreenSizeAndQuality) {
  EXPECT_EQ(GameScreen::Width(), 1136);
  Engine::Device::Current().SetResolution(640, 320, false);
  World::Step(0.03);
  EXPECT_EQ(GameScreen::Width(), 640);
  for (const auto& [level, quality] : {std::pair(10, QualityManager::Quality::LOW),
                                       {11, QualityManager::Quality::MEDIUM},
                                       {18, QualityManager::Quality::HIGH}}) {
    Engine::Device::Use(std::make_shared<Engine::LocalDevice>(Engine::DeviceSettings{.Root = root, .ApiLevel = level}));
    QualityManager::SetQualityMaxDevice(QualityManager::QualityMaxDeviceType::IPHONE_5);
    EXPECT_EQ(QualityManager::QualityLevel(), quality);
  }
}

TEST_F(ServicesTest, LayoutsCreateTheComponents) {
  Engine::RegisterMotionTypes(Engine::ComponentRegistry::Instance());
  WriteScene("Setup", R"(
      <node id="AESCryptServiceSingleton"><AESCryptService md5Key="000102030405060708090a0b0c0d0e0f"/></node>
      <node><AESCryptService md5Key="bad" padding="1"/><AESCryptDemo plainText="garden"/></node>
      <node id="smoke">
        <AutoDestructParticles/>
        <node><Particles plays="true" duration="0.1" rate="100" life="0.1"/></node>
      </node>)");
  const auto load = Start(World::GlobalOwner(), []() -> Engine::Task<> { co_await Engine::Scenes::Load("Setup"); });
  RunUntil([&] { return !load.Active(); });
  EXPECT_THAT(logged, testing::IsSupersetOf({"Encrypted: 16 bytes", "Decrypted: garden"}));
  const auto services =
      World::FindNode("AESCryptServiceSingleton")->GetScene().Top().FindAllInSubtree<AESCryptService>();
  ASSERT_EQ(services.size(), 2u) << "each has its own key";
  EXPECT_FALSE(services[1]->Encrypt("x")) << "or none";
  const Engine::WeakRef<Node> smoke = World::FindNode("smoke");
  EXPECT_TRUE(smoke);
  for (int i = 0; i < 10; ++i) World::Step(0.03);
  EXPECT_FALSE(smoke);
}

TEST(CryptoSetting, CombinesTheKeyParts) {
  CryptoSetting setting;
  setting.Hunks = {"ab", "cd", "ef", "gh"};
  EXPECT_EQ(setting.Key(), MD5Crypt::MD5Hex("efABcdGH"));
}

}  // namespace
}  // namespace QNKit
