/*
 * Connects game code to folders, image files, scene objects, physics and the phone through free
 * functions that keep no state between calls. Image loading reports through its callback before it
 * returns, while saving answers with a bool. The scene helpers work on the objects handed in and
 * change them directly.
 */
#include "game/foundation/DeviceUtil.h"

#include <filesystem>

#include "game/net/save/EasySave.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"
#include "runtime/device/Profile.h"
#include "runtime/draw/Texture.h"
#include "runtime/physics/Physics.h"
#include "runtime/scene/Object.h"
#include "runtime/services/Phone.h"
#include "runtime/text/TextMesh.h"

namespace Common::Util {

std::string DataPath() {
    return rt::Profile::Current().isMobile ? rt::Folders::Persistent() : rt::Folders::Data();
}

std::string AppContentPath() {
    return rt::Folders::Data() + "/";
}

std::string GetAndroidPublicPath(std::string_view folder) {
    // A folder name that is not a safe part becomes empty, and the path then ends in "public/".
    return rt::Format("{0}/public/{1}", rt::Folders::Persistent(),
                      rt::Files::IsSafePart(folder) ? folder : "");
}

bool SaveImage(const std::string& path, std::span<const std::byte> imageBytes) {
    const std::string folder = std::filesystem::path(path).parent_path();
    // This check only chooses the log line; the write below is tried either way.
    if (std::filesystem::exists(folder))
        rt::Log::Info("{0} does exist", folder);
    else
        rt::Log::Info("Creating now");
    // The backslashes are for the log; the file is written under the unchanged path.
    const std::string shown = rt::Replace(path, "/", "\\");
    if (!rt::Files::Write(path, {reinterpret_cast<const char*>(imageBytes.data()), imageBytes.size()})) {
        rt::Log::Warning("Failed To Save Data to: {0}", shown);
        return false;
    }
    rt::Log::Info("Saved Data to: {0}", shown);
    return true;
}

void LoadImageFromPersistentDataPath(const std::string& path, const ImageLoaded& OnCompleted) {
    if (!rt::Files::Exists(path)) return;
    auto bytes = rt::Files::Read(path);
    if (!bytes) return OnCompleted(false, {}, nullptr);
    // Decoding reads the bytes through a view, so they are moved to the callback only afterwards.
    // A file that can be read but not decoded gives false together with its bytes.
    auto image = rt::DecodeImage(std::as_bytes(std::span(*bytes)), path);
    const bool good = image.has_value();
    OnCompleted(good, std::move(*bytes), good ? std::make_shared<rt::Texture>(std::move(*image)) : nullptr);
}

bool IsAssetsReady(std::string_view name) {
    return EasySave::GetInt(name, 0) == 1;
}

rt::Vec2 CalculateRelativePosition(const rt::Object& root, const rt::Object& node) {
    rt::Vec2 sum;
    // Parents' rotation and scale are left out. A node at (10, 5) in a parent at (100, 20) below
    // root gives (110, 25). When root is not above node, the climb ends at the top of the tree.
    for (const rt::Object* step = &node; step && step != &root; step = step->Parent()) {
        const rt::Vec3 place = step->Place().LocalPosition();
        sum += {place.x, place.y};
    }
    return sum;
}

rt::Object& getListItem(rt::Object& list, int idx, const rt::Object* tmplate) {
    if (idx >= 0 && idx < list.ChildCount()) return list.Child(idx);
    // One call adds one copy however large idx is, so a list is filled by asking for 0, 1, 2 in
    // turn. Without tmplate the list must already have a child.
    rt::Object& item = (tmplate ? *tmplate : list.Child(0)).Copy(list);
    item.SetActive(true);
    return item;
}

bool HasOcclusion(rt::Vec3 startPos, rt::Vec3 endPos, const rt::Object& target) {
    const rt::Vec3 way = endPos - startPos;
    rt::RayHit nearest;
    const int hits = rt::Physics::RayCast({startPos, Normalized(way)}, Length(way), std::span(&nearest, 1));
    return hits > 0 && &nearest.Target() != &target;
}

void LimitTextMesh(rt::TextMesh& textMesh, float maxWidth, float minSize) {
    constexpr float step = 0.01f;
    // The label's width is multiplied by its world scale before it is compared with maxWidth. Only
    // the font size changes in the loop, so one reading of the scale is enough.
    const float scale = textMesh.Place().LossyScale().x;
    while (textMesh.Size().x * scale > maxWidth && textMesh.size > minSize) textMesh.size -= step;
}

float GetScreenDiagonal() {
    const rt::Profile& profile = rt::Profile::Current();
    // A screen of 1080 by 1920 pixels has a diagonal of about 2203 pixels, which at 440 dpi makes
    // 5.0 inches.
    return Length(rt::Vec2{float(profile.screenWidth), float(profile.screenHeight)}) / profile.dpi;
}

void OpenURL(std::string_view url) {
    rt::Phone::OpenAddress(url);
}

void OpenGooglePlayUrl(std::string_view, std::string_view backup) {
    rt::Phone::OpenAddress(backup);
}

}   // namespace Common::Util
