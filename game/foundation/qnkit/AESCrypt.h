#pragma once
#include <optional>

#include "engine/base/Values.h"

namespace QNKit {

enum class CipherMode { CBC = 1, ECB = 2 };
enum class PaddingMode { None = 1, PKCS7 = 2, Zeros = 3 };

/// AES encryption with a fixed key.
class AESCrypt {
 public:
  /// `keySize`: in bits. If `iv` is empty, a random one is generated.
  AESCrypt(int keySize, CipherMode mode, PaddingMode padding, Engine::Bytes key, Engine::Bytes iv = {});

  Engine::Bytes Encrypt(std::string_view plainTextBytes) const;
  std::string EncryptBase64(std::string_view plainTextBytes) const;
  /// Returns null and logs an error if the data can't be decrypted with this key.
  std::optional<Engine::Bytes> Decrypt(std::string_view cipherTextBytes) const;

 private:
  std::optional<Engine::Bytes> Run(std::string_view from, bool encrypts) const;

  int _keySize;
  CipherMode _mode;
  PaddingMode _padding;
  Engine::Bytes _key, _iv;
};

namespace MD5Crypt {
/// Returns 32 lowercase hexadecimal digits.
std::string MD5Hex(std::string_view text);
}  // namespace MD5Crypt

}  // namespace QNKit
