#include "game/protocol/VeskClient.h"

#include <fmt/format.h>

#include "game/core/services/AppLogger.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/VeskClock.h"
#include "game/protocol/FrameLog.h"
#include "game/protocol/commands/Login.h"

namespace Halvo {
namespace {

constexpr double HEARTBEAT_SECONDS = 10;
constexpr const char* SERVER_ERROR = "サーバーエラー";

/// Codes may be numbers.
struct Refusal {
  std::string Name, Code = SERVER_ERROR;

  void Describe(auto& field) {
    field("name", Name, Confusion);
    field("code", Code, Confusion);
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

// ---- the connection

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

void VeskClient::OpenNext() {
  Close();
  if (_tryCount >= _urlList.size()) return Fail(nullptr, "disconnected");
  const std::string& url = _urlList[_tryCount++];
  AppLogger::Instance().Debug("[VeskClient] Try Open WebSocket : ", url);
  _state = State::Disconnected;
  _socket.Connect(url);
}

void VeskClient::OnOpen() {
  Log::Debug("Socket Open");
  _state = State::Connected;
  OnSocketOpen();
  _tryCount = 0;
  SendHeartbeat();
}

void VeskClient::OnError(const std::string& why, int code) {
  if (_state == State::Connected) {
    _log->Error(why);
    return OpenNext();
  }
  OnSocketError(
      {std::string(NameOf(ToWebsocketExceptionCode(code))), std::make_exception_ptr(std::runtime_error(why))});
}

void VeskClient::OnClose(int code, const std::string& reason) {
  Log::Debug("Socket Closed : ", code, " - ", reason);
  _state = State::Disconnected;
  OnSocketClose(code, reason);
  StopHeartbeatTimer();
}

// ---- the heartbeat

void VeskClient::SendHeartbeat() {
  if (_state != State::Connected) return StopHeartbeatTimer();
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
    Fail(nullptr, "disabled");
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
    Fail(command, "badRequest", true);
    return 0;
  }
  if (LogsFrames()) {
    AppLogger::Instance().Debug("[send] : <color=#cccccc>", name, "</color>:", LoggedCopy(args, true), " <", Now(),
                                ">");
  }
  _socket.Send(name + ":" + args);
  return command->Req;
}

void VeskClient::Register(const CommandRef& command) {
  command->Req = command->IsWaitResponse() ? ++_idCounter : 0;
  if (command->Req) _commandMap[command->Req] = command;
}

void VeskClient::Fail(const CommandRef& command, std::string key, bool isTemporary) {
  OnReceiveError(command, {std::move(key), nullptr, false, isTemporary});
}

// ---- receiving

void VeskClient::Receive(const std::string& frame) {
  if (LogsFrames()) _log->Debug("[receive] : ", LoggedCopy(frame));
  const size_t colon = frame.find(':');
  if (colon == frame.npos) return _log->Error("Received Invalid Data");
  const std::string name = frame.substr(0, colon);
  std::string fault;
  const JsonRef value = Json::Parse(frame.substr(colon + 1), &fault);
  if (!value && colon + 1 < frame.size()) _log->Error("Received Invalid Data: ", fault);
  const Json& object = value ? *value : Json();

  if (name == "error") {
    const std::string key(object["name"].Text());
    if (key == "maintenance.zamu" || key == "maintenance.emergency") return Fail(nullptr, key);
  }
  if (name == "user.disconnect") return Close();
  if ((name == "_" || name == "error") && JsonFields(object).Find("_req")) return ReceiveAnswer(name, value, frame);
  OnSocketPushMessage(name, value);
}

void VeskClient::ReceiveAnswer(const std::string& name, const JsonRef& answer, const std::string& frame) {
  const int64_t req = (*answer)["_req"].Integer();
  const auto found = std::in_range<uint32_t>(req) ? _commandMap.find(uint32_t(req)) : _commandMap.end();
  if (found == _commandMap.end()) {
    return _log->Error("Not Found Corresponding Command (_req: ", req, ", commandKey: ", name, ")");
  }
  const CommandRef command = std::move(found->second);
  _commandMap.erase(found);
  if (name == "error") {
    Refusal refusal;
    JsonUtility::Parse(*answer, refusal);
    if (!refusal.Name.empty()) return Fail(command, refusal.Name, true);
    AppLogger::Instance().Debug("[VeskClient] Callback Error ", command->CommandName(),
                                LoggedCopy(frame.substr(name.size())));
    return Fail(command, refusal.Code, true);
  }
  if (!command->IsWaitResponse()) {
    _log->Error("Not Found Callback ( ", command->CommandName(), " )");
    return OnSocketPushMessage(name, answer);
  }
  _log->Debug("<color=#cccccc>\"_req\":", req, " = ", command->CommandName(), "</color>");
  std::shared_ptr<IResponse> reply;
  try {
    reply = command->ReadReply(*answer);
  } catch (const std::exception& e) {
    _log->Error("the answer to ", command->CommandName(), " cannot be read: ", e.what());
    return Fail(command, SERVER_ERROR, true);
  }
  OnSocketCallbackMessage(command, reply);
}

}  // namespace Halvo
