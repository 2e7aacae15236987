#pragma once
// The certificates that connections trust. Servers always need a valid one for their host.
#include <string>
#include <vector>

struct ssl_ctx_st;

namespace Engine::Trust {

/// Trusts the certificates in a PEM text besides the system's, for all new connections. Replaces those of the last
/// call. Throws if the text contains none.
void SetExtraCertificates(const std::string& pem);

/// Makes a TLS context trust the system's certificates and the extra ones.
void ApplyTo(ssl_ctx_st* context);

/// Returns those of the extra certificates that a server may use for this host, each as PEM. For libraries that make
/// their own connections.
std::vector<std::string> ExtraCertificatesFor(const std::string& host);

}  // namespace Engine::Trust
