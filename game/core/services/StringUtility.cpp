#include "game/core/services/StringUtility.h"

#include <openssl/evp.h>

#include "engine/base/Text.h"
#include "game/core/framework/Constant.h"
#include "game/core/services/Settings.h"

namespace Halvo {

std::string StringUtility::ColorTag(YRColor color, std::string_view target) {
  return join("<color=", ToHexString(color), ">", target, "</color>");
}

std::string StringUtility::SizeTag(uint32_t size, std::string_view target) {
  return join("<size=", size, ">", target, "</size>");
}

std::string StringUtility::ApplyEllipsis(std::string_view target, size_t maxLength, std::string_view suffix) {
  if (Utf16::Length(target) < maxLength) return std::string(target);
  return join(Utf16::Cut(target, maxLength ? maxLength - 1 : 0), suffix);
}

std::string StringUtility::FormatLimitOverValue(int32_t value, int32_t limit, std::string_view suffix) {
  return value > limit ? Digit3Separator(limit) + std::string(suffix) : Digit3Separator(value);
}

// ---- the cipher

namespace {

constexpr int KEY_SIZE = 32, VECTOR_SIZE = 16, ITERATIONS = 1000;

struct Keys {
  unsigned char bytes[KEY_SIZE + VECTOR_SIZE];  // one stream: the key, then the vector
  const unsigned char* Vector() const { return bytes + KEY_SIZE; }
  Keys() {
    const std::string password = Settings::Text("logPackPassword"), salt = Settings::Text("logPackSalt");
    PKCS5_PBKDF2_HMAC_SHA1(password.data(), int(password.size()), reinterpret_cast<const unsigned char*>(salt.data()),
                           int(salt.size()), ITERATIONS, sizeof(bytes), bytes);
  }
};

/// None if the bytes are no whole cipher text.
std::optional<std::string> Cipher(std::string_view from, bool encrypt) {
  const Keys keys;
  const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  std::string to(from.size() + VECTOR_SIZE, '\0');
  auto* const out = reinterpret_cast<unsigned char*>(to.data());
  int size = 0, rest = 0;
  const bool done =
      EVP_CipherInit_ex(context.get(), EVP_aes_256_cbc(), nullptr, keys.bytes, keys.Vector(), encrypt) &&
      EVP_CipherUpdate(context.get(), out, &size, reinterpret_cast<const unsigned char*>(from.data()), int(from.size())) &&
      EVP_CipherFinal_ex(context.get(), out + size, &rest);
  if (!done) return std::nullopt;
  to.resize(size_t(size + rest));
  return to;
}

}  // namespace

std::string StringUtility::Encrypt(std::string_view source) {
  const std::string secret = Cipher(source, true).value();
  std::string text((secret.size() + 2) / 3 * 4 + 1, '\0');  // and the end that OpenSSL adds
  text.resize(size_t(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                                     reinterpret_cast<const unsigned char*>(secret.data()), int(secret.size()))));
  return text;
}

std::optional<std::string> StringUtility::Decrypt(std::string_view source) {
  std::string secret(source.size() / 4 * 3, '\0');
  const int size = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(secret.data()),
                                   reinterpret_cast<const unsigned char*>(source.data()), int(source.size()));
  if (size < 0) return std::nullopt;
  const size_t fill = source.ends_with("==") ? 2 : source.ends_with('=') ? 1 : 0;
  return Cipher(std::string_view(secret).substr(0, size_t(size) - std::min(fill, size_t(size))), false);
}

}  // namespace Halvo
