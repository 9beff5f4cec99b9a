#pragma once

#include <cstddef>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// For the sources of the save's views only: most of their members are one field with the same rule.

/// `Name()` and `SetName(value)` on one field of `Data()`.
#define SAVED_NUMBER(View, Type, Name, field) \
    Type View::Name() {                       \
        return Data().field();                \
    }                                         \
    void View::Set##Name(Type value) {        \
        MarkDirty(value == Data().field());   \
        Data().set_##field(value);            \
    }

/// Texts from tables, the system or the keyboard enter a message whole.
#define SAVED_TEXT(View, Name, field)              \
    std::string View::Name() {                     \
        return Data().field();                     \
    }                                              \
    void View::Set##Name(std::string_view value) { \
        MarkDirty(value == Data().field());        \
        Data().set_##field(rt::ValidUtf8(value));  \
    }

/// The getter gives a copy. It is constant, so that an assignment into it does not compile.
#define SAVED_LIST(View, Type, Name, field)                             \
    const std::vector<Type> View::Name() {                              \
        return {Data().field().begin(), Data().field().end()};          \
    }                                                                   \
    void View::Set##Name(std::span<const Type> values) {                \
        MarkDirty(false);                                               \
        Data().mutable_##field()->Assign(values.begin(), values.end()); \
    }

/// Fills a list of slots up with its defaults. True when something was missing.
template <class List, class Defaults>
bool FillSlots(List& slots, const Defaults& defaults) {
    const bool wasShort = slots.size() < static_cast<int>(defaults.size());
    while (slots.size() < static_cast<int>(defaults.size()))
        slots.Add(defaults[static_cast<size_t>(slots.size())]);
    return wasShort;
}
