#include "game/core/services/StringUtility.h"

#include <openssl/evp.h>

#include "engine/base/Strings.h"
#include "game/core/names/Constant.h"
#include "game/core/services/Settings.h"
#include "game/foundation/qnkit/AESCrypt.h"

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

// ---- encryption

static QNKit::AESCrypt LogPackCipher() {
  constexpr int KEY_SIZE = 32, VECTOR_SIZE = 16, ITERATIONS = 1000;
  const std::string password = Settings::Text("logPackPassword"), salt = Settings::Text("logPackSalt");
  // Derives the key and then the initialisation vector from one stream.
  std::string keys(KEY_SIZE + VECTOR_SIZE, '\0');
  PKCS5_PBKDF2_HMAC_SHA1(password.data(), int(password.size()), reinterpret_cast<const unsigned char*>(salt.data()),
                         int(salt.size()), ITERATIONS, int(keys.size()), reinterpret_cast<unsigned char*>(keys.data()));
  return QNKit::AESCrypt(KEY_SIZE * 8, QNKit::CipherMode::CBC, QNKit::PaddingMode::PKCS7, keys.substr(0, KEY_SIZE),
                         keys.substr(KEY_SIZE));
}

std::string StringUtility::Encrypt(std::string_view source) { return LogPackCipher().EncryptBase64(source); }

std::optional<std::string> StringUtility::Decrypt(std::string_view source) {
  const auto secret = Base64::Decode(source);
  return secret ? LogPackCipher().Decrypt(*secret) : std::nullopt;
}

}  // namespace Halvo
