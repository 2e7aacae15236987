#pragma once

namespace Engine {}

/// The game. It speaks the engine's language.
namespace Halvo {
using namespace Engine;
}
