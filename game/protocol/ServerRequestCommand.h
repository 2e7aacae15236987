#pragma once
#include "engine/base/Ownership.h"
#include "engine/data/JsonSerialization.h"
#include "game/core/records/ResponseData.h"
#include "game/core/services/ErrorMessages.h"
#include "game/foundation/serialization/JsonValue.h"

namespace Halvo {

/// String literal as a template argument.
template <size_t SIZE> struct Literal {
  char Text[SIZE];
  consteval Literal(const char (&text)[SIZE]) { std::copy_n(text, SIZE, Text); }
};

/// Whether a command changes something on the server that matters to players. Derived from the verb in its name.
template <class T> constexpr bool IS_MUTATION = T::ONCE || [] {
  constexpr std::string_view VERBS[]{"agree",  "apply",   "close",  "favorite",   "kick", "like",  "pickout", "putin",
                                     "remove", "replace", "report", "saveStatus", "save", "start", "update"};
  constexpr std::string_view verb = T::CommandName.substr(T::CommandName.rfind('.') + 1);
  return std::ranges::find(VERBS, verb) != std::end(VERBS);
}();

/// Describes a command to the game server: its name, the record of its answer, and its arguments in order.
///
///   struct UserBlockCommand : Command<"user.block", UserBlockData> {
///     std::optional<std::string> Code;  // null while it is not set
///     bool Block = false;
///     void Describe(auto& field) { FIELDS(field, Code, Block); }
///   };
///
/// Arguments described as field("code", Code, OmitEmpty) are omitted while they are empty. The server reads commands by
/// the same description. Commands can define:
///
/// - Refresh() to update arguments immediately before sending.
/// - ALWAYS_NUMBERED to contain "_req" even if no answer is expected.
/// - TIMEOUT_SECONDS if the server needs more time.
/// - ONCE if executing the command twice would be wrong, as for a purchase. The screen is then locked until the answer
///   arrives, and the client reconnects if there is none.
/// - MUST_ARRIVE to resend the command until the server has answered, even if the sender doesn't wait.
/// - Target(), besides MUST_ARRIVE, if the command replaces a text: the name of that text. The command is not resent
///   once a newer one with the same target has been sent.
template <Literal NAME, class Reply = ResponseData> struct Command {
  using ReplyData = Reply;
  static constexpr std::string_view CommandName{NAME.Text, sizeof(NAME.Text) - 1};
  static constexpr bool ALWAYS_NUMBERED = false, ONCE = false, MUST_ARRIVE = false;
  static constexpr int TIMEOUT_SECONDS = 15;  // time after which the command fails
  void Describe(auto&) {}
};

/// For records that read more from an answer than their described fields.
class IParse {
 public:
  virtual ~IParse() = default;
  virtual void Parse(const Json& answer) = 0;
};

/// Reads the record of a whole answer.
template <class T> std::shared_ptr<T> ReadResponse(const Json& answer) {
  auto data = std::make_shared<T>();
  JsonUtility::Parse(answer, *data);
  if constexpr (std::derived_from<T, IParse>) data->Parse(answer);
  return data;
}

/// Command that has been or will be sent, with the callbacks of its sender.
///
/// Calls back exactly once, with the answer or with an error. A command that is destroyed before that fails with the
/// key "lost".
class ServerRequestCommand : public Record {
 public:
  using Arguments = TobuKit::Serialization::Json::Map;

  uint32_t Req = 0;  // request number; set by the client if the command waits for an answer
  Callback<void(const VeskClientException&)> OnErrorCallback;

  virtual std::string_view CommandName() const = 0;
  virtual bool IsWaitResponse() const = 0;
  virtual int TimeoutSeconds() const { return Command<"">::TIMEOUT_SECONDS; }
  virtual bool IsOnce() const { return false; }
  virtual bool MustArrive() const { return false; }
  virtual std::string Target() const { return {}; }
  /// Returns whether the command changes something on the server. The player then sees its error even if the sender no
  /// longer exists.
  virtual bool IsMutation() const { return false; }
  /// Returns whether the loading indicator is shown until the answer arrives.
  bool EnableLoader() const { return _enableLoader && IsWaitResponse(); }
  void SetEnableLoader(bool enable) { _enableLoader = enable; }

