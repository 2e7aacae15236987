#pragma once
#include "engine/device/LocalDevice.h"

/// All that the game needs before its first scene: the phone with what it remembers, the server that the settings name,
/// and what layouts may use.
void PrepareGame(const Engine::DeviceSettings& device, const std::string& settings);
