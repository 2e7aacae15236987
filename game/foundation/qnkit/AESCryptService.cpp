#include "game/foundation/qnkit/AESCryptService.h"

#include "engine/base/Log.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/World.h"
#include "game/foundation/qnkit/Utility.h"

namespace QNKit {

using Engine::World;

AESCryptService& AESCryptService::Instance() {
  if (AESCryptService* const live = _instance.Get()) return *live;
  constexpr const char* NAME = "AESCryptServiceSingleton";
  Engine::Node* const found = World::FindNode(NAME);
  Engine::Node& node = found ? *found : Engine::Node::Create(NAME);
  AESCryptService* service = node.Get<AESCryptService>();
  if (!service) {
    service = &node.Add<AESCryptService>();
    service->_isSingleton = true;
  }
  _instance = *service;
  return *service;
}

void AESCryptService::OnWake() {
  if (_isSingleton) {
    if (_instance) return Host().Destroy();
    _instance = *this;
    Host().SetParent(&World::AllScenes().front()->Top(), true);  // keeps the node when its scene is closed
  }
  const std::string key = Utility::HexToByteArray(_md5Key);
  _crypt.emplace(_keySize, _mode, _padding, key, key.substr(0, 16));
}

std::optional<Engine::Bytes> AESCryptService::Encrypt(std::string_view plainText) const {
  try {
    return _crypt.value().Encrypt(plainText);
  } catch (const std::exception&) {
    return std::nullopt;
  }
}

std::optional<Engine::Bytes> AESCryptService::DecryptBytes(std::string_view cipherTextBytes) const {
  return _crypt ? _crypt->Decrypt(cipherTextBytes) : std::nullopt;
}

void AESCryptDemo::OnStart() {
  const AESCryptService& service = AESCryptService::Instance();
  Engine::Log::Info("Encrypting: " + _plainText);
  const Engine::Bytes cipher = service.Encrypt(_plainText).value_or("");
  Engine::Log::Info("Encrypted: " + std::to_string(cipher.size()) + " bytes");
  Engine::Log::Info("Decrypted: " + service.DecryptText(cipher).value_or(""));
}

REGISTER_COMPONENT(AESCryptService);
REGISTER_COMPONENT(AESCryptDemo);

}  // namespace QNKit
