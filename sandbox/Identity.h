#pragma once
#include <string>
#include <string_view>

namespace Sandbox {

/// The server's certificate and the credentials that clients need. They are made at the first start and kept in the
/// data folder.
struct Identity {
  std::string Certificate, Key;  // both in PEM format
  std::string ApiUser, ApiPassword;

  void Describe(auto& field) {
    field("certificate", Certificate);
    field("key", Key);
    field("apiUser", ApiUser);
    field("apiPassword", ApiPassword);
  }

  /// Loads the identity. Missing, damaged or outdated parts are made again.
  static Identity Load(const std::string& folder);
};

/// Returns this number of random bytes as hexadecimal digits.
std::string RandomSecret(int bytes);
/// Returns an ID made of such digits as RandomSecret() writes it, however a player has typed it: in small letters, in
/// full-width characters or with blanks.
std::string ReadTypedId(std::string_view text);
/// Returns a hash by which a secret is recognised without being stored.
std::string Fingerprint(std::string_view secret);

}  // namespace Sandbox
