/*
 * Hashes bytes, turns them into text forms and back, and packs and unpacks gzip, with OpenSSL and
 * zlib doing the hard parts. The functions share no state and can be called in any order; binary
 * results travel in strings and may hold zero bytes. Failures take two ways: a library call that
 * fails while hashing, packing or drawing random bytes throws, while Base64 or gzip input that
 * cannot be read gives an empty optional. Percent decoding has no failure and copies what it
 * cannot decode.
 */
#include "runtime/core/Digest.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <zlib.h>

#include <array>

#include "runtime/core/Error.h"

namespace {

const unsigned char* Bytes(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}
unsigned char* Bytes(std::string& text) {
    return reinterpret_cast<unsigned char*>(text.data());
}

// The buffer starts at the longest digest OpenSSL can make and is cut to the length it reports: 16
// bytes for MD5, 32 for SHA-256.
std::string Digest(std::string_view bytes, const EVP_MD* kind) {
    std::string digest(EVP_MAX_MD_SIZE, '\0');
    unsigned length = 0;
    RT_ASSERT(EVP_Digest(bytes.data(), bytes.size(), Bytes(digest), &length, kind, nullptr));
    digest.resize(length);
    return digest;
}

constexpr std::string_view base64Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

// Packing and unpacking must both ask for the gzip wrapper, or one could not read what the other
// wrote.
constexpr int gzipWindow = 15 + 16;   // largest window, gzip header

// Gives -1 for anything but a hex digit. Setting bit 0x20 folds upper case into lower: 'A' (0x41)
// becomes 'a' (0x61) and counts as 10.
int HexDigit(char letter) {
    if (letter >= '0' && letter <= '9') return letter - '0';
    const char lower = static_cast<char>(letter | 0x20);
    return lower >= 'a' && lower <= 'f' ? lower - 'a' + 10 : -1;
}

}   // namespace

