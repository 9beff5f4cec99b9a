#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace rt {

// Bytes travel as std::string.

std::string Md5Hex(std::string_view bytes);
std::string Sha256(std::string_view bytes);   // 32 bytes
std::string Sha256Hex(std::string_view bytes);
/// PBKDF2 with SHA-256: 32 bytes that take a guesser long to make.
std::string StretchPassword(std::string_view password, std::string_view salt);
std::string ToHex(std::string_view bytes);

std::string ToBase64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);
/// Everything but letters, digits and "-_.~".
std::string PercentEncode(std::string_view text);
std::string PercentDecode(std::string_view text);

std::string Gzip(std::string_view bytes);
/// None when broken or above `limit` bytes: a small file can hold gigabytes.
std::optional<std::string> Gunzip(std::string_view bytes, size_t limit = 256u << 20);

/// From the system's source of chance, for keys and ids. `rt::Random` is for the game.
std::string SecretBytes(size_t count);
/// Takes as long wherever they differ, so that nobody can guess a secret digit by digit. Lengths are no
/// secret.
bool IsSameSecret(std::string_view one, std::string_view other);

}   // namespace rt
