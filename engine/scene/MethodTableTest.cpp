// Tests of calls by name: all types of arguments, all forms of methods and all errors.
#include <gtest/gtest.h>

#include <string>

#include "engine/scene/World.h"

using namespace Engine;

struct Item : Record {
  int count = 1;
};
struct Drop : Item {};
enum class Mode : uint8_t { Show, Hide };

struct BasePresenter {
  virtual ~BasePresenter() = default;
  int tasks = 7;
  int Tasks() { return tasks; }
  bool IsOpen() const { return true; }
};

struct Visitors {  // a part of the presenter
  std::string joined;
  void OnJoin(const std::string& name) { joined += name; }
};

struct AreaPresenter : Component, BasePresenter {
  std::string result;
  Visitors visitors;

  void Publish(MethodTable& methods) override {
    methods.Add("Tasks", *this, &AreaPresenter::Tasks);
    methods.Add("IsOpen", *this, &AreaPresenter::IsOpen);
    methods.Add("Show", *this, &AreaPresenter::Show);
    methods.Add("Take", *this, &AreaPresenter::Take);
    methods.Add("Set", *this, &AreaPresenter::Set);
    methods.Add("Enter", *this, &AreaPresenter::Enter);
    methods.Add("OnJoin", visitors, &Visitors::OnJoin);
    methods.Add("Follow",
                [this](WeakRef<AreaPresenter> target, std::shared_ptr<const int> picture, std::vector<bool> ways) {
                  result += target ? "follows" : "stays";
                  result += std::to_string(picture ? *picture : 0) + std::to_string(std::ranges::count(ways, true));
                });
    methods.Add("Move", [this](Vec3 to) { result += "to " + std::to_string(int(to.x)); });
    methods.Add("Move", [this](int x, int y) { result += "by " + std::to_string(x + y); });
  }

  void Show(float seconds, std::string name, std::optional<int> count) {
    result += name + std::to_string(int(seconds * 10)) + (count ? "?" : "-");
  }
  void Take(std::vector<std::shared_ptr<Item>> items) {
    for (auto& item : items) item->count += 5;
  }
  void Set(Mode mode, uint32_t code, Callback<void(int)> done) {
    result += mode == Mode::Hide ? "hide" : "show";
    done(int(code));
  }
  Task<> Enter(OrderedMap<int> seeds) {
    co_await NextFrame();
    result += seeds.empty() ? "nothing" : seeds.begin()->first;
  }
};

TEST(Calls, ConvertArguments) {
  auto& area = Node::Create("area").Add<AreaPresenter>();
  EXPECT_TRUE(area.HasMethod("Show") && !area.HasMethod("Hide"));
  EXPECT_TRUE(area.Call("Tasks").As<int>() == 7 && area.Call("IsOpen").As<bool>());

  area.Call("Show", {-1, "menu", nullptr});  // converts an integer to float, and null to an empty optional
  area.Call("OnJoin", {"Anna"});
  EXPECT_TRUE(area.result == "menu-10-" && area.visitors.joined == "Anna");

  const auto drop = std::make_shared<Drop>();
  area.Call("Take", {std::vector{drop}});
  EXPECT_TRUE(drop->count == 6);  // the same object, passed as its base class

  area.result.clear();
  area.Call("Move", {Vec2{3, 0}});
  area.Call("Move", {3, 4});
  int code = 0;
  area.Call("Set", {Mode::Hide, 3.0, Callback<void(int)>([&](int c) { code = c; })});
  area.Call("Set", {0, 3, Callback<void()>([&] { ++code; })});
  EXPECT_TRUE(area.result == "to 3by 7hideshow" && code == 4);

  area.result.clear();
  area.Call("Follow", {&area, std::make_shared<const int>(5), std::vector{true, false, true}});
  area.Call("Follow", {nullptr, nullptr, nullptr});
  EXPECT_EQ(area.result, "follows52stays00");

  area.result.clear();
  area.Call("Enter", {OrderedMap<int>{{"tulip", 2}}});
  area.Call("Enter", {nullptr});
  World::Step(0.03);
  EXPECT_TRUE(area.result == "tulipnothing");

  struct ErrorCase {
    const char* method;
    std::vector<CallValue> with;
    std::string message;
  };
  for (auto& [method, with, message] : std::vector<ErrorCase>{
           {"Set", {true, 1, nullptr}, "argument 1: expected integer, got bool"},
           {"Set", {256, 1, nullptr}, "argument 1: expected a smaller integer, got integer"},
           {"Set", {1, 0.5, nullptr}, "argument 2: expected integer, got real"},
           {"Follow", {&area.Host(), nullptr, nullptr}, "argument 1: expected another object, got object"},
           {"Set", {1}, "Set does not take 1 arguments"},
           {"Sit", {}, "there is no method Sit"},
       }) {
    std::string result;
    try {
      area.Call(method, with);
    } catch (const CallError& e) {
      result = e.what();
    }
    EXPECT_EQ(result, message);
  }
  EXPECT_TRUE(CallValue("text").Or(3) == 3 && CallValue().Or(true) && CallValue(2).Or(0.5) == 2);
  World::Close();
}
