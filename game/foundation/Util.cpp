/*
 * Converts versions, hashes and packs bytes, encrypts data with a key made from the device id, and
 * offers small picks and geometry. Apart from RandomGetTwo, which draws from the shared generator,
 * and Md5file, which reads a file, a result depends on the arguments alone. Both directions of the
 * encryption go through RunAes and differ only in a flag, so key, cipher and padding agree.
 */
#include "game/foundation/Util.h"

#include <openssl/evp.h>

#include <charconv>
#include <fstream>
#include <memory>
#include <sstream>

#include "runtime/core/Digest.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/core/Log.h"
#include "runtime/core/Random.h"

namespace Common::Util {
namespace {

constexpr size_t AesBlock = 16;

std::string RunAes(std::string_view data, std::string_view deviceID, bool encrypt) {
    const auto raw = [](const char* bytes) { return reinterpret_cast<const unsigned char*>(bytes); };
    const std::string key = GenerateKeyFromDeviceID(deviceID, 16);
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                                 EVP_CIPHER_CTX_free);
    // Encrypted data can outgrow its input by up to a block, as padding is added even to full
    // blocks: 16 bytes become 32, and so do 20. The real length is known only after the last step.
    std::string result(data.size() + AesBlock, '\0');
    auto* out = reinterpret_cast<unsigned char*>(result.data());
    int length = 0, rest = 0;
    const bool good =
        EVP_CipherInit_ex(cipher.get(), EVP_aes_128_ecb(), nullptr, raw(key.data()), nullptr, encrypt) &&
        EVP_CipherUpdate(cipher.get(), out, &length, raw(data.data()), static_cast<int>(data.size())) &&
        EVP_CipherFinal_ex(cipher.get(), out + length, &rest);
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
    std::ostringstream content;
    // An empty file throws too, since copying no characters sets the stream's fail bit.
    if (!file || !(content << file.rdbuf()))
        throw rt::Error("md5file() fail, error:" + filePath + " cannot be read");
    return rt::Md5Hex(content.view());
}

std::string GZipCompress(std::string_view data) {
    return rt::Gzip(data);
}

std::string GenerateKeyFromDeviceID(std::string_view deviceID, size_t keySize) {
    return rt::Sha256(deviceID).substr(0, keySize);
}

std::string SimpleEncrypt(std::string_view data, std::string_view deviceID) {
    return RunAes(data, deviceID, true);
}
std::string SimpleDecrypt(std::string_view encryptedData, std::string_view deviceID) {
    return RunAes(encryptedData, deviceID, false);
}

int RandomGet(int sceneId, int length) {
    if (length < 1) {
        rt::Log::Error("RandomGet: scene {0} picks from {1} entries", sceneId, length);
        return 0;
    }
    // Multiplying unsigned lets large ids wrap without undefined behaviour. Scene 7 with 5 entries
    // gives 721 % 5 = 1; scene -1 gives -103 % 5 = -3, as % keeps the sign.
    return static_cast<int>(static_cast<uint32_t>(sceneId) * 103u) % length;
}

int RandomGetTwo(int num1, int num2) {
    return rt::Random::Shared().Int(0, 2) == 0 ? num1 : num2;
}

bool LineIntersection(rt::Vec2 p0, rt::Vec2 p1, rt::Vec2 p2, rt::Vec2 p3, rt::Vec2& intersection) {
    const auto cross = [](rt::Vec2 a, rt::Vec2 b) { return a.x * b.y - a.y * b.x; };
    const float d = cross(p1 - p0, p3 - p2);
    if (d == 0) {
        intersection = {};
        return false;
    }
    // The factor tells how far along p0-p1 the crossing lies, and it may fall outside 0 to 1. For
    // (0,0)-(2,0) and (1,-1)-(1,1), d is 4 and the factor 2 / 4, which gives (1,0).
    intersection = p0 + (p1 - p0) * (cross(p3 - p2, p0 - p2) / d);
    return true;
}

}   // namespace Common::Util
