/*
 * Builds and paints the surroundings of the pitch: walls, upper tier edge, boards, an optional
 * banner and the beams in the sky. Helpers turn the four sides of StandForm.h into meshes and the
 * words of the look into images; SetLook renews whatever depends on the look, and Draw only
 * paints. Nothing here tests or writes depth in the wall material, so the order of calls in Draw
 * alone decides what covers what.
 */
#include "game/stadium/Stand.h"

#include <algorithm>
#include <cmath>

#include "game/stadium/StandForm.h"
#include "runtime/draw/Material.h"
#include "runtime/text/TextDraw.h"

using rt::Vec2;
using rt::Vec3;
using namespace stand;

namespace {

// Appends one upright quad. `from` and `to` are metres along the side, `back` is metres away from
// the pitch, and the two top heights may differ, which gives a sloping upper edge. Corners go
// bottom, top, top, bottom, and uv follows the same order, so the picture stands upright.
void AddWall(rt::MeshData& mesh, const Side& side, float from, float to, float bottom, float topFrom,
             float topTo, float back, rt::Color8 color, rt::Rect uv = {}) {
    const auto at = [&](float along, float up) {
        return side.start + side.along * along + Vec3{0, up, 0} + side.back * back;
    };
    // Taken before the corners are added: the indexes must count from the quads that are already
    // in the mesh.
    const auto first = static_cast<uint32_t>(mesh.positions.size());
    mesh.positions.insert(mesh.positions.end(),
                          {at(from, bottom), at(from, topFrom), at(to, topTo), at(to, bottom)});
    mesh.colors.insert(mesh.colors.end(), 4, color);
    mesh.uv.insert(mesh.uv.end(),
                   {{uv.x, uv.y}, {uv.x, uv.Top()}, {uv.Right(), uv.Top()}, {uv.Right(), uv.y}});
    mesh.indexes.insert(mesh.indexes.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

// Three quads for each side: level, climbing, level. Behind a goal the side is 82.4 m long and its
// middle lies at 41.2, so the quads meet at 23.2 and 59.2; the top is 6.73 m up to the first,
// rises to 11.87 m at the second and stays there.
rt::MeshData WallMesh(const StadiumLook& look) {
    rt::MeshData mesh;
    for (const Side& side : Sides()) {
        // Starting WallDepth early and ending as much late makes neighbouring sides meet in one
        // corner, since each also stands WallDepth back.
        const float middle = side.length / 2, ends[] = {-WallDepth, middle - ClimbingHalf,
                                                        middle + ClimbingHalf, side.length + WallDepth};
        for (int i = 0; i < 3; ++i)
            AddWall(mesh, side, ends[i], ends[i + 1], 0, TopAt(ends[i] - middle), TopAt(ends[i + 1] - middle),
                    WallDepth, look.stand);
    }
    return mesh;
}

/// The edge of the upper tier hides the feet of its first row.
rt::MeshData EdgeMesh(const StadiumLook& look) {
    // The strip is level, from 4.8 to 5.3 m, and takes the darker crowd ink.
    rt::MeshData mesh;
    for (const Side& side : Sides())
        AddWall(mesh, side, -EdgeDepth, side.length + EdgeDepth, UpperStart - EdgeHeight, UpperStart,
                UpperStart, EdgeDepth, look.crowdDark);
    return mesh;
}

// BoardMesh divides by this length and BoardImage takes its width from it, so both change
// together.
constexpr float BoardsRepeat = 32;   // metres of words before they begin again

// The middle of every side shows the same spot of the strip, 0.36 of its width. Behind a goal u
// runs from -0.93 to 1.65, which is why the texture has to repeat. The colour stays empty because
// the words are drawn from the picture alone.
rt::MeshData BoardMesh() {
    rt::MeshData mesh;
    for (const Side& side : Sides())
        AddWall(mesh, side, 0, side.length, 0, BoardHeight, BoardHeight, 0, {},
                {-side.length / 2 / BoardsRepeat + 0.36f, 0, side.length / BoardsRepeat, 1});
    return mesh;
}

/// Words side by side on Night, at even distances.
rt::Image BoardImage(const StadiumLook& look) {
    // 32 m at 64 pixels make a strip of 2048 by 64, one metre high like the boards.
    constexpr int pixelsPerMetre = 64, width = static_cast<int>(BoardsRepeat) * pixelsPerMetre;
    rt::Image image(width, pixelsPerMetre, rt::PixelFormat::Rgb);
    const rt::Color night = inks::Night.color;
    for (int y = 0; y < image.height; ++y)
        for (int x = 0; x < width; ++x) image.SetPixel(x, y, night);
    // Without words the division is avoided and the strip stays plain Night. It rounds down: three
    // entries get 682 pixels each, and the last two columns stay Night.
    const int share = look.boards.empty() ? width : width / static_cast<int>(look.boards.size());
    for (size_t i = 0; i < look.boards.size(); ++i) {
        const auto& [words, ink] = look.boards[i];
        const rt::TextLayout text(words,
                                  {.font = std::string(rt::Fonts::Headline),
                                   .size = 74,
                                   .align = rt::TextAlign::Center,
                                   .anchor = rt::TextAnchor::Middle,
                                   .wrap = false,
                                   .upperCase = true,
                                   .smallestSize = 30},
                                  {static_cast<float>(share), static_cast<float>(pixelsPerMetre)});
        const rt::Image letters = rt::TextImage(text, share, pixelsPerMetre);
        // Cover blends the edges of the letters from Night to their ink; pixels without cover keep
        // the background.
        for (int y = 0; y < letters.height; ++y)
            for (int x = 0; x < share; ++x)
                if (const uint8_t cover = *letters.At(x, y))
                    image.SetPixel(static_cast<int>(i) * share + x, y,
                                   Lerp(night, ink, static_cast<float>(cover) / 255));
    }
    return image;
}

constexpr float BannerWidth = 5.4f, BannerHeight = 1.1f;

/// A bent sheet in the lower tier behind the goal at +x, left of it.
rt::MeshData BannerMesh() {
    // Eleven pairs of points make ten quads. The lower edge starts at 2.6 m, dips to about 2.56 in
    // the middle and ends at 2.95, because the sheet climbs 0.35 m while the sine pulls its middle
    // down by 0.22.
    rt::MeshData mesh;
    constexpr int parts = 10;
    const Side& side = Sides()[0];
    for (int i = 0; i <= parts; ++i) {
        const float part = static_cast<float>(i) / parts, sag = 0.22f * std::sin(part * 3.14159f);
        // Subtracting `back` moves the sheet 0.2 m towards the pitch.
        const Vec3 at =
            side.start + side.along * (side.length / 2 - 8.9f + part * BannerWidth) - side.back * 0.2f;
        for (const float up : {0.f, BannerHeight}) {
            mesh.positions.push_back(at + Vec3{0, 2.6f + up + part * 0.35f - sag, 0});
            mesh.uv.push_back({part, up / BannerHeight});
        }
        // The last pair only closes the quad before it; indexes from here would point past the
        // end.
        if (i == parts) break;
        // Each column adds two points, lower then upper, so a and a + 1 are this column and a + 2
        // and a + 3 the next.
        const auto a = static_cast<uint32_t>(i * 2);
        mesh.indexes.insert(mesh.indexes.end(), {a, a + 1, a + 3, a, a + 3, a + 2});
    }
    return mesh;
}

// Dark letters on a light sheet, the reverse of the boards. Each pixel is set, so a cover of 0
// gives plain Chalk and 255 plain Night.
rt::Image BannerImage(const std::string& words) {
    constexpr int width = 512, height = 100;
    const rt::TextLayout text(words,
                              {.font = std::string(rt::Fonts::Headline),
                               .size = 84,
                               .align = rt::TextAlign::Center,
                               .anchor = rt::TextAnchor::Middle,
                               .wrap = false,
                               .upperCase = true,
                               .smallestSize = 30},
                              {width, height});
    const rt::Image letters = rt::TextImage(text, width, height);
    rt::Image image(width, height, rt::PixelFormat::Rgb);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            image.SetPixel(
                x, y,
                Lerp(inks::Chalk.color, inks::Night.color, static_cast<float>(*letters.At(x, y)) / 255));
    return image;
}

/// Walls are painted from the farthest to the nearest and need no depth. From behind they are not there.
const rt::Material& Painted() {
    using State = rt::SurfaceState;
    // Made at the first call and shared from then on. Without the keyword WORDS the colour of the
    // corners is painted and uv has no effect; with it only the picture counts.
    static const rt::Material material(
        std::make_shared<rt::Shader>("stand", R"(
        uniform mat4 toWorld, worldToClip;
        layout(location = 0) in vec3 position;
        layout(location = 2) in vec2 uv;
        layout(location = 3) in vec4 color;
        out vec2 place;
        out vec4 tint;
        void main() {
            place = uv;
            tint = color;
            gl_Position = worldToClip * toWorld * vec4(position, 1);
        })",
                                     R"(
        uniform sampler2D picture;
        in vec2 place;
        in vec4 tint;
        out vec4 color;
        void main() {
        #ifdef WORDS
            color = texture(picture, place);
        #else
            color = tint;
        #endif
        })",
                                     State{.testsDepth = false, .writesDepth = false}));
    return material;
}

const rt::Material& PaintedWords() {
    // The keyword is set on a copy, so walls and edges go on using their plain colours.
    static const rt::Material material = [] {
        rt::Material words = Painted();
        words.SetKeyword("WORDS", true);
        return words;
    }();
    return material;
}

}   // namespace

