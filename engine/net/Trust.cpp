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
  X509_STORE_set_flags(store.get(), X509_V_FLAG_PARTIAL_CHAIN);  // also accepts a server's own certificate as trusted
  return store;
}

struct Known {
  Store store = Build();
  std::vector<Owned<X509>> extra = {};
};

std::mutex lock;
Known& Common() {
  static Known known;
  return known;
}

/// Returns whether a server may use this certificate for this host.
bool IsValidFor(X509* certificate, X509_STORE* store, const std::string& host) {
  const Owned<X509_STORE_CTX> check(X509_STORE_CTX_new());
  if (!X509_STORE_CTX_init(check.get(), store, certificate, nullptr)) return false;
  X509_STORE_CTX_set_purpose(check.get(), X509_PURPOSE_SSL_SERVER);
  X509_VERIFY_PARAM* wanted = X509_STORE_CTX_get0_param(check.get());
  const bool isNumber = X509_VERIFY_PARAM_set1_ip_asc(wanted, host.c_str());
  return (isNumber || X509_VERIFY_PARAM_set1_host(wanted, host.data(), host.size())) &&
         X509_verify_cert(check.get()) == 1;
}

}  // namespace

void SetExtraCertificates(const std::string& pem) {
  const Owned<BIO> text(BIO_new_mem_buf(pem.data(), int(pem.size())));
  Known known;
  while (Owned<X509> one{PEM_read_bio_X509(text.get(), nullptr, nullptr, nullptr)}) {
    X509_STORE_add_cert(known.store.get(), one.get());
    known.extra.push_back(std::move(one));
  }
  ERR_clear_error();  // reading beyond the last certificate is reported as an error
  if (known.extra.empty()) throw std::invalid_argument("there is no certificate in this text");
  std::lock_guard hold(lock);
  Common() = std::move(known);
}

void ApplyTo(ssl_ctx_st* context) {
  std::lock_guard hold(lock);
  SSL_CTX_set1_cert_store(context, Common().store.get());
}

std::vector<std::string> ExtraCertificatesFor(const std::string& host) {
  std::vector<std::string> valid;
  std::lock_guard hold(lock);
  for (auto& certificate : Common().extra) {
    if (!IsValidFor(certificate.get(), Common().store.get(), host)) continue;
    const Owned<BIO> text(BIO_new(BIO_s_mem()));
    PEM_write_bio_X509(text.get(), certificate.get());
    char* data = nullptr;
    const long size = BIO_get_mem_data(text.get(), &data);
    valid.emplace_back(data, size_t(size));
  }
  return valid;
}

}  // namespace Engine::Trust
