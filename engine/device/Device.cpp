#include "engine/device/Device.h"

namespace Engine {
namespace {

std::shared_ptr<Device>& DeviceInUse() {
  static std::shared_ptr<Device> device;
  return device;
}

}  // namespace

AsyncResult<std::string> PlatformService::Call(std::string method, std::string) {
  AsyncResult<std::string> load;
  load.TryFail(std::make_exception_ptr(DeviceError(method + ": this service isn't available")));
  return load;
}

Device& Device::Current() {
  if (!DeviceInUse()) throw std::logic_error("Device::Use() hasn't been called yet");
  return *DeviceInUse();
}

void Device::Use(std::shared_ptr<Device> device) { DeviceInUse() = std::move(device); }

}  // namespace Engine
