#include "game/protocol/commands/Outfits.h"

COMPILE_RECORD(Halvo::CoordinateBodyData)
