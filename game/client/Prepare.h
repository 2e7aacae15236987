#pragma once
#include "engine/device/LocalDevice.h"

/// Prepares everything that the game needs before its first scene: device, stored data, settings and component types.
/// `settings`: file written by the server, or empty for the defaults.
void PrepareGame(const Engine::DeviceSettings& device, const std::string& settings);
