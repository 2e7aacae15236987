#include "engine/net/Trust.h"

#include <openssl/err.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>

#include <memory>
#include <mutex>
#include <stdexcept>

namespace Engine::Trust {
namespace {

struct Free {
  void operator()(X509_STORE* store) const { X509_STORE_free(store); }
  void operator()(X509* certificate) const { X509_free(certificate); }
  void operator()(BIO* text) const { BIO_free(text); }
};
using Store = std::unique_ptr<X509_STORE, Free>;

Store Build() {
  Store store(X509_STORE_new());
  X509_STORE_set_default_paths(store.get());
  X509_STORE_set_flags(store.get(), X509_V_FLAG_PARTIAL_CHAIN);  // a server's own certificate can be trusted too
  return store;
}

std::mutex lock;
Store& Common() {
  static Store store = Build();
  return store;
}

}  // namespace

void Also(const std::string& pem) {
  const std::unique_ptr<BIO, Free> text(BIO_new_mem_buf(pem.data(), int(pem.size())));
  Store store = Build();
  int count = 0;
  while (const auto one = std::unique_ptr<X509, Free>(PEM_read_bio_X509(text.get(), nullptr, nullptr, nullptr))) {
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

}  // namespace Engine::Trust
