#include "engine/device/MailFile.h"

#include <fmt/chrono.h>
#include <fmt/format.h>

#include "engine/base/Files.h"
#include "engine/base/Strings.h"

namespace Engine {
namespace {

bool IsPlain(std::string_view text) {
  return std::ranges::all_of(text, [](char c) { return c >= ' ' && c <= '~' && c != '"' && c != '\\'; });
}

/// Encodes the text of a header. Encoded words also prevent line breaks, with which a text could add headers.
std::string HeaderText(std::string_view text) {
  constexpr size_t WORD = 45;  // bytes; gives encoded words of at most 75 characters
  if (IsPlain(text) && text.size() < 60 && !text.starts_with("=?")) return std::string(text);
  std::string words;
  while (!text.empty()) {
    size_t end = 0;
    for (size_t next = 0; next < text.size();) {
      Utf8::Next(text, next);
      if (next > WORD) break;
      end = next;
    }
    words += (words.empty() ? "=?UTF-8?B?" : "\r\n =?UTF-8?B?") + Base64::Encode(text.substr(0, end)) + "?=";
    text.remove_prefix(end);
  }
  return words;
}

std::string FileName(std::string_view name) {
  if (IsPlain(name)) return fmt::format("filename=\"{}\"", name);
  std::string text = "filename*=UTF-8''";
  for (const unsigned char c : name) {
    if (std::isalnum(c) && c < 128) text += char(c);
    else text += fmt::format("%{:02X}", c);
  }
  return text;
}

std::string EncodeLines(std::string_view bytes) {
  constexpr size_t LINE = 57;  // bytes; gives lines of 76 characters
  std::string lines;
  for (; !bytes.empty(); bytes.remove_prefix(std::min(LINE, bytes.size()))) {
    lines += Base64::Encode(bytes.substr(0, LINE)) + "\r\n";
  }
  return lines;
}

}  // namespace

Bytes ToMailFile(const Mail& mail, DateTime now) {
  if (!IsPlain(mail.To)) throw DeviceError("invalid mail address: " + Strings::OneLine(mail.To));
  const std::time_t seconds = std::chrono::floor<std::chrono::seconds>(now.time_since_epoch()).count();
  std::string file = fmt::format("Date: {:%a, %d %b %Y %H:%M:%S} +0000\r\n", fmt::gmtime(seconds));
  file += "X-Unsent: 1\r\nTo: " + mail.To + "\r\nSubject: " + HeaderText(mail.Subject) + "\r\nMIME-Version: 1.0\r\n";
  // Base64 never contains this boundary.
  file +=
      "Content-Type: multipart/mixed; boundary=\"=_part\"\r\n\r\n--=_part\r\n"
      "Content-Type: text/plain; charset=utf-8\r\nContent-Transfer-Encoding: base64\r\n\r\n";
  file += EncodeLines(Strings::Replace(mail.Body, "\n", "\r\n"));
  for (auto& path : mail.Attachments) {
    const auto bytes = Files::Read(path);
    if (!bytes) throw DeviceError("cannot attach " + path);
    file += "--=_part\r\nContent-Type: application/octet-stream\r\nContent-Transfer-Encoding: base64\r\n";
    file += "Content-Disposition: attachment; " + FileName(path.substr(path.rfind('/') + 1)) + "\r\n\r\n";
    file += EncodeLines(*bytes);
  }
  return file + "--=_part--\r\n";
}

}  // namespace Engine
