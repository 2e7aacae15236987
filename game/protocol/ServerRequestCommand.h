#pragma once
#include "engine/base/Ownership.h"
#include "engine/data/JsonSerialization.h"
#include "game/core/records/ResponseData.h"
#include "game/core/services/ErrorMessages.h"
#include "game/foundation/serialization/JsonValue.h"

namespace Halvo {

/// A text that can be part of a type.
template <size_t SIZE> struct Literal {
  char Text[SIZE];
  consteval Literal(const char (&text)[SIZE]) { std::copy_n(text, SIZE, Text); }
};

/// Whether a command changes something on the server that players care for, as its name tells.
template <class T> constexpr bool IS_MUTATION = T::ONCE || [] {
  constexpr std::string_view VERBS[]{"agree",  "apply",   "close",  "favorite",   "kick", "like",  "pickout", "putin",
                                     "remove", "replace", "report", "saveStatus", "save", "start", "update"};
  constexpr std::string_view verb = T::CommandName.substr(T::CommandName.rfind('.') + 1);
  return std::ranges::find(VERBS, verb) != std::end(VERBS);
}();

/// What the client can ask of the game server: a name, the record that answers it, and the arguments in their order.
///
///   struct UserBlockCommand : Command<"user.block", UserBlockData> {
///     std::optional<std::string> Code;  // null while it is not set
///     bool Block = false;
///     void Describe(auto& field) { FIELDS(field, Code, Block); }
///   };
///
/// An argument described as field("code", Code, WhenSet) is left out while it has nothing to say. A command whose
/// arguments must be those of the moment it is sent has a Refresh(). One that carries "_req" even if nobody waits sets
/// ALWAYS_NUMBERED, one that takes the server long has more PATIENCE. One that takes something from the player, gives
/// something or writes it sets ONCE: a second one would do it again or be refused, so nothing can be touched until it
/// is answered. If it isn't, the connection begins anew. One that the server has to hear of, though nobody waits for
/// it, sets MUST_ARRIVE: it is sent until it is answered. The server reads the same description.
template <Literal NAME, class Reply = ResponseData> struct Command {
  using ReplyData = Reply;
  static constexpr std::string_view CommandName{NAME.Text, sizeof(NAME.Text) - 1};
  static constexpr bool ALWAYS_NUMBERED = false, ONCE = false, MUST_ARRIVE = false;
  static constexpr int PATIENCE = 15;  // seconds until nobody waits for the answer any more
  void Describe(auto&) {}
};

/// The record has more to read from its answer than its fields.
class IParse {
 public:
  virtual ~IParse() = default;
  virtual void Parse(const Json& answer) = 0;
};

/// The record that a whole answer holds.
template <class T> std::shared_ptr<T> ReadResponse(const Json& answer) {
  auto data = std::make_shared<T>();
  JsonUtility::Parse(answer, *data);
  if constexpr (std::derived_from<T, IParse>) data->Parse(answer);
  return data;
}

/// A command on its way, whatever it asks, with those who wait for its answer.
///
/// It ends exactly once: with the answer, or with the reason why there is none. One that is dropped before that says
/// "lost", so nobody waits for good.
class ServerRequestCommand : public Record {
 public:
  using Arguments = TobuKit::Serialization::Json::Map;

  uint32_t Req = 0;  // the client numbers what waits for an answer
  Callback<void(const VeskClientException&)> OnErrorCallback;

  virtual std::string_view CommandName() const = 0;
  virtual bool IsWaitResponse() const = 0;
  virtual int TimeoutSeconds() const { return Command<"">::PATIENCE; }
  virtual bool IsOnce() const { return false; }
  virtual bool MustArrive() const { return false; }
  /// It changes something on the server. Who has gone on before that was refused is told so all the same.
  virtual bool IsMutation() const { return false; }
  /// Whether the player sees that the game waits.
  bool EnableLoader() const { return _enableLoader && IsWaitResponse(); }
  void SetEnableLoader(bool enable) { _enableLoader = enable; }

  /// The arguments and the number as JSON. Throws a JsonError if they cannot be sent.
  std::string Args();
  /// From now on these are sent in place of the command's own.
  void SetArgs(Arguments args) { _args = std::move(args); }
  virtual std::shared_ptr<IResponse> ReadReply(const Json& answer) const = 0;
  /// Hands the answer to the one who asked.
  virtual void OnExecute(const std::shared_ptr<IResponse>& reply) = 0;
  /// Tells the one who asked that there is no answer.
  void Fail(const VeskClientException& why);

 protected:
  /// For destructors: nobody has answered, and nobody will.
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
  int TimeoutSeconds() const override { return T::PATIENCE; }
  bool IsOnce() const override { return T::ONCE; }
  bool MustArrive() const override { return T::MUST_ARRIVE; }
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

/// A command of which only the name is known, with arguments as they come. For developers who try something.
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

/// A command ready to be sent. Without a callback for the reply none is asked for.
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
