#pragma once
// Tests all commands: each is sent with all arguments, read by the server's code and answered with all fields.
#include <gtest/gtest.h>

#include "game/protocol/Base64Image.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

/// Fills records and commands with sample values. The value depends only on the key, since several fields may share
/// one.
class Sample {
 public:
  template <class T> static T Of() {
    T value;
    Sample sample;
    value.Describe(sample);
    return value;
  }

  void operator()(std::string_view key, auto& field, const auto&...) {
    _key = key;
    Fill(field);
  }

 private:
  static constexpr int DEPTH = 12;  // some records contain records of their own type

  void Fill(bool& to) { to = true; }
  void Fill(std::string& to) { to = std::string(_key) + " と\""; }
  void Fill(TobuKit::Serialization::Json& to) { to = std::string(_key); }
  void Fill(Base64Image& to) { to.Png = std::string(400, 'p'); }
  template <class T>
  requires std::is_arithmetic_v<T>
  void Fill(T& to) {
    to = T(3 + _key.size());
  }
  template <Engine::NamedEnum T> void Fill(T& to) { to = T(EnumNames(T()).size() - 1); }
  template <class T> void Fill(std::optional<T>& to) {
    to = T();
    Fill(*to);
  }
  template <class T> void Fill(std::shared_ptr<T>& to) {
    if (_depth < DEPTH) Fill(*(to = std::make_shared<T>()));
  }
  template <class T> void Fill(std::vector<T>& to) {
    if (_depth == DEPTH) return;
    const std::string_view key = _key;
    for (int i = 0; i < 2; ++i, _key = key) Fill(to.emplace_back());
  }
  template <class T> void Fill(OrderedMap<T>& to) { Fill(to["3_2_0"]); }
  template <Described T> void Fill(T& to) {
    ++_depth;
    to.Describe(*this);
    --_depth;
  }

  std::string_view _key;
  int _depth = 0;
};

template <class T> std::string Args(T command) { return Request(std::move(command))->Args(); }

/// Calls `read` with variants of the JSON text `good` in which values have wrong types.
void ForEachMalformed(const std::string& good, const std::function<void(const Json&)>& read);

template <class T> void TestCommand() {
  SCOPED_TRACE(T::CommandName);
  const std::string args = Args(Sample::Of<T>());
  T result;
  ReadJson(*Json::Parse(args), result);
  EXPECT_EQ(Args(result), args);
  ForEachMalformed(args, [](const Json& odd) {
    T command;
    ReadJson(odd, command);
  });

  using Reply = typename T::ReplyData;
  const std::string answer = ToJson(Sample::Of<Reply>());
  EXPECT_EQ(ToJson(*ReadResponse<Reply>(*Json::Parse(answer))), answer);
  ForEachMalformed(answer, [](const Json& odd) { ReadResponse<Reply>(odd); });
}

template <class... T> void TestCommands() { (TestCommand<T>(), ...); }

}  // namespace Halvo
