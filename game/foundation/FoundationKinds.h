#pragma once
#include "engine/scene/Kinds.h"

/// The components of this folder, for layouts.
void AddFoundation(Engine::Kinds& kinds);