namespace rt {

std::string StretchPassword(std::string_view password, std::string_view salt) {
    // The count is part of the result: after a change the same password and salt give other bytes,
    // and digests kept from before no longer match.
    constexpr int rounds = 600'000;
    std::string digest(32, 0);
    if (!PKCS5_PBKDF2_HMAC(password.data(), int(password.size()),
                           reinterpret_cast<const unsigned char*>(salt.data()), int(salt.size()), rounds,
                           EVP_sha256(), int(digest.size()), reinterpret_cast<unsigned char*>(digest.data())))
        throw Error("a password could not be hashed");
    return digest;
}

std::string ToHex(std::string_view bytes) {
    std::string text;
    for (const unsigned char byte : bytes) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

std::string Md5Hex(std::string_view bytes) {
    return ToHex(Digest(bytes, EVP_md5()));
}
std::string Sha256(std::string_view bytes) {
    return Digest(bytes, EVP_sha256());
}
std::string Sha256Hex(std::string_view bytes) {
    return ToHex(Sha256(bytes));
}

std::string ToBase64(std::string_view bytes) {
    std::string text;
    // Three bytes make four letters of six bits. Missing bytes count as zero, and a part of n
    // bytes fills n + 1 letters before '=' takes over: "M" (0x4D) gives 19, 16 and two fillers, so
    // "TQ==".
    for (size_t place = 0; place < bytes.size(); place += 3) {
        const std::string_view part = bytes.substr(place, 3);
        uint32_t bits = 0;
        for (size_t byte = 0; byte < 3; ++byte)
            bits = bits << 8 | (byte < part.size() ? static_cast<unsigned char>(part[byte]) : 0u);
        for (size_t letter = 0; letter < 4; ++letter)
            text += letter <= part.size() ? base64Letters[bits >> (18 - 6 * letter) & 63] : '=';
    }
    return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
    std::string bytes;
    uint32_t bits = 0;
    int count = 0, padding = 0;
    for (const char letter : text) {
        if (letter == '\n' || letter == '\r' || letter == ' ') continue;
        const size_t value = letter == '=' ? 0 : base64Letters.find(letter);
        // Once a '=' has come only more of them may follow, so padding can stand at the end alone.
        if (value == std::string_view::npos || (padding && letter != '=')) return {};
        padding += letter == '=';
        bits = bits << 6 | static_cast<uint32_t>(value);
        // Nothing clears `bits` between groups: four letters push in 24 fresh bits, and only those
        // are read below.
        if (++count % 4) continue;
        for (int shift = 16; shift >= 0; shift -= 8) bytes += static_cast<char>(bits >> shift);
    }
    // Padding was decoded as zero bits, so its bytes are cut off here: "TQ==" first gives three
    // bytes, then keeps one. Empty text passes and gives empty bytes.
    if (count % 4 || padding > 2) return {};
    bytes.resize(bytes.size() - static_cast<size_t>(padding));
    return bytes;
}

std::string PercentEncode(std::string_view text) {
    std::string result;
    for (const char letter : text) {
        const bool plain = (letter >= '0' && letter <= '9') || (letter >= 'A' && letter <= 'Z') ||
                           (letter >= 'a' && letter <= 'z') ||
                           std::string_view("-_.~").find(letter) != std::string_view::npos;
        if (plain) {
            result += letter;
            continue;
        }
        // Unsigned, so that a byte above 127 gives an index from 0 to 15 below and not a negative
        // one.
        const auto byte = static_cast<unsigned char>(letter);
        result += '%';
        result += "0123456789ABCDEF"[byte >> 4];
        result += "0123456789ABCDEF"[byte & 15];
    }
    return result;
}

std::string PercentDecode(std::string_view text) {
    std::string result;
    for (size_t place = 0; place < text.size(); ++place) {
        // A '%' without two hex digits behind it is copied as it is, also at the end of the text.
        // "%41" gives 4 << 4 | 1 = 65, the letter 'A'; '+' stays a plus.
        const bool coded = text[place] == '%' && place + 2 < text.size() && HexDigit(text[place + 1]) >= 0 &&
                           HexDigit(text[place + 2]) >= 0;
        if (!coded) {
            result += text[place];
            continue;
        }
        result += static_cast<char>(HexDigit(text[place + 1]) << 4 | HexDigit(text[place + 2]));
        place += 2;
    }
    return result;
}

std::string Gzip(std::string_view bytes) {
    z_stream stream{};
    RT_ASSERT(deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, gzipWindow, 8, Z_DEFAULT_STRATEGY) ==
              Z_OK);
    // The bound covers the worst case, so one call with Z_FINISH can write the whole stream and no
    // loop is needed.
    std::string result(deflateBound(&stream, bytes.size()), '\0');
    stream.next_in = const_cast<Bytef*>(Bytes(bytes));
    stream.avail_in = static_cast<uInt>(bytes.size());
    stream.next_out = Bytes(result);
    stream.avail_out = static_cast<uInt>(result.size());
    const int ended = deflate(&stream, Z_FINISH);
    result.resize(stream.total_out);
    deflateEnd(&stream);
    // Checked only after deflateEnd, since a throw before it would leak zlib's memory.
    RT_ASSERT(ended == Z_STREAM_END);
    return result;
}

std::optional<std::string> Gunzip(std::string_view bytes, size_t limit) {
    z_stream stream{};
    if (inflateInit2(&stream, gzipWindow) != Z_OK) return {};
    stream.next_in = const_cast<Bytef*>(Bytes(bytes));
    stream.avail_in = static_cast<uInt>(bytes.size());
    std::string result;
    std::array<unsigned char, 1 << 16> part;
    int state = Z_OK;
    // The limit is tested between parts, so `result` outgrows it by at most one part of 64 KiB.
    // Input that is cut short ends the loop too: with nothing left to read, inflate reports a
    // state other than Z_OK.
    while (state == Z_OK && result.size() <= limit) {
        stream.next_out = part.data();
        stream.avail_out = part.size();
        state = inflate(&stream, Z_NO_FLUSH);
        result.append(reinterpret_cast<const char*>(part.data()), part.size() - stream.avail_out);
    }
    inflateEnd(&stream);
    if (state != Z_STREAM_END || result.size() > limit) return {};
    return result;
}

std::string SecretBytes(size_t count) {
    std::string bytes(count, '\0');
    // Throws when the system gives no random bytes; otherwise the caller would get a key of zeros.
    RT_ASSERT(RAND_bytes(Bytes(bytes), static_cast<int>(count)) == 1);
    return bytes;
}

bool IsSameSecret(std::string_view one, std::string_view other) {
    // The sizes come first because CRYPTO_memcmp reads the same number of bytes from both sides.
    return one.size() == other.size() && CRYPTO_memcmp(one.data(), other.data(), one.size()) == 0;
}

}   // namespace rt
