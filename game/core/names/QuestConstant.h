#pragma once

namespace Halvo {

/// Types of quest tasks, as the server sends them.
struct QuestConstant {
  static constexpr const char *TASK_TYPE_PLANT = "plant", *TASK_TYPE_WATER = "water", *TASK_TYPE_HARVEST = "harvest",
                              *TASK_TYPE_TILL = "till", *TASK_TYPE_MAKE = "make", *TASK_TYPE_BUY = "buy",
                              *TASK_TYPE_BARTER = "barter", *TASK_TYPE_PLACE = "place", *TASK_TYPE_HELP = "help",
                              *TASK_TYPE_GET = "get", *TASK_TYPE_GACHA = "gacha", *TASK_TYPE_SELL = "sell",
                              *TASK_TYPE_POINT = "point";
};

}  // namespace Halvo
