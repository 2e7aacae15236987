#pragma once
#include "engine/data/Json.h"
#include "engine/scene/MethodTable.h"

namespace Engine {

/// What a text in JSON holds, as an argument for calls. It may also be a described field.
void ReadJson(const Json& from, CallValue& to);

/// Vectors become lists of numbers. Throws a CallError for what has no text: records, objects, callbacks.
void WriteArgument(JsonWriter& to, const CallValue& value);
/// Only for arguments, not for all that converts to one.
template <std::same_as<CallValue> T> void WriteJson(JsonWriter& to, const T& value) { WriteArgument(to, value); }

}  // namespace Engine
