// JSON conversions of the smaller records.
#include "sandbox/records/Belongings.h"
#include "sandbox/records/Diary.h"
#include "sandbox/records/GachaState.h"
#include "sandbox/records/Preferences.h"
#include "sandbox/records/Progress.h"
#include "sandbox/records/Purchases.h"
#include "sandbox/records/Relationships.h"

COMPILE_JSON(Sandbox::Wardrobe)
COMPILE_JSON(Sandbox::Stock)
COMPILE_JSON(Sandbox::Relationships)
COMPILE_JSON(Sandbox::Diary)
COMPILE_JSON(Sandbox::Progress)
COMPILE_JSON(Sandbox::Preferences)
COMPILE_JSON(Sandbox::PurchaseCounts)
COMPILE_JSON(Sandbox::Purchases)
COMPILE_JSON(Sandbox::GachaState)
