#pragma once
#include "engine/scene/Node.h"
#include "game/foundation/qnkit/AESCrypt.h"

namespace QNKit {

/// AES encryption as a component, for one scene or as a singleton. The key is a field with hexadecimal digits, 32 for
/// 128 bits. On errors the functions return null.
class AESCryptService final : public Engine::Component {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    field("isSingleton", _isSingleton);
    field("keySize", _keySize);
    field("mode", _mode);
    field("padding", _padding);
    field("md5Key", _md5Key);
  }

  /// Returns the singleton. If there is none, finds or creates the node "AESCryptServiceSingleton".
  static AESCryptService& Instance();

  std::optional<Engine::Bytes> Encrypt(std::string_view plainText) const;
  std::optional<Engine::Bytes> DecryptBytes(std::string_view cipherTextBytes) const;
  std::optional<std::string> DecryptText(std::string_view cipherTextBytes) const {
    return DecryptBytes(cipherTextBytes);
  }

 private:
  void OnWake() override;

  static inline Engine::WeakRef<AESCryptService> _instance;
  bool _isSingleton = false;
  int _keySize = 128;
  CipherMode _mode = CipherMode::CBC;
  PaddingMode _padding = PaddingMode::PKCS7;
  std::string _md5Key;
  std::optional<AESCrypt> _crypt;
};

/// Encrypts and decrypts a text and logs the results.
class AESCryptDemo final : public Engine::Component {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    field("plainText", _plainText);
  }

 private:
  void OnStart() override;

  std::string _plainText = "Hello World";
};

}  // namespace QNKit
