#pragma once
#include <string>
#include <string_view>

namespace Sandbox {

/// Who this server is, made at its first start and kept in its data folder: a certificate for this machine alone, and
/// what clients must know to ask anything.
struct Identity {
  std::string Certificate, Key;  // PEM
  std::string ApiUser, ApiPassword;

  void Describe(auto& field) {
    field("certificate", Certificate);
    field("key", Key);
    field("apiUser", ApiUser);
    field("apiPassword", ApiPassword);
  }

  /// What is missing, damaged or out of date is made again.
  static Identity Load(const std::string& folder);
};

/// So many random bytes as hexadecimal digits. Nobody can guess them.
std::string RandomSecret(int bytes);
/// By which a secret is known again without being kept.
std::string Fingerprint(std::string_view secret);

}  // namespace Sandbox
