#include "game/protocol/Frame.h"

#include <algorithm>
#include <charconv>

namespace Halvo {

// ---- parsing

namespace {

uint32_t ToReq(const Json& value) { return std::in_range<uint32_t>(value.Integer()) ? uint32_t(value.Integer()) : 0; }

/// Finds the request number in a text that isn't valid JSON, so that the command can fail instead of waiting forever.
std::optional<uint32_t> FindReq(std::string_view text) {
  constexpr std::string_view KEY = "\"_req\":";
  const size_t key = text.find(KEY);
  if (key == text.npos) return std::nullopt;
  text.remove_prefix(key + KEY.size());
  text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
  uint32_t req = 0;
  std::from_chars(text.data(), text.data() + text.size(), req);
  return req;
}

}  // namespace

Frame::Frame(const std::string& text) {
  const size_t colon = text.find(':');
  if (colon == text.npos) {
    ParseError = "there is no colon";
    return;
  }
  Name = text.substr(0, colon);
  if (colon + 1 == text.size()) return;
  Value = Json::Parse(text.substr(colon + 1), &ParseError);
  if (!Value) Req = FindReq(text);
  else if (const Json* const req = JsonFields(*Value).Find("_req")) Req = ToReq(*req);
}

const Json& Frame::operator[](std::string_view key) const {
  static const Json NOTHING{};
  return Value ? (*Value)[key] : NOTHING;
}

// ---- logging

namespace {

constexpr std::string_view CREDENTIALS[]{"userToken", "sid", "registrationToken", "deviceId", "token", "authCode"};
constexpr std::string_view PICTURES[]{"image", "thumbnailL", "thumbnailR"};
constexpr size_t LARGE = 256;  // longer texts under these keys are pictures

bool Has(const auto& keys, std::string_view key) { return std::ranges::find(keys, key) != std::end(keys); }

/// Returns the index after the quoted text that begins at `at`.
size_t SkipText(std::string_view json, size_t at) {
  for (++at; (at = json.find_first_of("\"\\", at)) != json.npos; at += 2) {
    if (json[at] == '"') return at + 1;
  }
  return json.size();
}

size_t SkipBlanks(std::string_view json, size_t at) {
  return std::min(json.find_first_not_of(" \t\r\n", at), json.size());
}

/// Returns the index after the text or simple value that begins at `at`, or `at` itself for a list or map.
size_t SkipValue(std::string_view json, size_t at) {
  if (at < json.size() && json[at] == '"') return SkipText(json, at);
  return std::min(json.find_first_of(",]}[{", at), json.size());
}

}  // namespace

std::string RedactForLog(std::string_view json, bool greyNumbers) {
  std::string copy;
  size_t done = 0;
  const auto copyTo = [&](size_t end) {
    copy.append(json, done, end - done);
    done = end;
  };
  for (size_t at = 0; (at = json.find('"', at)) != json.npos;) {
    const size_t begin = at;
    at = SkipText(json, at);
    const std::string_view key = json.substr(begin + 1, at - begin - (at - begin > 1 ? 2 : 1));
    const size_t colon = SkipBlanks(json, at);
    if (colon == json.size() || json[colon] != ':') continue;
    const size_t value = SkipBlanks(json, colon + 1), end = SkipValue(json, value);
    const bool isSecret = Has(CREDENTIALS, key) && end > value && json.substr(value, end - value) != "null";
    if (greyNumbers && key == "_req") {
      copyTo(begin);
      copy += "<color=#cccccc>";
      copyTo(end);
      copy += "</color>";
    } else if (isSecret) {
      copyTo(value);
      copy += "\"***\"";
      done = end;
    } else if (Has(PICTURES, key) && end - value > LARGE) {
      copyTo(value);
      copy += "\"base64は読めないので省略\"";
      done = end;
    } else {
      at = value;
      continue;
    }
    at = end;
  }
  copyTo(json.size());
  return copy;
}

}  // namespace Halvo
