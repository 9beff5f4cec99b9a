/*
 * Turns atlas descriptions and picture files into sprites for the asset loaders. A path with a #
 * names one sprite inside an atlas; any other path is read as a picture that becomes one sprite.
 * If a handler for late atlases is set and the atlas is not in the content, the caller gets an
 * empty sprite at once, and the handler's answer later fills that same object. A sprite found in a
 * loaded atlas shares ownership with it, so the atlas lives as long as the sprite is held.
 */
#include "runtime/ui/Sprite.h"

#include <nlohmann/json.hpp>

#include "runtime/assets/Bundle.h"
#include "runtime/core/Error.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/ScreenPictures.h"
#include "runtime/draw/Texture.h"

namespace rt {

Sprite::Sprite(std::string name, std::shared_ptr<Texture> texture, Rect area)
    : name(std::move(name)), texture(std::move(texture)), area(area) {}

// An area of {64, 0, 32, 32} on a texture of 128 x 64 gives {0.5, 0, 0.25, 0.5}. Without a texture
// there is no size to divide by, so the full square is returned.
Rect Sprite::Uv() const {
    if (!texture) return {0, 0, 1, 1};
    const float w = static_cast<float>(texture->Width()), h = static_cast<float>(texture->Height());
    return {area.x / w, area.y / h, area.width / w, area.height / h};
}

// Copies everything but the name into the waiting object, so pointers handed out earlier show the
// picture. A new member of Sprite has to be copied here too.
void Sprite::TakeOver(const Sprite& arrived) {
    texture = arrived.texture;
    area = arrived.area;
    border = arrived.border;
    pivot = arrived.pivot;
    pixelsPerUnit = arrived.pixelsPerUnit;
    outline = arrived.outline;
}

namespace {

struct LateAtlases {
    std::function<void(const std::string&, SpriteAtlas::Answer)> handler;
};
Static<LateAtlases> late;

// Only the area is required: without it at() throws, and SpriteAtlas::Read turns that into a
// DataError. The other fields keep their defaults when absent.
Sprite ReadSprite(const std::string& name, const nlohmann::json& entry,
                  const std::shared_ptr<Texture>& texture) {
    const auto area = entry.at("area").get<std::array<float, 4>>();
    Sprite sprite(name, texture, Rect{area[0], area[1], area[2], area[3]});
    if (entry.contains("border")) {
        const auto border = entry["border"].get<std::array<float, 4>>();
        sprite.border = {border[0], border[1], border[2], border[3]};
    }
    if (entry.contains("pivot")) {
        const auto pivot = entry["pivot"].get<std::array<float, 2>>();
        sprite.pivot = {pivot[0], pivot[1]};
    }
    sprite.pixelsPerUnit = entry.value("pixelsPerUnit", 1.f);
    if (entry.contains("outline"))
        for (const auto& corner : entry["outline"].get<std::vector<std::array<float, 2>>>())
            sprite.outline.push_back({corner[0], corner[1]});
    return sprite;
}

}   // namespace

std::shared_ptr<SpriteAtlas> SpriteAtlas::Read(std::string_view text, const std::string& file,
                                               std::shared_ptr<Texture> texture) {
    try {
        const auto json = nlohmann::json::parse(text);
        auto atlas = std::make_shared<SpriteAtlas>();
        for (const auto& [name, entry] : json.at("sprites").items())
            atlas->sprites.emplace(name, ReadSprite(name, entry, texture));
        return atlas;
    } catch (const nlohmann::json::exception& error) {
        throw DataError(file, error.what());
    }
}

std::shared_ptr<Sprite> SpriteAtlas::Find(std::string_view name) {
    const auto found = sprites.find(name);
    // Counts as an owner of the atlas but points at the map's entry, whose address stays the same
    // when others are added. This needs an atlas held by a shared_ptr, as Read makes it.
    return found == sprites.end() ? nullptr : std::shared_ptr<Sprite>(shared_from_this(), &found->second);
}

// All sprites share one texture, so the first one stands for all. Counts four bytes a pixel
// whatever the format: 1024 x 512 gives 2097152.
size_t SpriteAtlas::Bytes() const {
    if (sprites.empty()) return 0;
    const Texture& texture = *sprites.begin()->second.Picture();
    return size_t(texture.Width()) * texture.Height() * 4;
}

namespace {

/// A grey picture can be the alpha of a white one.
Image AsAlpha(const Image& grey) {
    Image alpha(grey.width, grey.height, PixelFormat::Single);
    const auto channels = static_cast<size_t>(grey.Channels());
    // Takes the first channel of each pixel: with 3 channels, pixel 2 reads byte 6.
    for (size_t i = 0; i < alpha.pixels.size(); ++i) alpha.pixels[i] = grey.pixels[i * channels];
    return alpha;
}

Image LoadPicture(const std::string& path) {
    const std::string bytes = ReadContentText(path);
    auto image = DecodeImage(std::as_bytes(std::span(bytes)), path);
    if (!image) throw DataError(path, "no picture");
    return std::move(*image);
}

std::shared_ptr<SpriteAtlas> LoadAtlas(const std::string& path) {
    const std::string text = ReadContentText(path);
    const auto json = nlohmann::json::parse(text);
    if (auto half = ScreenPictures::ReadHalf(json.at("picture"), true))
        return SpriteAtlas::Read(text, path, std::move(half));
    Image picture = LoadPicture(json.at("picture"));
    if (json.value("isAlpha", false)) picture = AsAlpha(picture);
    return SpriteAtlas::Read(text, path,
                             std::make_shared<Texture>(std::move(picture), TextureOptions{.mips = true}));
}

/// Stands for a sprite until its atlas comes.
std::shared_ptr<Sprite> WaitForSprite(const std::string& atlasPath, const std::string& name) {
    auto waiting = std::make_shared<Sprite>(name, nullptr, Rect{});
    const size_t start = atlasPath.rfind('/') + 1;   // npos + 1 = 0
    // In ui/Icons.spriteatlas the name starts at 3 and the dot is at 8, so the tag is Icons.
    const std::string tag = atlasPath.substr(start, atlasPath.rfind('.') - start);
    // The handler may keep this for long, so it holds the sprite weakly: once nobody holds the
    // sprite, the answer does nothing. No atlas, or one without the name, leaves the sprite empty.
    late->handler(tag, [weak = std::weak_ptr(waiting), name](const std::shared_ptr<SpriteAtlas>& atlas) {
        const auto sprite = weak.lock();
        const auto arrived = atlas ? atlas->Find(name) : nullptr;
        if (sprite && arrived) sprite->TakeOver(*arrived);
    });
    return waiting;
}

std::shared_ptr<Sprite> LoadSprite(const std::string& path) {
    const size_t mark = path.find('#');
    if (mark != std::string::npos) {
        const std::string atlasPath = path.substr(0, mark), name = path.substr(mark + 1);
        if (late->handler && !Content::Has(atlasPath)) return WaitForSprite(atlasPath, name);
        const auto atlas = Assets::Load<SpriteAtlas>(atlasPath);
        return atlas ? atlas->Find(name) : nullptr;
    }
    auto texture = ScreenPictures::ReadHalf(path, false);   // a scene's art, seen at about its size
    if (!texture) texture = Texture::Read(path);
    if (!texture) throw DataError(path, "no picture");
    // Measured before the call below, which moves the texture away.
    const Rect whole{0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
    return std::make_shared<Sprite>(path, std::move(texture), whole);
}

}   // namespace

void SpriteAtlas::SetLateHandler(std::function<void(const std::string&, Answer)> handler) {
    late->handler = std::move(handler);
}

void AddSpriteLoaders() {
    Assets::AddLoader<SpriteAtlas>(&LoadAtlas);
    Assets::AddLoader<Sprite>(&LoadSprite);
}

}   // namespace rt
