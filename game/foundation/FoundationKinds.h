#pragma once
#include "engine/scene/ComponentRegistry.h"

/// The components of this folder, for layouts.
void AddFoundation(Engine::ComponentRegistry& kinds);
