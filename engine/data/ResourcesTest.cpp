#include "engine/data/Resources.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <thread>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/data/Picture.h"

namespace Engine {
namespace {

struct Seed {
  int number;
};

struct ResourcesTest : testing::Test {
  const std::string folder = testing::TempDir() + "resources-" + std::to_string(getpid());
  Owner owner;
  std::vector<std::string> logged;
  std::shared_ptr<void> handler = Log::Listen([this](const LogEntry& entry) { logged.emplace_back(entry.Text); });

  ResourcesTest() {
    Log::SetConsole(false);
    Resources::SetRoot(folder);
    Resources::AddFolder(folder + "/built");
    Files::Write(folder + "/ui/a.txt", "text");
    Files::Write(folder + "/ui/a.png", Picture(2, 3).ToPng());
    Files::Write(folder + "/ui/bad.png", "no picture");
    Files::Write(folder + "/built/ui/a.txt", "hidden");
    Files::Write(folder + "/built/ui/b.txt", "built");
  }
  ~ResourcesTest() override {
    Resources::SetRoot("assets");
    Files::Remove(folder);
    Log::SetConsole(true);
  }

  /// Runs frames until the asset is loaded.
  template <class T> std::shared_ptr<T> Fetch(const std::string& path) {
    std::optional<std::shared_ptr<T>> result;
    const auto fetch = [&]() -> Task<> { result = co_await Resources::Fetch<T>(path); };
    const TaskHandle running = Start(owner, fetch);
    while (running.Active()) {
      std::this_thread::yield();
      Loop::BeginFrame(0.01);
      Loop::RunPosted();
      Loop::Run(Phase::Tasks);
    }
    return result.value();
  }
};

TEST_F(ResourcesTest, AreFoundByPathAndType) {
  EXPECT_EQ(*Resources::Get<std::string>("ui/a"), "text");
  EXPECT_EQ(*Resources::Get<std::string>("ui/b"), "built");
  EXPECT_EQ(Resources::Get<Picture>("ui/a")->Height, 3);
  EXPECT_EQ(Fetch<Picture>("ui/a")->Height, 3);
  EXPECT_FALSE(Resources::Get<Picture>("ui/b"));
  EXPECT_FALSE(Fetch<std::string>("ui/none"));
  EXPECT_TRUE(logged.empty());
  EXPECT_FALSE(Resources::Get<Picture>("ui/bad"));
  EXPECT_FALSE(Fetch<Picture>("ui/bad"));  // logged only once
  EXPECT_TRUE(Resources::Damaged<Picture>("ui/bad") && !Resources::Damaged<Picture>("ui/none"));
  EXPECT_FALSE(Resources::Get<std::string>("../ui/a"));
  EXPECT_EQ(logged, (std::vector<std::string>{"cannot load ui/bad: not a PNG picture, or too large",
                                              "invalid resource path: ../ui/a"}));
  EXPECT_THROW(Resources::Get<double>("ui/a"), std::logic_error);
}

TEST_F(ResourcesTest, AreSharedWhileInUse) {
  const auto held = Fetch<std::string>("ui/a");
  EXPECT_EQ(Resources::Get<std::string>("ui/a"), held);
  *Resources::Get<std::string>("ui/b") = "changed";
  Assets::Trim();
  EXPECT_EQ(*Resources::Get<std::string>("ui/b"), "built");
  EXPECT_EQ(Resources::Get<std::string>("ui/a"), held);
}

TEST_F(ResourcesTest, LoadersFinishOnTheMainThread) {
  const auto main = std::this_thread::get_id();
  std::thread::id prepared, finished;
  Resources::Register<Seed>("seed", {"txt"}, [&](RawAsset raw) {
    prepared = std::this_thread::get_id();
    return [&, size = raw.Content.size()] {
      finished = std::this_thread::get_id();
      return std::make_shared<Seed>(int(size));
    };
  });
  EXPECT_EQ(Fetch<Seed>("ui/a")->number, 4);
  EXPECT_TRUE(prepared != main && finished == main);

  Resources::Register<Seed>("seed", [](const std::string& path) { return std::make_shared<Seed>(int(path.size())); });
  EXPECT_EQ(Resources::Get<Seed>("of/nowhere")->number, 10);
  EXPECT_EQ(Fetch<Seed>("of/nowhere")->number, 10);
}

}  // namespace
}  // namespace Engine
