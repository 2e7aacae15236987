#pragma once
#include "engine/scene/Node.h"
#include "game/foundation/qnkit/AESCrypt.h"

namespace QNKit {

/// A cipher for a scene, or as a singleton for all. Its key is a setting: 32 hexadecimal digits for the usual 128 bits.
/// What fails gives nothing.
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

  /// The singleton; if there is none, the service on the node "AESCryptServiceSingleton", which is made if need be.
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

/// Sends a text through the service and tells the log what comes back.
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
