#pragma once

#include <string>
#include <string_view>

/// Only whoever knows a server's word comes in. It stands in the line that friends copy. A login carries it
/// behind the device's id, a web request in its header `Authorization`: always in TLS, and never to another
/// host than the one that the line names.
namespace ServerWord {

constexpr size_t Digits = 32;

inline bool IsOne(std::string_view text) {
    return text.size() == Digits && text.find_first_not_of("0123456789abcdef") == text.npos;
}

constexpr std::string_view Scheme = "Bearer ";

inline std::string Header(std::string_view word) {
    return std::string(Scheme).append(word);
}
/// Empty when there is none.
inline std::string_view InHeader(std::string_view header) {
    return header.starts_with(Scheme) ? header.substr(Scheme.size()) : "";
}

}   // namespace ServerWord
