#pragma once
// Helpers for FlatBuffers. The build generates "folder/Name_generated.h" from folder/Name.fbs.
#include <flatbuffers/flatbuffers.h>

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/Values.h"

namespace Engine {

/// Returns the root table of a file, or null if the file is damaged.
template <class T> std::shared_ptr<const T> ReadFlat(Bytes file) {
  const auto bytes = std::make_shared<const Bytes>(std::move(file));
  if (bytes->size() >= FLATBUFFERS_MAX_BUFFER_SIZE) return nullptr;
  flatbuffers::Verifier verifier(reinterpret_cast<const uint8_t*>(bytes->data()), bytes->size());
  if (!verifier.VerifyBuffer<T>(nullptr)) return nullptr;
  return {bytes, flatbuffers::GetRoot<T>(bytes->data())};
}

/// Returns null for an absent string.
inline std::optional<std::string_view> FlatText(const flatbuffers::String* text) {
  if (!text) return {};
  return text->string_view();
}

inline std::string FlatTextOrEmpty(const flatbuffers::String* text) { return text ? text->str() : std::string(); }

/// Writes a text. Returns 0 if it is empty, which leaves its field out.
inline flatbuffers::Offset<flatbuffers::String> WriteFlatText(flatbuffers::FlatBufferBuilder& builder,
                                                              const std::string& text) {
  return text.empty() ? 0 : builder.CreateString(text);
}

/// Returns an empty vector for an absent one.
template <class T> const flatbuffers::Vector<T>& FlatList(const flatbuffers::Vector<T>* list) {
  static const flatbuffers::uoffset_t length = 0;
  return list ? *list : *reinterpret_cast<const flatbuffers::Vector<T>*>(&length);
}

}  // namespace Engine
