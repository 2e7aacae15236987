#pragma once
#include "engine/data/Json.h"
#include "engine/scene/MethodTable.h"

namespace Engine {

/// Converts any JSON value to an argument for calls by name.
void ReadJson(const Json& from, CallValue& to);

/// Writes an argument as JSON, vectors as lists of numbers. Throws a CallError if it holds a record, object or
/// callback.
void WriteCallValue(JsonWriter& to, const CallValue& value);
/// A template, so that types that convert to CallValue don't use this overload.
template <std::same_as<CallValue> T> void WriteJson(JsonWriter& to, const T& value) { WriteCallValue(to, value); }

}  // namespace Engine
