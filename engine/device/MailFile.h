#pragma once
#include "engine/device/Device.h"

namespace Engine {

/// Returns the mail as an .eml file, which mail programs open as a draft. Throws a DeviceError if an attachment can't
/// be read or the address is invalid.
Bytes ToMailFile(const Mail& mail, DateTime now);

}  // namespace Engine
