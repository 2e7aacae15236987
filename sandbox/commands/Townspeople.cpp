// Commands for the townspeople: what they do by themselves, and what happens when a player taps them.
#include "game/protocol/commands/CutScenes.h"

#include "engine/base/Random.h"
#include "sandbox/Places.h"
#include "sandbox/Rewards.h"
#include "sandbox/records/Progress.h"

namespace Sandbox {
namespace {

struct TapAnswerRow {
  std::string Person, Action, Message;

  void Describe(auto& field) { FIELDS(field, Person, Action, Message); }
};
struct TownspeopleRows {
  std::vector<TapAnswerRow> TapAnswers;

  void Describe(auto& field) { FIELDS(field, TapAnswers); }
};

}  // namespace

COMMANDS(Townspeople) {
  game.Add([](Transaction& transaction, const ScenarioGambitLotteryCommand&) {
    const auto& answers = ReadTables<TownspeopleRows>().TapAnswers;
    const TapAnswerRow& drawn = answers[size_t(Engine::Random::Between(0, std::ssize(answers) - 1))];
    const auto step = [&](const char* behavior) {
      auto data = std::make_shared<ScenarioGambitSceneData>();
      data->Behavior = behavior;
      data->Type = "npc";
      data->Code = drawn.Person;
      return data;
    };
    ScenarioGambitData reply;
    reply.Id = drawn.Person + "_" + drawn.Action;
    reply.Type = "sidewalk";
    reply.AreaCode = transaction.Client.Area;
    reply.Scenes = {{step("action")}, {step("talk")}};
    reply.Scenes[0][0]->ActionCode = drawn.Action;
    reply.Scenes[1][0]->Message = drawn.Message;
    return reply;
  });

  // The script's ID is the person's code. People with a shop open it; the others give away a small present once a day.
  game.Add([](Transaction& transaction, const ScenarioGambitExecEventTriggerCommand& command) {
    const PlaceRow* const place = Tables::Find(Tables::Get().Places, transaction.Client.Area);
    if (!place) throw Refused("request.invalid");
    const auto stand = std::ranges::find(place->Bridge, command.Id.value_or(""), &BridgeRow::Person);
    if (stand == place->Bridge.end()) throw Refused("request.invalid");
    SenarioGambitExecEventTriggerData reply;
    reply.FurnitureCode = stand->Furniture;
    if (stand->Type == "shop") {
      reply.Trigger = "shop";
      reply.ShopCode = stand->Opens;
      return reply;
    }
    reply.Trigger = "itemdrop";
    if (transaction.Read<Progress>().Tips >= DayOf(transaction.Now)) return reply;
    transaction.Change<Progress>().Tips = DayOf(transaction.Now);
    reply.Drops.push_back(Give(transaction, "material_kindness_normal", 1));
    return reply;
  });
}

}  // namespace Sandbox
