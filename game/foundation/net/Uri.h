#pragma once
#include <strings.h>

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace TobuKit {

/// Order of names whose case does not matter.
struct IgnoreCase {
  bool operator()(const std::string& a, const std::string& b) const { return strcasecmp(a.c_str(), b.c_str()) < 0; }
};

namespace UriEncode {
/// Every byte but letters, digits and -_.~ becomes %XX. In paths /:'()!*[] stay as well.
std::string Encode(std::string_view data, bool path = false);
inline std::string EncodeRfc3986(std::string_view data, bool path = false) { return Encode(data, path); }
/// The older rule, which encodes the tilde too.
std::string EncodeRfc1738(std::string_view data, bool path = false);
/// What is no escape stays as it is.
std::string Decode(std::string_view text);
}  // namespace UriEncode

namespace QueryString {
using Values = std::map<std::string, std::vector<std::string>, IgnoreCase>;
/// Of a whole address or of its query alone.
Values Parse(std::string_view queryString);
}  // namespace QueryString

namespace VirtualPath {
/// The pieces between slashes that are not empty.
std::vector<std::string> Split(std::string_view path);
std::string Combine(const std::vector<std::string>& components);
}  // namespace VirtualPath

}  // namespace TobuKit
