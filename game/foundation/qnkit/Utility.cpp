#include "game/foundation/qnkit/Utility.h"

#include <fmt/format.h>

#include <charconv>
#include <cstdio>

#include "engine/base/Format.h"
#include "game/foundation/isometric/IsometricGrid.h"

namespace QNKit {

using Engine::Colour;
using Engine::DateTime;
using Engine::LocalDateTime;

// ---- Times

static constexpr std::chrono::hours JST_TIME(9);

uint64_t TimeUtility::GetLocalUnix() { return ConvertUTCToUnix(Engine::Time::UtcNow()); }
uint64_t TimeUtility::ConvertUTCToUnix(DateTime time) { return uint64_t(Engine::Time::ToMilliseconds(time)); }
DateTime TimeUtility::ConvertUnixToUTC(uint64_t unix) { return Engine::Time::FromMilliseconds(int64_t(unix)); }
LocalDateTime TimeUtility::ConvertUTCToJST(DateTime utc) { return LocalDateTime((utc + JST_TIME).time_since_epoch()); }
DateTime TimeUtility::ConvertJSTToUTC(LocalDateTime jst) { return DateTime((jst - JST_TIME).time_since_epoch()); }

std::string TimeUtility::ChangeDateTimeToString(LocalDateTime time, std::string_view format) {
  const auto t = Engine::Time::Split(time);
  std::string text;
  for (size_t at = 0, end; at < format.size(); at = end) {
    end = std::min(format.find_first_not_of(format[at], at), format.size());
    const int count = int(end - at);
    switch (format[at]) {
      case 'y': text += Engine::Format::D(count > 2 ? t.Year : t.Year % 100, count); break;
      case 'M': text += Engine::Format::D(t.Month, count); break;
      case 'd': text += Engine::Format::D(t.Day, count); break;
      case 'H': text += Engine::Format::D(t.Hour, count); break;
      case 'h': text += Engine::Format::D((t.Hour + 11) % 12 + 1, count); break;
      case 'm': text += Engine::Format::D(t.Minute, count); break;
      case 's': text += Engine::Format::D(t.Second, count); break;
      case 'f': text += Engine::Format::D(t.Millisecond, 3).substr(0, size_t(count)); break;
      case 't': text += t.Hour < 12 ? "AM" : "PM"; break;
      default: text += format.substr(at, end - at);
    }
  }
  return text;
}

std::optional<LocalDateTime> TimeUtility::ChangeStringToDateTime(std::string_view time) {
  unsigned year, month, day, hour, minute, second, millisecond;
  if (std::sscanf(std::string(time).c_str(), "%4u-%2u-%2u %2u:%2u:%2u.%3u", &year, &month, &day, &hour, &minute,
                  &second, &millisecond) != 7) {
    return std::nullopt;
  }
  using namespace std::chrono;
  const year_month_day date{std::chrono::year(int(year)), std::chrono::month(month), std::chrono::day(day)};
  if (!date.ok() || hour > 23 || minute > 59 || second > 59) return std::nullopt;
  return local_days(date) + hours(hour) + minutes(minute) + seconds(second) + milliseconds(millisecond);
}

// ---- Texts

uint32_t TextUtility::ColorToInt(Colour colour) {
  uint32_t bytes = 0;
  for (const float channel : {colour.r, colour.g, colour.b, colour.a}) {
    bytes = bytes << 8 | uint32_t(std::nearbyint(std::clamp(channel, 0.f, 1.f) * 255));
  }
  return bytes;
}

std::string TextUtility::GetColorTagString(Colour colour, std::string_view text) {
  return GetColorTagString(Engine::Format::X(ColorToInt(colour), 8), text);
}

std::string TextUtility::GetColorTagString(std::string_view code, std::string_view text) {
  return fmt::format("<color=#{}>{}</color>", code, text);
}

int Utility::ConvertString2ID(std::string_view str) {
  if (const auto id = Engine::ParseNumber<int>(str)) return *id;
  throw std::invalid_argument(fmt::format("str: \"{}\" isn't a number", str));
}

std::string Utility::ConvertID2String(int id, int digit) { return Engine::Format::D(id, digit); }
std::string Utility::ConvertCommaNumberString(int num) { return Engine::Format::N0(num); }

std::string Utility::ConvertMillisecondsToString(int64_t time, bool drawSeconds, bool hasZero) {
  const int64_t minutes = time / 60000;
  if (drawSeconds) return fmt::format("{:0{}}:{:02}", minutes, hasZero ? 3 : 1, time / 1000 % 60);
  return fmt::format("{:0{}}:{:02}", minutes / 60, hasZero ? 2 : 1, minutes % 60);
}

std::string Utility::HexToByteArray(std::string_view hexString) {
  if (hexString.size() % 2) throw std::invalid_argument(fmt::format("Hex string \"{}\" has invalid length", hexString));
  std::string bytes;
  for (const char* digits = hexString.data(); digits != hexString.data() + hexString.size(); digits += 2) {
    unsigned char byte = 0;
    if (std::from_chars(digits, digits + 2, byte, 16).ptr != digits + 2) {
      throw std::invalid_argument(fmt::format("hexString: \"{}\" isn't hexadecimal", hexString));
    }
    bytes += char(byte);
  }
  return bytes;
}

// ---- Colours

ColorHSV::ColorHSV(Colour c) : h(-1), s(0), v(std::max({c.r, c.g, c.b})), a(c.a) {
  using TobuKit::Isometric::Approximately;
  const float min = std::min({c.r, c.g, c.b}), delta = v - min;
  if (Approximately(v, 0) || Approximately(min, v)) return;
  s = delta / v;
  h = 60 * (c.r == v ? (c.g - c.b) / delta : c.g == v ? 2 + (c.b - c.r) / delta : 4 + (c.r - c.g) / delta);
  if (h < 0) h += 360;
}

Colour ColorHSV::ToColor() const {
  if (s <= 0) return {v, v, v, a};
  const float hue = std::fmod(h, 360.f);
  const int sector = int(hue) / 60;
  const float f = hue / 60 - float(sector);
  const float p = v * (1 - s), q = v * (1 - s * f), t = v * (1 - s * (1 - f));
  switch (sector) {
    case 0: return {v, t, p, a};
    case 1: return {q, v, p, a};
    case 2: return {p, v, t, a};
    case 3: return {p, q, v, a};
    case 4: return {t, p, v, a};
    case 5: return {v, p, q, a};
    default: return {};
  }
}

std::string ColorHSV::ToString() const { return fmt::format("h: {:.2f}, s: {:.2f}, v: {:.2f}, a: {:.2f}", h, s, v, a); }

}  // namespace QNKit
