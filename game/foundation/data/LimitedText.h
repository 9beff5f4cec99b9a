#pragma once

#include <string>
#include <string_view>

/// Texts cut by how wide they look: most letters count 1, wide ones 2. Half of an emoji never stays.
namespace PZ::Utils {

enum class StringCheckType { ASCII = 1, GB, Unicode, UTF8 };

/// "" for a type that does not exist.
std::string GetLimitedLengthText(std::string_view text, StringCheckType checkType, int characterLimit);

/// Applied twice with the same key it gives the text back. Works on UTF-16 units.
std::u16string SimpleXor(std::u16string_view context, std::u16string_view key);

}   // namespace PZ::Utils
