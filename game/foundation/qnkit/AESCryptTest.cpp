#include "game/foundation/qnkit/AESCrypt.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"

namespace QNKit {
namespace {

TEST(AESCrypt, MatchesPublishedExamples) {
  // first block of the examples in NIST SP 800-38A, F.1.1 and F.2.1
  const Engine::Bytes key = "\x2b\x7e\x15\x16\x28\xae\xd2\xa6\xab\xf7\x15\x88\x09\xcf\x4f\x3c";
  const Engine::Bytes plain = "\x6b\xc1\xbe\xe2\x2e\x40\x9f\x96\xe9\x3d\x7e\x11\x73\x93\x17\x2a";
  Engine::Bytes iv;
  for (char c = 0; c < 16; ++c) iv += c;
  EXPECT_EQ(AESCrypt(128, CipherMode::ECB, PaddingMode::None, key, iv).EncryptBase64(plain),
            "Otd7tA16NmConsrzJGbvlw==");
  EXPECT_EQ(AESCrypt(128, CipherMode::CBC, PaddingMode::Zeros, key, iv).Encrypt(plain),
            "\x76\x49\xab\xac\x81\x19\xb2\x46\xce\xe9\x8e\x9b\x12\xe9\x19\x7d");
}

TEST(AESCrypt, PadsBlocksAndDetectsErrors) {
  const AESCrypt crypt(256, CipherMode::CBC, PaddingMode::PKCS7, Engine::Bytes(32, 'k'));
  for (const size_t size : {0, 15, 16, 17}) {
    const Engine::Bytes plain(size, 'x'), cipher = crypt.Encrypt(plain);
    EXPECT_EQ(cipher.size(), size / 16 * 16 + 16);
    EXPECT_EQ(crypt.Decrypt(cipher), plain);
  }
  Engine::Log::SetConsole(false);
  EXPECT_FALSE(crypt.Decrypt("no whole block"));
  Engine::Log::SetConsole(true);
  EXPECT_THROW(AESCrypt(128, CipherMode::CBC, PaddingMode::PKCS7, Engine::Bytes(24, 'k')), std::invalid_argument);
}

TEST(MD5Crypt, Digests) { EXPECT_EQ(MD5Crypt::MD5Hex(""), "d41d8cd98f00b204e9800998ecf8427e"); }

}  // namespace
}  // namespace QNKit
