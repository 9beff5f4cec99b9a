#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/math/Vec.h"
#include "runtime/scene/Asset.h"

namespace rt {

class Texture;

/// Widths of the four edges that a sliced picture never stretches, in pixels of the sprite.
struct SpriteBorder {
    float left = 0, bottom = 0, right = 0, top = 0;
    bool operator==(const SpriteBorder&) const = default;
};

/// A picture for the UI and for flat things in the scene: a part of an atlas, or a whole texture.
class Sprite : public Asset {
public:
    Sprite(std::string name, std::shared_ptr<Texture> texture, Rect area);

    const std::string& Name() const { return name; }
    void SetName(std::string value) { name = std::move(value); }
    /// False while its atlas is on its way; until then nothing is drawn.
    bool IsThere() const { return static_cast<bool>(texture); }
    /// Its atlas has arrived.
    void TakeOver(const Sprite& arrived);
    const std::shared_ptr<Texture>& Picture() const { return texture; }
    /// Pixels of the texture, from its lower left corner.
    const Rect& Area() const { return area; }
    Rect Uv() const;
    /// Size in canvas units.
    Vec2 Size() const { return {area.width / pixelsPerUnit, area.height / pixelsPerUnit}; }

    SpriteBorder border;
    Vec2 pivot{0.5f, 0.5f};   // share of the area
    float pixelsPerUnit = 1;
    /// Touch area: a convex shape in shares of the area. Empty = the whole rectangle.
    std::vector<Vec2> outline;

private:
    std::string name;
    std::shared_ptr<Texture> texture;
    Rect area;
};

/// Many sprites on one texture, found by exact name. Written by `contentc`.
class SpriteAtlas : public Asset {
public:
    /// Text: {"picture": "x.png", "isAlpha": false, "sprites": {"name": {"area": [x, y, w, h], "border": [l,
    /// b, r, t], ...}}}. Throws `rt::DataError`.
    static std::shared_ptr<SpriteAtlas> Read(std::string_view text, const std::string& file,
                                             std::shared_ptr<Texture> texture);

    /// Asked for an atlas that is not there, by its name without folder and ending. The answer may come
    /// seconds later; all sprites that wait for it then show.
    using Answer = std::function<void(const std::shared_ptr<SpriteAtlas>&)>;
    static void SetLateHandler(std::function<void(const std::string& tag, Answer answer)> handler);

    /// None is an answer that the game knows how to take. Whoever holds a sprite holds its atlas.
    std::shared_ptr<Sprite> Find(std::string_view name);
    const std::map<std::string, Sprite, std::less<>>& Sprites() const { return sprites; }
    size_t Bytes() const override;

private:
    std::map<std::string, Sprite, std::less<>> sprites;
};

/// Lets assets find atlases, sprites inside them ("X.spriteatlas#name") and whole pictures as sprites.
void AddSpriteLoaders();

}   // namespace rt
