#pragma once
#include <optional>

#include "engine/base/Values.h"

namespace QNKit {

enum class CipherMode { CBC = 1, ECB = 2 };
enum class PaddingMode { None = 1, PKCS7 = 2, Zeros = 3 };

/// AES with one key, for whole texts.
class AESCrypt {
 public:
  /// The key size is in bits. Without a vector each object makes one of its own.
  AESCrypt(int keySize, CipherMode mode, PaddingMode padding, Engine::Bytes key, Engine::Bytes iv = {});

  Engine::Bytes Encrypt(std::string_view plainTextBytes) const;
  std::string EncryptBase64(std::string_view plainTextBytes) const;
  /// None, and the log tells, if it was not encrypted with the same key.
  std::optional<Engine::Bytes> Decrypt(std::string_view cipherTextBytes) const;

 private:
  std::optional<Engine::Bytes> Run(std::string_view from, bool encrypts) const;

  int _keySize;
  CipherMode _mode;
  PaddingMode _padding;
  Engine::Bytes _key, _iv;
};

namespace MD5Crypt {
/// 32 lower-case digits.
std::string MD5Hex(std::string_view text);
}  // namespace MD5Crypt

}  // namespace QNKit
