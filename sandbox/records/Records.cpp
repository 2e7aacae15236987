// How the smaller records are read and written.
#include "sandbox/records/Belongings.h"
#include "sandbox/records/Circle.h"
#include "sandbox/records/Diary.h"
#include "sandbox/records/Draws.h"
#include "sandbox/records/Preferences.h"
#include "sandbox/records/Progress.h"
#include "sandbox/records/Purchases.h"

COMPILE_JSON(Sandbox::Wardrobe)
COMPILE_JSON(Sandbox::Stock)
COMPILE_JSON(Sandbox::Circle)
COMPILE_JSON(Sandbox::Diary)
COMPILE_JSON(Sandbox::Progress)
COMPILE_JSON(Sandbox::Preferences)
COMPILE_JSON(Sandbox::Sold)
COMPILE_JSON(Sandbox::Purchases)
COMPILE_JSON(Sandbox::Draws)
