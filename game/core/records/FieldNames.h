#pragma once
#include <array>
#include <string_view>

namespace Halvo {

/// JSON names of fields, made at compile time from their C++ names: "Code, IsNew" becomes "code" and "isNew".
template <size_t SIZE> class FieldNames {
 public:
  consteval explicit FieldNames(const char (&names)[SIZE]) {
    size_t count = 0;
    for (size_t i = 0; i < SIZE; ++i) {
      const bool isFirst = i == 0 || names[i - 1] == ' ';
      if (isFirst) _begins[count++] = uint16_t(i);
      _text[i] = isFirst && names[i] != '_' ? char(names[i] | 0x20) : names[i];
    }
    _begins[count] = SIZE + 1;
  }
  constexpr std::string_view operator[](size_t place) const {
    const std::string_view name(_text + _begins[place], size_t(_begins[place + 1] - _begins[place] - 2));
    return name[0] == '_' ? name.substr(1) : name;
  }

 private:
  char _text[SIZE]{};
  uint16_t _begins[SIZE / 3 + 2]{};  // start of each name in _text, followed by the end of the last one
};

/// Describes fields of a record or component by their own names; _title becomes "title".
///   void Describe(auto& field) { FIELDS(field, Code, IsNew); }
/// is the same as
///   void Describe(auto& field) { field("code", Code); field("isNew", IsNew); }
#define FIELDS(field, ...)                                    \
  do {                                                        \
    static constexpr ::Halvo::FieldNames NAMES(#__VA_ARGS__); \
    ::Halvo::DescribeFields(field, NAMES, __VA_ARGS__);       \
  } while (false)

template <size_t SIZE> void DescribeFields(auto& field, const FieldNames<SIZE>& names, auto&... fields) {
  size_t place = 0;
  (field(names[place++], fields), ...);
}

}  // namespace Halvo
