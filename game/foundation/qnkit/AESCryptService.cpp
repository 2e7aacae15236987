#include "game/foundation/qnkit/AESCryptService.h"

#include "game/foundation/qnkit/Utility.h"

namespace QNKit {

void AESCryptService::OnWake() {
  if (_isSingleton) ComponentSingleton::OnWake();
  else MakeCipher();
}

void AESCryptService::OnAwake() {
  StayBeyondScene();
  MakeCipher();
}

void AESCryptService::MakeCipher() {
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

}  // namespace QNKit
