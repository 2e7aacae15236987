#pragma once
#include "game/foundation/qnkit/AESCrypt.h"
#include "game/foundation/qnkit/ComponentSingleton.h"

namespace QNKit {

/// One cipher for a whole scene. Its key is a setting: 32 hexadecimal digits for the usual 128 bits. What fails gives
/// nothing.
class AESCryptService final : public ComponentSingleton<AESCryptService> {
 public:
  void Describe(auto& field) {
    ComponentSingleton::Describe(field);
    field("keySize", _keySize);
    field("mode", _mode);
    field("padding", _padding);
    field("md5Key", _md5Key);
  }

  std::optional<Engine::Bytes> Encrypt(std::string_view plainText) const;
  std::optional<Engine::Bytes> Decrypt(std::string_view cipherTextBytes) const;

 private:
  void OnAwake() override;

  int _keySize = 128;
  CipherMode _mode = CipherMode::CBC;
  PaddingMode _padding = PaddingMode::PKCS7;
  std::string _md5Key;
  std::optional<AESCrypt> _crypt;
};

}  // namespace QNKit