// The meshes of boards and banner do not depend on the look and are built only here. SetLook
// supplies what the list leaves out: the inks of the crowd and both textures.
Stand::Stand(const StadiumLook& look)
    : look(look), walls(WallMesh(look)), edges(EdgeMesh(look)), boards(BoardMesh()), banner(BannerMesh()) {
    SetLook(look);
}

// Renders the words into new images and rebuilds meshes, so it belongs to a change of look and not
// to every frame.
void Stand::SetLook(const StadiumLook& newLook) {
    look = newLook;
    walls.Set(WallMesh(look));
    edges.Set(EdgeMesh(look));
    crowd.SetInks(look.crowdLight, look.crowdDark);
    boardWords = std::make_shared<rt::Texture>(BoardImage(look),
                                               rt::TextureOptions{.wrap = rt::Wrap::Repeat, .mips = true});
    // A null texture is the sign for Draw to skip the banner.
    bannerWords = look.banner.empty() ? nullptr
                                      : std::make_shared<rt::Texture>(BannerImage(look.banner),
                                                                      rt::TextureOptions{.mips = true});
}

// Goes from far to near: beams, walls, upper crowd, the edge over its feet, lower crowd, banner,
// boards. Moving a call changes what is hidden; the edge drawn before the upper crowd, for
// instance, would no longer cover its first row.
void Stand::Draw(const rt::View& view, float seconds) {
    DrawSky();
    rt::ShaderValues scene;
    scene.SetMatrix("worldToClip", view.WorldToClip());
    DrawMesh(walls, 0, Painted(), {}, &scene);
    crowd.Draw(view, seconds, PaintedCrowd::Upper);
    DrawMesh(edges, 0, Painted(), {}, &scene);
    crowd.Draw(view, seconds, PaintedCrowd::Lower);
    // A copy of the scene keeps the camera matrix; only the picture is exchanged between banner
    // and boards.
    rt::ShaderValues words = scene;
    if (bannerWords) {
        words.SetTexture("picture", bannerWords);
        DrawMesh(banner, 0, PaintedWords(), {}, &words);
    }
    words.SetTexture("picture", boardWords);
    DrawMesh(boards, 0, PaintedWords(), {}, &words);
}

