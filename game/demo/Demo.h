#pragma once
#include "engine/scene/Kinds.h"

/// Three scenes that open over each other: ./run --scene Main
void AddDemo(Engine::Kinds& kinds);
