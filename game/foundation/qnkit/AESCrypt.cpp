#include "game/foundation/qnkit/AESCrypt.h"

#include <fmt/format.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>
#include <stdexcept>

#include "engine/base/Log.h"
#include "engine/base/Strings.h"

namespace QNKit {

using Engine::Bytes;

namespace {

constexpr size_t BLOCK = 16;

auto* Raw(Bytes& bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }
auto* Raw(std::string_view bytes) { return reinterpret_cast<const unsigned char*>(bytes.data()); }

}  // namespace

AESCrypt::AESCrypt(int keySize, CipherMode mode, PaddingMode padding, Bytes key, Bytes iv)
    : _keySize(keySize), _mode(mode), _padding(padding), _key(std::move(key)), _iv(std::move(iv)) {
  if (keySize != 128 && keySize != 192 && keySize != 256) {
    throw std::invalid_argument(fmt::format("keySize: {} must be 128, 192 or 256", keySize));
  }
  if (_key.size() != size_t(keySize) / 8) {
    throw std::invalid_argument(fmt::format("Key must be exactly {} bytes long!", keySize / 8));
  }
  if (_iv.empty()) {
    _iv.resize(BLOCK);
    RAND_bytes(Raw(_iv), BLOCK);
  }
  if (_iv.size() != BLOCK) throw std::invalid_argument(fmt::format("IV must be exactly {} bytes long!", BLOCK));
}

std::optional<Bytes> AESCrypt::Run(std::string_view from, bool encrypts) const {
  const std::string name = fmt::format("AES-{}-{}", _keySize, _mode == CipherMode::CBC ? "CBC" : "ECB");
  const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                EVP_CIPHER_CTX_free);
  Bytes to(from.size() + BLOCK, '\0');
  int size = 0, rest = 0;
  const bool isDone =
      EVP_CipherInit_ex(context.get(), EVP_get_cipherbyname(name.c_str()), nullptr, Raw(_key), Raw(_iv), encrypts) &&
      EVP_CIPHER_CTX_set_padding(context.get(), _padding == PaddingMode::PKCS7) &&
      EVP_CipherUpdate(context.get(), Raw(to), &size, Raw(from), int(from.size())) &&
      EVP_CipherFinal_ex(context.get(), Raw(to) + size, &rest);
  if (!isDone) return std::nullopt;
  to.resize(size_t(size + rest));
  return to;
}

Bytes AESCrypt::Encrypt(std::string_view plainTextBytes) const {
  Bytes plain(plainTextBytes);
  if (_padding == PaddingMode::Zeros) plain.resize((plain.size() + BLOCK - 1) / BLOCK * BLOCK);
  if (auto cipher = Run(plain, true)) return std::move(*cipher);
  throw std::invalid_argument("plainTextBytes: the length must be a multiple of the block size");
}

std::string AESCrypt::EncryptBase64(std::string_view plainTextBytes) const {
  return Engine::Base64::Encode(Encrypt(plainTextBytes));
}

std::optional<Bytes> AESCrypt::Decrypt(std::string_view cipherTextBytes) const {
  const bool isUsual = _mode == CipherMode::CBC && _padding == PaddingMode::PKCS7;  // used too often to be logged
  if (!isUsual) Engine::Log::Info("Decrypt:" + std::to_string(cipherTextBytes.size()));
  auto plain = Run(cipherTextBytes, false);
  if (!plain) Engine::Log::Error("Decrypt: the bytes were not encrypted with this key");
  return plain;
}

std::string MD5Crypt::MD5Hex(std::string_view text) {
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  EVP_Digest(text.data(), text.size(), digest, &size, EVP_md5(), nullptr);
  return fmt::format("{:02x}", fmt::join(digest, digest + size, ""));
}

}  // namespace QNKit
