/*
 * Hands out half-size pictures while the window is narrow and turns them into the whole ones once
 * it is wider. ReadHalf notes each texture with the path of its whole picture, and FollowWindow,
 * run at the layout step, works that list off. It changes the texture itself, so those who share
 * it need no new pointer.
 */
#include "runtime/draw/ScreenPictures.h"

#include <utility>
#include <vector>

#include "runtime/assets/Bundle.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Screen.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Frame.h"

namespace rt {
namespace {

constexpr int widestForHalves = 640;   // pixels

struct Halves {
    Halves() {
        Frame::On(Step::Layout, [this] { FollowWindow(); });
    }

    /// One in a frame.
    void FollowWindow() {
        // Textures that nobody uses any more go first: no file is read for them, and the lock
        // below finds a living one.
        std::erase_if(held, [](const auto& half) { return half.first.expired(); });
        if (held.empty() || ScreenPictures::HalvesSuffice()) return;
        const auto [texture, path] = std::move(held.back());
        // Taken off the list before the file is read, so a picture that can't be decoded stays a
        // half and isn't tried again in every frame.
        held.pop_back();
        const std::string file = ReadContentText(path);
        if (auto whole = DecodeImage(std::as_bytes(std::span(file)), path))
            texture.lock()->SetImage(std::move(*whole));
    }

    std::vector<std::pair<std::weak_ptr<Texture>, std::string>> held;
};
Static<Halves> halves;

}   // namespace

bool ScreenPictures::HalvesSuffice() {
    return !Gpu::Current() || Screen::Current().column.width <= widestForHalves;
}

std::string ScreenPictures::HalfOf(const std::string& path) {
    return path.substr(0, path.rfind('.')) + ".half.png";
}

std::shared_ptr<Texture> ScreenPictures::ReadHalf(const std::string& path, bool mips) {
    if (!path.ends_with(".png") || !HalvesSuffice() || !Content::Has(HalfOf(path))) return nullptr;
    auto texture = Texture::Read(HalfOf(path) + (mips ? "?half,mips" : "?half"));
    if (texture) halves->held.emplace_back(texture, path);
    return texture;
}

}   // namespace rt
