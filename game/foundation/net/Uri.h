#pragma once
#include <strings.h>

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace TobuKit {

/// Case-insensitive order of texts.
struct IgnoreCase {
  bool operator()(const std::string& a, const std::string& b) const { return strcasecmp(a.c_str(), b.c_str()) < 0; }
};

namespace UriEncode {
/// Percent-encodes everything but letters, digits and -_.~ With `path` also keeps /:'()!*[].
std::string Encode(std::string_view data, bool path = false);
inline std::string EncodeRfc3986(std::string_view data, bool path = false) { return Encode(data, path); }
/// Like Encode(), but also encodes the tilde.
std::string EncodeRfc1738(std::string_view data, bool path = false);
/// Leaves invalid escapes unchanged.
std::string Decode(std::string_view text);
}  // namespace UriEncode

namespace QueryString {
using Values = std::map<std::string, std::vector<std::string>, IgnoreCase>;
/// Parses the query of an address, or a query alone.
Values Parse(std::string_view queryString);
}  // namespace QueryString

namespace VirtualPath {
/// Splits at slashes and leaves out empty components.
std::vector<std::string> Split(std::string_view path);
std::string Combine(const std::vector<std::string>& components);
}  // namespace VirtualPath

}  // namespace TobuKit
