#include "game/protocol/commands/AreaMap.h"

COMPILE_RECORD(Halvo::AreaMapInfoData)