  /// Returns arguments and request number as JSON. Throws a JsonError if they can't be serialized.
  std::string Args();
  /// Replaces the arguments.
  void SetArgs(Arguments args) { _args = std::move(args); }
  virtual std::shared_ptr<IResponse> ReadReply(const Json& answer) const = 0;
  /// Passes the answer to the sender.
  virtual void OnExecute(const std::shared_ptr<IResponse>& reply) = 0;
  /// Passes an error to the sender.
  void Fail(const VeskClientException& why);

 protected:
  /// For destructors: reports that the command was destroyed without an answer.
  void FailAsLost();
  virtual void WriteArgs(JsonWriter& to) = 0;
  virtual bool IsAlwaysNumbered() const { return false; }

 private:
  bool _enableLoader = false;
  std::optional<Arguments> _args;
};

template <class T> class ServerRequest final : public ServerRequestCommand {
 public:
  using Reply = std::shared_ptr<typename T::ReplyData>;

  T Payload;
  Callback<void(const Reply&)> OnExecuteCallback;

  explicit ServerRequest(T asked) : Payload(std::move(asked)) {}
  ~ServerRequest() override {
    if (OnExecuteCallback) FailAsLost();
  }

  std::string_view CommandName() const override { return T::CommandName; }
  bool IsWaitResponse() const override { return bool(OnExecuteCallback); }
  int TimeoutSeconds() const override { return T::TIMEOUT_SECONDS; }
  bool IsOnce() const override { return T::ONCE; }
  bool MustArrive() const override { return T::MUST_ARRIVE; }
  std::string Target() const override {
    if constexpr (requires { Payload.Target(); }) return Payload.Target();
    else return {};
  }
  bool IsMutation() const override { return IS_MUTATION<T>; }
  std::shared_ptr<IResponse> ReadReply(const Json& answer) const override {
    return ReadResponse<typename T::ReplyData>(answer);
  }
  void OnExecute(const std::shared_ptr<IResponse>& reply) override {
    OnErrorCallback = {};
    OnExecuteCallback(std::static_pointer_cast<typename T::ReplyData>(reply));
  }

 private:
  void WriteArgs(JsonWriter& to) override {
    if constexpr (requires { Payload.Refresh(); }) Payload.Refresh();
    WriteFields(to, Payload);
  }
  bool IsAlwaysNumbered() const override { return T::ALWAYS_NUMBERED; }
};

/// Command with any name and arguments, for experiments by developers.
class NamedCommand final : public ServerRequestCommand {
 public:
  std::string Name;
  Callback<void(const std::shared_ptr<IResponse>&)> OnExecuteCallback;

  explicit NamedCommand(std::string name, Arguments args = {}) : Name(std::move(name)) { SetArgs(std::move(args)); }

  std::string_view CommandName() const override { return Name; }
  bool IsWaitResponse() const override { return bool(OnExecuteCallback); }
  std::shared_ptr<IResponse> ReadReply(const Json& answer) const override { return ReadResponse<ResponseData>(answer); }
  void OnExecute(const std::shared_ptr<IResponse>& reply) override { OnExecuteCallback(reply); }

 private:
  void WriteArgs(JsonWriter&) override {}
};

/// Returns a command that can be sent. Without `onExecute` it doesn't wait for an answer.
///
///   Request(UserBlockCommand{.Code = code, .Block = true}, {*this, [this](auto& reply) { Show(reply->Block); }})
template <class T> auto Request(T command, Callback<void(const typename ServerRequest<T>::Reply&)> onExecute = {},
                                Callback<void(const VeskClientException&)> onError = {}) {
  auto request = std::make_shared<ServerRequest<T>>(std::move(command));
  request->OnExecuteCallback = std::move(onExecute);
  request->OnErrorCallback = std::move(onError);
  return request;
}

}  // namespace Halvo