/// Two lighter beams behind everything, as on the posters: places on the picture, not in the world.
void Stand::DrawSky() {
    // The sky ink itself is only compared, not painted here.
    if (look.beam == look.sky) return;
    // One mesh serves every look, since the ink comes in as a shader value. Places are on a sheet
    // 1242 wide and 2208 high with y downwards: x 0 and 1242 become -1 and 1, y 0 becomes 1. The
    // fourth corner repeats the first, so each beam is a triangle that narrows to a point at its
    // lower end.
    static const rt::Mesh beams([] {
        rt::MeshData mesh;
        for (const float left : {60.f, 640.f}) {
            const auto first = static_cast<uint32_t>(mesh.positions.size());
            for (const Vec2 p :
                 {Vec2{left - 70, 700}, Vec2{left + 110, -20}, Vec2{left + 360, -20}, Vec2{left - 70, 700}})
                mesh.positions.push_back({p.x / 621 - 1, 1 - p.y / 1104, 0});
            mesh.indexes.insert(mesh.indexes.end(),
                                {first, first + 1, first + 2, first, first + 2, first + 3});
        }
        return mesh;
    }());
    static const rt::Material flat(rt::Shader::Flat());
    rt::ShaderValues scene;
    // The corners are already places on the screen, so the camera has no part in this.
    scene.SetMatrix("worldToClip", {});
    scene.SetColor("ink", look.beam);
    DrawMesh(beams, 0, flat, {}, &scene);
}
