#pragma once
// Which certificates are good. Servers always have to show one, made for their host.
#include <string>
#include <vector>

struct ssl_ctx_st;

namespace Engine::Trust {

/// Besides those of the system, the certificates in this PEM text are trusted, by connections made from now on.
/// Replaces what was set before. Throws if there is none in the text.
void SetExtraCertificates(const std::string& pem);

/// For those who open connections.
void ApplyTo(ssl_ctx_st* context);

/// For those who leave connections to others: which of the certificates set above a server of this host may show as its
/// own, each as PEM.
std::vector<std::string> ExtraCertificatesFor(const std::string& host);

}  // namespace Engine::Trust
