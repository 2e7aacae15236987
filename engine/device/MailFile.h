#pragma once
#include "engine/device/Device.h"

namespace Engine {

/// The mail as mail programs read it from a file; they open it as a draft. Throws a DeviceError if an attachment cannot
/// be read.
Bytes ToMailFile(const Mail& mail, DateTime now);

}  // namespace Engine
