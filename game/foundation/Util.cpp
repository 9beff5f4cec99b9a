#include "game/foundation/Util.h"

#include <openssl/evp.h>
#include <zlib.h>

#include <charconv>
#include <fstream>
#include <memory>
#include <numeric>

#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/core/Log.h"
#include "runtime/core/Random.h"

namespace Common::Util {
namespace {

const unsigned char* Raw(std::span<const std::byte> data) {
    return reinterpret_cast<const unsigned char*>(data.data());
}
unsigned char* Raw(Bytes& data) {
    return reinterpret_cast<unsigned char*>(data.data());
}

constexpr size_t AesBlock = 16;

Bytes RunAes(std::span<const std::byte> data, std::string_view deviceID, bool encrypt) {
    const Bytes key = GenerateKeyFromDeviceID(deviceID, 16);
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                                 EVP_CIPHER_CTX_free);
    Bytes result(data.size() + AesBlock);
    int length = 0, rest = 0;
    const bool good =
        EVP_CipherInit_ex(cipher.get(), EVP_aes_128_ecb(), nullptr, Raw(key), nullptr, encrypt) &&
        EVP_CipherUpdate(cipher.get(), Raw(result), &length, Raw(data), static_cast<int>(data.size())) &&
        EVP_CipherFinal_ex(cipher.get(), Raw(result) + length, &rest);
    if (!good) throw rt::Error("Data of another device, or damaged");
    result.resize(length + rest);
    return result;
}

}   // namespace

uint32_t VersionStrToNum(std::string_view vstr) {
    uint32_t number = 0;
    for (uint32_t weight = 10000;; weight /= 100) {
        const std::string_view part = vstr.substr(0, vstr.find('.'));
        uint32_t value = 0;
        const auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), value);
        if (error != std::errc() || end != part.data() + part.size()) return 0;
        number += value * weight;
        if (part.size() == vstr.size()) return number;
        vstr.remove_prefix(part.size() + 1);
    }
}

std::string VersionNumToStr(uint32_t v) {
    return rt::Format("{0}.{1}.{2}", v / 10000, v % 10000 / 100, v % 100);
}

std::string Md5file(const std::string& filePath) {
    std::ifstream file(filePath, std::ios::binary);
    if (!file) throw rt::Error("md5file() fail, error:" + filePath + " cannot be read");
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> digest(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    EVP_DigestInit_ex(digest.get(), EVP_md5(), nullptr);
    char part[16384];
    while (file.read(part, sizeof part), file.gcount() > 0)
        EVP_DigestUpdate(digest.get(), part, static_cast<size_t>(file.gcount()));
    if (file.bad()) throw rt::Error("md5file() fail, error:" + filePath + " broke off while reading");
    unsigned char sum[16];
    EVP_DigestFinal_ex(digest.get(), sum, nullptr);
    std::string text;
    for (unsigned char byte : sum) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

Bytes GZipCompress(std::span<const std::byte> data) {
    constexpr int gzipHeader = 16;
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, MAX_WBITS + gzipHeader, 8,
                     Z_DEFAULT_STRATEGY) != Z_OK)
        throw rt::Error("gzip: out of memory");
    Bytes result(deflateBound(&stream, data.size()));
    stream.next_in = const_cast<unsigned char*>(Raw(data));
    stream.avail_in = static_cast<uInt>(data.size());
    stream.next_out = Raw(result);
    stream.avail_out = static_cast<uInt>(result.size());
    deflate(&stream, Z_FINISH);   // one call is enough: the result has room for the worst case
    result.resize(stream.total_out);
    deflateEnd(&stream);
    return result;
}

Bytes GenerateKeyFromDeviceID(std::string_view deviceID, size_t keySize) {
    Bytes key(EVP_MAX_MD_SIZE);
    unsigned length = 0;
    EVP_Digest(deviceID.data(), deviceID.size(), Raw(key), &length, EVP_sha256(), nullptr);
    key.resize(std::min<size_t>(keySize, length));
    return key;
}

Bytes SimpleEncrypt(std::span<const std::byte> data, std::string_view deviceID) {
    return RunAes(data, deviceID, true);
}

Bytes SimpleDecrypt(std::span<const std::byte> encryptedData, std::string_view deviceID) {
    return RunAes(encryptedData, deviceID, false);
}

int RandomGet(int sceneId, int length) {
    if (length < 1) {
        rt::Log::Error("RandomGet: scene {0} picks from {1} entries", sceneId, length);
        return 0;
    }
    return static_cast<int>(static_cast<uint32_t>(sceneId) * 103u) % length;
}

int RandomGetTwo(int num1, int num2) {
    return rt::Random::Shared().Int(0, 2) == 0 ? num1 : num2;
}

int GetRandomElement(std::span<const int> array, std::span<const int> weights) {
    RT_ASSERT(!array.empty());
    if (array.size() != weights.size()) return array[0];
    int left = rt::Random::Shared().Int(0, std::accumulate(weights.begin(), weights.end(), 0));
    for (size_t i = 0; i < array.size(); ++i) {
        if (weights[i] > left) return array[i];
        left -= weights[i];
    }
    return array.back();
}

bool LineIntersection(rt::Vec2 p0, rt::Vec2 p1, rt::Vec2 p2, rt::Vec2 p3, rt::Vec2& intersection) {
    const auto cross = [](rt::Vec2 a, rt::Vec2 b) { return a.x * b.y - a.y * b.x; };
    const float d = cross(p1 - p0, p3 - p2);
    if (d == 0) {
        intersection = {};
        return false;
    }
    intersection = p0 + (p1 - p0) * (cross(p3 - p2, p0 - p2) / d);
    return true;
}

}   // namespace Common::Util
