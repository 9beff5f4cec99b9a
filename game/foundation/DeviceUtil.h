#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "runtime/math/Vec.h"

namespace rt {
class TextMesh;
class Object;
class Texture;
}   // namespace rt

/// Tools that reach the scene, files or the device.
namespace Common::Util {

std::string DataPath();         // of this player on a phone, else of the package
std::string AppContentPath();   // of the package; ends with "/"
/// A folder that other apps may read.
std::string GetAndroidPublicPath(std::string_view folder);

/// Makes missing folders. False, with the reason in the log, when it cannot be written.
bool SaveImage(const std::string& path, std::span<const std::byte> imageBytes);
using ImageLoaded = std::function<void(bool ok, std::string bytes, std::shared_ptr<rt::Texture> texture)>;
/// PNG or JPG. No call at all when there is no such file.
void LoadImageFromPersistentDataPath(const std::string& path, const ImageLoaded& OnCompleted);
/// The pack of this name has been loaded on this device before. Loads nothing.
bool IsAssetsReady(std::string_view name);

/// Sum of the local places from `node` up to, not including, `root`.
rt::Vec2 CalculateRelativePosition(const rt::Object& root, const rt::Object& node);
/// The child at this place; a missing one is copied from `tmplate`, or from the first child without one.
rt::Object& getListItem(rt::Object& list, int idx, const rt::Object* tmplate);
/// Something other than `target` stands between the two points.
bool HasOcclusion(rt::Vec3 startPos, rt::Vec3 endPos, const rt::Object& target);
/// Shrinks a label that stands in the world, centimetre by centimetre, until it is narrow enough. Metres.
void LimitTextMesh(rt::TextMesh& textMesh, float maxWidth, float minSize);
float GetScreenDiagonal();   // inches

void OpenURL(std::string_view url);
/// The store's page, or `backup` where there is no store.
void OpenGooglePlayUrl(std::string_view url, std::string_view backup);

}   // namespace Common::Util
