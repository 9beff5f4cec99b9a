#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "runtime/math/Vec.h"

/// Small tools without state. `Csv.h` and `Colors.h` hold more of them.
namespace Common::Util {

// Bytes travel as std::string.

// Versions: "1.2.3" is 10203. Parts above 99 do not survive the way back.
uint32_t VersionStrToNum(std::string_view vstr);   // 0 for text that is no version
std::string VersionNumToStr(uint32_t v);

/// 32 hexadecimal characters. Throws `rt::Error` when the file cannot be read.
std::string Md5file(const std::string& filePath);
std::string GZipCompress(std::string_view data);

/// The first `keySize` bytes of the id's SHA-256.
std::string GenerateKeyFromDeviceID(std::string_view deviceID, size_t keySize);
/// Ties a copy to this device; it hides nothing from anybody who knows the device id.
std::string SimpleEncrypt(std::string_view data, std::string_view deviceID);
/// Throws `rt::Error` for data of another device.
std::string SimpleDecrypt(std::string_view encryptedData, std::string_view deviceID);

/// The same scene always picks the same entry of a list. A negative result counts as 0 for its callers.
int RandomGet(int sceneId, int length);
int RandomGetTwo(int num1, int num2);

/// Where the endless lines p0-p1 and p2-p3 cross. False for parallel ones.
bool LineIntersection(rt::Vec2 p0, rt::Vec2 p1, rt::Vec2 p2, rt::Vec2 p3, rt::Vec2& intersection);

}   // namespace Common::Util
