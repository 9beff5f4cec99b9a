#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "runtime/core/Json.h"

/// Lists as JSON texts. A list alone is no text of its own, so it travels as `{"Items": [...]}`.
namespace Common::JsonUtil {

template <class T>
struct Wrapper {
    std::vector<T> Items;

    static void Describe(rt::Fields<Wrapper>& saved) { saved("Items", &Wrapper::Items); }
};

/// Throws `rt::DataError` for a broken text.
template <class T>
std::vector<T> FromJson(std::string_view json) {
    Wrapper<T> wrapper;
    rt::FromJson(json, wrapper);
    return std::move(wrapper.Items);
}

template <class T>
std::string ToJson(std::vector<T> array, bool prettyPrint = false) {
    return rt::ToJson(Wrapper<T>{std::move(array)}, prettyPrint);
}

}   // namespace Common::JsonUtil
