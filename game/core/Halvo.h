#pragma once

namespace Engine {}

/// Namespace of the game. Names of the engine need no qualification in it.
namespace Halvo {
using namespace Engine;
}
