#include "game/foundation/qnkit/AESCryptService.h"

#include "game/foundation/qnkit/Utility.h"

namespace QNKit {

void AESCryptService::OnAwake() {
  const std::string key = Utility::HexToByteArray(_md5Key);
  _crypt.emplace(_keySize, _mode, _padding, key, key.substr(0, 16));
}

std::optional<Engine::Bytes> AESCryptService::Encrypt(std::string_view plainText) const {
  return _crypt ? std::optional(_crypt->Encrypt(plainText)) : std::nullopt;
}

std::optional<Engine::Bytes> AESCryptService::Decrypt(std::string_view cipherTextBytes) const {
  return _crypt ? _crypt->Decrypt(cipherTextBytes) : std::nullopt;
}

}  // namespace QNKit
