#include "sandbox/Identity.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/rand.h>
#include <openssl/x509v3.h>
#include <sys/stat.h>
#include <unicode/uchar.h>

#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/MoveAsideUnreadable.h"
#include "engine/base/Strings.h"
#include "engine/data/JsonSerialization.h"

namespace Sandbox {
namespace {

using namespace Engine;

constexpr long DAY_IN_SECONDS = 24 * 3600, VALID_DAYS = 3650, MIN_DAYS = 30;

template <auto FREE> struct Freed {
  void operator()(auto* what) const { FREE(what); }
};
using Key = std::unique_ptr<EVP_PKEY, Freed<EVP_PKEY_free>>;
using Paper = std::unique_ptr<X509, Freed<X509_free>>;
using PemText = std::unique_ptr<BIO, Freed<BIO_free>>;

std::string ToPem(auto write, auto... what) {
  const PemText out(BIO_new(BIO_s_mem()));
  if (!write(out.get(), what...)) throw std::runtime_error("can't make a certificate");
  char* data;
  const long size = BIO_get_mem_data(out.get(), &data);
  return {data, size_t(size)};
}

void MakeCertificate(Identity& identity) {
  const Key key(EVP_EC_gen("P-256"));
  const Paper paper(X509_new());
  X509_set_version(paper.get(), X509_VERSION_3);
  ASN1_INTEGER_set(X509_get_serialNumber(paper.get()), std::time(nullptr));
  X509_gmtime_adj(X509_getm_notBefore(paper.get()), -DAY_IN_SECONDS);
  X509_gmtime_adj(X509_getm_notAfter(paper.get()), VALID_DAYS * DAY_IN_SECONDS);
  X509_set_pubkey(paper.get(), key.get());
  X509_NAME* const name = X509_get_subject_name(paper.get());
  const auto* const title = reinterpret_cast<const unsigned char*>("Tobuvesk sandbox");
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_UTF8, title, -1, -1, 0);
  X509_set_issuer_name(paper.get(), name);
  for (auto [kind, text] : {std::pair(NID_subject_alt_name, "DNS:localhost,IP:127.0.0.1"),
                            {NID_basic_constraints, "critical,CA:FALSE"},
                            {NID_ext_key_usage, "serverAuth"}}) {
    X509_EXTENSION* const extension = X509V3_EXT_conf_nid(nullptr, nullptr, kind, text);
    X509_add_ext(paper.get(), extension, -1);
    X509_EXTENSION_free(extension);
  }
  X509_sign(paper.get(), key.get(), EVP_sha256());
  identity.Certificate = ToPem(PEM_write_bio_X509, paper.get());
  identity.Key = ToPem(PEM_write_bio_PKCS8PrivateKey, key.get(), nullptr, nullptr, 0, nullptr, nullptr);
}

/// Returns whether certificate and key fit each other, and the certificate is valid now and for some time to come.
bool IsGood(const Identity& identity) {
  const PemText paperText(BIO_new_mem_buf(identity.Certificate.data(), int(identity.Certificate.size())));
  const PemText keyText(BIO_new_mem_buf(identity.Key.data(), int(identity.Key.size())));
  const Paper paper(PEM_read_bio_X509(paperText.get(), nullptr, nullptr, nullptr));
  const Key key(PEM_read_bio_PrivateKey(keyText.get(), nullptr, nullptr, nullptr));
  std::time_t end = std::time(nullptr) + MIN_DAYS * DAY_IN_SECONDS;
  return paper && key && X509_check_private_key(paper.get(), key.get()) == 1 &&
         X509_cmp_current_time(X509_get0_notBefore(paper.get())) < 0 &&
         X509_cmp_time(X509_get0_notAfter(paper.get()), &end) > 0;
}

std::string Hex(std::string_view bytes) {
  std::string text;
  for (const unsigned char byte : bytes) text += Format::X(byte, 2);
  return text;
}

}  // namespace

std::string RandomSecret(int bytes) {
  std::string random(bytes, '\0');
  auto* const to = reinterpret_cast<unsigned char*>(random.data());
  if (RAND_bytes(to, bytes) != 1) throw std::runtime_error("can't generate random bytes");
  return Hex(random);
}

std::string ReadTypedId(std::string_view text) {
  constexpr char32_t FULL_WIDTH_BEGIN = 0xFF01, FULL_WIDTH_END = 0xFF5F, FULL_WIDTH_OFFSET = 0xFEE0;
  std::string id;
  for (size_t at = 0; at < text.size();) {
    char32_t sign = Utf8::Next(text, at);
    if (sign >= FULL_WIDTH_BEGIN && sign < FULL_WIDTH_END) sign -= FULL_WIDTH_OFFSET;
    if (!u_isUWhiteSpace(UChar32(sign))) Utf8::Add(id, char32_t(u_toupper(UChar32(sign))));
  }
  return id;
}

std::string Fingerprint(std::string_view secret) {
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  EVP_Digest(secret.data(), secret.size(), digest, &size, EVP_sha256(), nullptr);
  return Hex({reinterpret_cast<const char*>(digest), size});
}

Identity Identity::Load(const std::string& folder) {
  const std::string file = folder + "/identity.json";
  Identity identity;
  Files::MoveAsideUnreadable(file);
  try {
    if (Files::Exists(file)) identity = FromJson<Identity>(Files::Read(file).value_or(""));
  } catch (const JsonError& e) {
    Log::Warning(file + ": " + e.what());
  }
  if (IsGood(identity) && !identity.ApiPassword.empty()) return identity;
  MakeCertificate(identity);
  identity.ApiUser = "client";
  identity.ApiPassword = RandomSecret(16);
  Files::Write(file, ToJson(identity), true);
  chmod(file.c_str(), 0600);
  return identity;
}

}  // namespace Sandbox
