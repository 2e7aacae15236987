#include "game/protocol/VeskClientMock.h"

#include "engine/scene/JsonCallValue.h"

namespace Halvo {
namespace {

/// Pushes that a server sends after certain commands.
struct FollowUp {
  std::string_view after, name, type;
};
constexpr FollowUp FOLLOW_UPS[]{
    {"area.enter", "area.updateLevels", ""},       {"soil.harvest", "area.updateStamina", "harvest"},
    {"soil.water", "area.updateStamina", "water"}, {"user.item.use", "area.updateStamina", "useItem"},
    {"dressup.dressup", "area.updateUser", ""},
};

std::string Body(const Json&) {
  return R"(_:{"gender":"female","color":{"beard":-1,"cheek":1,"eye":2,"eyebrow":3,"eyeshadow":-1,"hair":3,"lip":1,)"
         R"("skin":1},"item":["cloth_tops_standard","cloth_bottoms_standard"],"part":{"beard":-1,"eye":1,"eyebrow":1,)"
         R"("face":1,"hairBack":1,"hairFront":1,"mole1":-1,"mole2":-1,"mouth":1,"nose":1,"skin":1,"option":-1},)"
         R"("position":{"eyeX":0,"eyeY":0,"mouthX":0,"mouthY":0,"noseX":0,"noseY":0}})";
}

std::string Dressup(const Json& args) {
  JsonWriter list;
  list.BeginList();
  for (const Json& item : args["items"].List()) list.Text(item.Text(item["code"].Text()));
  list.EndList();
  return R"(_:{"token":"0123456789abcdef0123456789abcdef","_req":631,"statStatus":"success","diaryStatus":"success",)"
         R"("list":)" +
         list.Take() + "}";
}

}  // namespace

BaseApiMock DressupApiMock() { return {"dressup", {{"body", Body}, {"dressup", Dressup}}}; }

void VeskClientMock::Initialize() {
  VeskClient::Initialize();
  AddMock(DressupApiMock());
}

void VeskClientMock::AddMock(BaseApiMock mock) {
  const std::string name = mock.ControllerName;
  _mocks.insert_or_assign(name, std::move(mock));
}

uint32_t VeskClientMock::Send(const CommandRef& command) {
  const std::string name(command->CommandName());
  const size_t dot = std::min(name.find('.'), name.size());
  const std::string controller = name.substr(0, dot), method = name.substr(std::min(dot + 1, name.size()));
  const auto mock = _mocks.find(controller);
  if (mock == _mocks.end()) {
    Log::Error(controller, "ApiMock作ってAddMockしましたか？ VeskClientMock.Initialize確認");
    return 0;
  }
  const auto answer = mock->second.Methods.find(method);
  if (answer == mock->second.Methods.end()) {
    Log::Error(controller, "ApiMockに", method, "ありますか？");
    return 0;
  }
  Register(command);
  Answer(command, answer->second(*Json::Parse(command->Args())));
  if (!dynamic_cast<NamedCommand*>(command.get())) SendFollowUp(name);  // follow-ups have no follow-ups
  return 0;
}

void VeskClientMock::Answer(const CommandRef& command, const std::string& frame) {
  const size_t colon = frame.find(':');
  const JsonRef value = colon == frame.npos ? nullptr : Json::Parse(frame.substr(colon + 1));
  if (!value) return;
  if (const std::string name = frame.substr(0, colon); name != "_") OnSocketPushMessage(name, value);
  else if (Take(command->Req)) OnSocketCallbackMessage(command, command->ReadReply(*value));
}

void VeskClientMock::SendFollowUp(const std::string& name) {
  for (auto& [after, push, type] : FOLLOW_UPS) {
    if (name != after) continue;
    NamedCommand::Arguments args;
    if (!type.empty()) args["type"] = std::string(type);
    Send(std::make_shared<NamedCommand>(std::string(push), args));
    if (type == "useItem") Send(std::make_shared<NamedCommand>("user.item.use"));
  }
}

}  // namespace Halvo
