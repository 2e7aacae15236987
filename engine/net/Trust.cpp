#include "engine/net/Trust.h"

#include <openssl/err.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>

#include <memory>
#include <mutex>
#include <stdexcept>

namespace Engine::Trust {
namespace {

struct Free {
  void operator()(X509_STORE* store) const { X509_STORE_free(store); }
  void operator()(X509* certificate) const { X509_free(certificate); }
  void operator()(BIO* text) const { BIO_free(text); }
  void operator()(X509_STORE_CTX* check) const { X509_STORE_CTX_free(check); }
};
template <class T> using Owned = std::unique_ptr<T, Free>;
using Store = Owned<X509_STORE>;

Store Build() {
  Store store(X509_STORE_new());
  X509_STORE_set_default_paths(store.get());
  X509_STORE_set_flags(store.get(), X509_V_FLAG_PARTIAL_CHAIN);  // a server's own certificate can be trusted too
  return store;
}

Owned<BIO> Text(const std::string& pem) { return Owned<BIO>(BIO_new_mem_buf(pem.data(), int(pem.size()))); }
Owned<X509> Read(BIO* text) { return Owned<X509>(PEM_read_bio_X509(text, nullptr, nullptr, nullptr)); }

std::mutex lock;
Store& Common() {
  static Store store = Build();
  return store;
}

}  // namespace

void Also(const std::string& pem) {
  const auto text = Text(pem);
  Store store = Build();
  int count = 0;
  while (const auto one = Read(text.get())) {
    X509_STORE_add_cert(store.get(), one.get());
    ++count;
  }
  ERR_clear_error();  // the end of the text is one
  if (!count) throw std::invalid_argument("there is no certificate in this text");
  std::lock_guard hold(lock);
  Common() = std::move(store);
}

void Use(ssl_ctx_st* context) {
  std::lock_guard hold(lock);
  SSL_CTX_set1_cert_store(context, Common().get());
}

bool Accepts(const std::string& pem, const std::string& host) {
  const auto certificate = Read(Text(pem).get());
  const Owned<X509_STORE_CTX> check(X509_STORE_CTX_new());
  std::lock_guard hold(lock);
  if (!certificate || !X509_STORE_CTX_init(check.get(), Common().get(), certificate.get(), nullptr)) return false;
  X509_STORE_CTX_set_purpose(check.get(), X509_PURPOSE_SSL_SERVER);
  X509_VERIFY_PARAM* wanted = X509_STORE_CTX_get0_param(check.get());
  const bool isNumber = X509_VERIFY_PARAM_set1_ip_asc(wanted, host.c_str());
  return (isNumber || X509_VERIFY_PARAM_set1_host(wanted, host.data(), host.size())) &&
         X509_verify_cert(check.get()) == 1;
}

}  // namespace Engine::Trust
