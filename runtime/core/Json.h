#pragma once

#include <string>
#include <string_view>

#include "runtime/scene/Fields.h"

namespace rt {

// Records from and to JSON texts. A record lists its fields in `static void Describe(rt::Fields<R>&)`.
// Names match by case, unknown keys are ignored, missing ones keep their value; maps may have integer keys.
// Code that walks through a free-form text uses <nlohmann/json.hpp>, in .cpp files only.

namespace detail {
void ReadJson(std::string_view text, void* value, const ValueType& type, std::string_view file);
std::string WriteJson(const void* value, const ValueType& type, bool indented);
}   // namespace detail

/// Throws `rt::DataError`, and leaves the value as it was, when the text is broken or a field has another
/// kind. `file` is for the message.
template <class T>
void FromJson(std::string_view text, T& value, std::string_view file = "text") {
    T read = value;
    detail::ReadJson(text, &read, TypeOf<T>(), file);
    value = std::move(read);
}
template <class T>
std::string ToJson(const T& value, bool indented = false) {
    return detail::WriteJson(&value, TypeOf<T>(), indented);
}

}   // namespace rt
