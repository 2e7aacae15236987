#include "game/protocol/VeskClient.h"

#include <fmt/format.h>

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/AppLogger.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/VeskClock.h"
#include "game/protocol/commands/Login.h"

namespace Halvo {
namespace {

constexpr double HEARTBEAT_SECONDS = 10;
constexpr int CHECKS_PER_SECOND = 2, OVERDUE_SECONDS = 2;
constexpr const char* SERVER_ERROR = "サーバーエラー";

/// Error codes can be numbers or texts.
struct RefusedAnswer {
  std::string Name, Code = SERVER_ERROR;

  void Describe(auto& field) {
    field("name", Name, MixedTypes);
    field("code", Code, MixedTypes);
  }
};

bool LogsFrames() { return !LocalDebugPreferences::DisableClientLog.Get(); }

std::string Now() {
  const auto now = Time::Split(Time::ToLocal(VeskClock::UtcNow()));
  return fmt::format("{:04}/{:02}/{:02} {:02}:{:02}:{:02}", now.Year, now.Month, now.Day, now.Hour, now.Minute,
                     now.Second);
}

}  // namespace

VeskClient::VeskClient() {
  Initialize();
  _socket.Opened.Subscribe(*this, [this] { OnOpen(); });
  _socket.Received.Subscribe(*this, [this](const std::string& frame) { Receive(frame); });
  _socket.Failed.Subscribe(*this, [this](const std::string& why, int code) { OnError(why, code); });
  _socket.Closed.Subscribe(*this, [this](int code, const std::string& reason) { OnClose(code, reason); });
}

void VeskClient::Initialize() {
  _log = &Logger::GetLogger(LoggerType::ClientVeskClient);
  _commandMap.clear();
}

// ---- connection

void VeskClient::Open(std::vector<std::string> urls, std::string origin) {
  _urlList = std::move(urls);
  _origin = std::move(origin);
  _tryCount = 0;
  OpenNext();
}

void VeskClient::Open() {
  if (_urlList.empty() || _origin.empty()) return;
  _tryCount = 0;
  OpenNext();
}

void VeskClient::Close() {
  _isLeaving = true;
  _socket.Close();
}

void VeskClient::OpenNext() {
  Close();
  _state = State::Disconnected;
  FailAll();
  if (_tryCount >= _urlList.size()) return Fail(nullptr, "disconnected");
  const std::string& url = _urlList[_tryCount++];
  AppLogger::Instance().Debug("[VeskClient] Try Open WebSocket : ", url);
  _isLeaving = _hasReceived = false;
  _socket.Connect(url);
}

void VeskClient::OnOpen() {
  Log::Debug("Socket Open");
  _state = State::Connected;
  _unanswered = 0;
  OnSocketOpen();
  _tryCount = 0;
  SendHeartbeat();
}

void VeskClient::OnError(const std::string& why, int code) {
  if (_state == State::Connected && _hasReceived) {
    _log->Error(why);
    return Reconnect();
  }
  Close();  // the socket may still be open if only the server has stopped answering
  _state = State::Disconnected;
  StopHeartbeatTimer();
  FailAll();
  OnSocketError(
      {std::string(NameOf(ToWebsocketExceptionCode(code))), std::make_exception_ptr(std::runtime_error(why))});
}

void VeskClient::OnClose(int code, const std::string& reason) {
  Log::Debug("Socket Closed : ", code, " - ", reason);
  // The server may be restarting, so reconnecting can succeed.
  if (!_isLeaving) return OnError("the server closed the connection: " + reason, code);
  _state = State::Disconnected;
  FailAll();
  OnSocketClose(code, reason);
  StopHeartbeatTimer();
}

void VeskClient::Reconnect() {
  _state = State::Disconnected;
  StopHeartbeatTimer();
  OnSocketLost();
  OpenNext();
}

// ---- heartbeat

void VeskClient::SendHeartbeat() {
  if (_state != State::Connected) return StopHeartbeatTimer();
  constexpr int MAX_UNANSWERED = 3;  // a connection can stay open although the other end no longer exists
  if (_unanswered >= MAX_UNANSWERED) {
    _unanswered = 0;
    return OnError("the server does not respond", 0);
  }
  ++_unanswered;
  Send(Request(UserHeartbeatCommand(), {*this, [](auto& reply) { VeskClock::Adjust(reply->Time); }}));
  StartHeartbeatTimer();
}

void VeskClient::StartHeartbeatTimer() {
  _heartbeatTimer = Every(
      *this, HEARTBEAT_SECONDS, [this] { SendHeartbeat(); }, Clock::Real);
}

// ---- sending

uint32_t VeskClient::Send(const CommandRef& command) {
  if (_state != State::Connected) {
    FailSoon(command, "disconnected", false);
    return 0;
  }
  Register(command);
  const std::string name(command->CommandName());
  std::string args;
  try {
    args = command->Args();
  } catch (const JsonError& e) {
    _log->Error(name, " cannot be sent: ", e.what());
    _commandMap.erase(command->Req);
    FailSoon(command, "badRequest", true);
    return 0;
  }
  if (LogsFrames()) {
    AppLogger::Instance().Debug("[send] : <color=#cccccc>", name, "</color>:", RedactForLog(args, true), " <", Now(),
                                ">");
  }
  _socket.Send(name + ":" + args);
  return command->Req;
}

void VeskClient::Register(const CommandRef& command) {
  command->Req = command->IsWaitResponse() ? ++_idCounter : 0;
  if (!command->Req) return;
  PendingCommand& pending = _commandMap[command->Req] = {command};
  if (command->CommandName() != UserHeartbeatCommand::CommandName) pending.Blocker.emplace();
  if (_checkTimer.Active()) return;
  _checkTimer = Every(
      *this, 1.0 / CHECKS_PER_SECOND, [this] { CheckPendingCommands(); }, Clock::Real);
}

/// Counts calls instead of time, so that answers which arrived while the device was asleep are still read before their
/// commands time out.
void VeskClient::CheckPendingCommands() {
  const auto isHeartbeat = [](const CommandRef& command) {
    return command->CommandName() == UserHeartbeatCommand::CommandName;
  };
  std::vector<CommandRef> overdue, late;
  for (auto& [req, pending] : _commandMap) {
    const int checks = ++pending.Checks;
    if (checks == OVERDUE_SECONDS * CHECKS_PER_SECOND) overdue.push_back(pending.Command);
    if (checks > pending.Command->TimeoutSeconds() * CHECKS_PER_SECOND) late.push_back(pending.Command);
  }
  for (auto& command : overdue) {
    if (!isHeartbeat(command)) OnAnswerOverdue(command);
  }
  // The server may still execute the command, and the player would repeat it. After a reconnection the server's data
  // shows whether it did.
  const auto once = std::ranges::find_if(late, &ServerRequestCommand::IsOnce);
  if (once != late.end()) return OnError(std::string((*once)->CommandName()) + " got no response", 0);
  for (auto& command : late) {
    if (!Take(command->Req)) continue;
    if (!isHeartbeat(command)) _timedOut.insert(command->Req);
    Fail(command, "cluster.timeout", true);
  }
  if (_commandMap.empty()) _checkTimer.Cancel();
}

CommandRef VeskClient::Take(uint32_t req) {
  const auto pending = _commandMap.extract(req);
  return pending.empty() ? nullptr : pending.mapped().Command;
}

void VeskClient::FailSoon(const CommandRef& command, std::string key, bool isTemporary) {
  After(*this, 0, [=, this] { Fail(command, key, isTemporary); });
}

/// Fails all commands of the previous connection, since they can't be answered any more.
void VeskClient::FailAll() {
  _timedOut.clear();
  for (auto& [req, pending] : std::exchange(_commandMap, {})) Fail(pending.Command, "disconnected");
}

void VeskClient::Fail(const CommandRef& command, std::string key, bool isTemporary) {
  OnReceiveError(command, {std::move(key), nullptr, false, isTemporary});
}

// ---- receiving

void VeskClient::Receive(const std::string& text) {
  _unanswered = 0;
  _hasReceived = true;
  if (LogsFrames()) _log->Debug("[receive] : ", RedactForLog(text));
  const Frame frame(text);
  const std::string& name = frame.Name;
  if (name.empty()) return _log->Error("Received Invalid Data");
  if (!frame.ParseError.empty()) _log->Error("Received Invalid Data: ", frame.ParseError);

  if (name == "error") {
    const std::string key(frame["name"].Text());
    if (key == "maintenance.zamu" || key == "maintenance.emergency") return Fail(nullptr, key);
  }
  if (name == "user.disconnect") return Close();
  if ((name == "_" || name == "error") && frame.Req) return ReceiveAnswer(frame, text);
  OnSocketPushMessage(name, frame.Value);
}

void VeskClient::ReceiveAnswer(const Frame& frame, const std::string& text) {
  const CommandRef command = Take(*frame.Req);
  if (!command) {
    _log->Info("Not Found Corresponding Command (_req: ", *frame.Req, ", commandKey: ", frame.Name, ")");
    if (_timedOut.erase(*frame.Req) && frame.Name == "_") OnAnswerAfterTimeout();
    return;
  }
  if (!frame.Value) return Fail(command, SERVER_ERROR, true);
  if (frame.Name == "error") {
    RefusedAnswer refusal;
    JsonUtility::Parse(*frame.Value, refusal);
    if (!refusal.Name.empty()) return Fail(command, refusal.Name, true);
    AppLogger::Instance().Debug("[VeskClient] Callback Error ", command->CommandName(),
                                RedactForLog(text.substr(frame.Name.size())));
    return Fail(command, refusal.Code, true);
  }
  if (!command->IsWaitResponse()) {
    _log->Error("Not Found Callback ( ", command->CommandName(), " )");
    return OnSocketPushMessage(frame.Name, frame.Value);
  }
  _log->Debug("<color=#cccccc>\"_req\":", command->Req, " = ", command->CommandName(), "</color>");
  std::shared_ptr<IResponse> reply;
  try {
    reply = command->ReadReply(*frame.Value);
  } catch (const std::exception& e) {
    _log->Error("the response to ", command->CommandName(), " cannot be read: ", e.what());
    return Fail(command, SERVER_ERROR, true);
  }
  OnSocketCallbackMessage(command, reply);
}

REGISTER_COMPONENT(VeskClient);

}  // namespace Halvo
