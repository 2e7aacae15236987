#include "engine/device/Device.h"

namespace Engine {
namespace {

std::shared_ptr<Device>& Current() {
  static std::shared_ptr<Device> device;
  return device;
}

}  // namespace

Load<std::string> OutsideService::Call(std::string method, std::string) {
  Load<std::string> load;
  load.TryFail(std::make_exception_ptr(DeviceError(method + ": this service is off")));
  return load;
}

Device& Device::Now() {
  if (!Current()) throw std::logic_error("no device is in use yet");
  return *Current();
}

void Device::Use(std::shared_ptr<Device> device) { Current() = std::move(device); }

}  // namespace Engine
