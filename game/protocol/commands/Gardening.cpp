#include "game/protocol/commands/Gardening.h"

COMPILE_RECORD(Halvo::SoilPlantData)
COMPILE_RECORD(Halvo::GridsWaterData)
COMPILE_RECORD(Halvo::GridsHelpData)
COMPILE_RECORD(Halvo::GridsHarvestData)
COMPILE_RECORD(Halvo::GridsItemUseData)
