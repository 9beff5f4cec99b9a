/*
 * Builds a stadium's walls, boards, banner and crowd in code and draws them. Sides() gives the
 * four edges of the ground, and everything but the sky is laid out from them in metres, by
 * distance along a side and behind it. SetLook redoes what depends on colours and words; Draw then
 * shows it all for one camera and time. The spectators are one card drawn many times: the vertex
 * shader works out from the instance number who sits where.
 */
#include "game/level/Stand.h"

#include <algorithm>
#include <cmath>

#include "game/level/Pitch.h"
#include "runtime/draw/Material.h"
#include "runtime/text/TextDraw.h"

using rt::Vec2;
using rt::Vec3;

namespace {

// Metres. Behind the boards the lower tier rises; the upper one hangs over it, its edge climbing 1 in 7.
constexpr float BehindLine = 5.2f, BoardHeight = 1.0f;
// The crowd shader repeats SeatGap and RowRise as plain 0.70 and 0.55, and Slope as a division by
// 7, so a change has to be made in both places.
constexpr float SeatGap = 0.70f, RowRise = 0.55f, RowDepth = 0.30f;
constexpr int LowerRows = 7, UpperRows = 12;
// 1.05 + 7 * 0.55 + 0.4 puts the start of the upper tier at 5.30.
constexpr float LowerStart = 1.05f, UpperStart = LowerStart + LowerRows * RowRise + 0.4f;
constexpr float BeamHeight = 0.5f, Slope = 1.f / 7;

/// One side of the ground, seen from the pitch: it runs to the right of whoever looks at it.
struct Side {
    Vec3 start, along, back;
    float length;
};

const Side (&Sides())[4] {
    constexpr float x = PitchHalfLength + BehindLine, z = PitchHalfWidth + BehindLine;
    // Each side starts where the one before it ends, and the first lies behind the goal at +x.
    // BannerMesh and the crowd shader pick sides by these numbers, so the order matters.
    static const Side sides[] = {{{x, 0, z}, {0, 0, -1}, {1, 0, 0}, 2 * z},
                                 {{x, 0, -z}, {-1, 0, 0}, {0, 0, -1}, 2 * x},
                                 {{-x, 0, -z}, {0, 0, 1}, {-1, 0, 0}, 2 * z},
                                 {{-x, 0, z}, {1, 0, 0}, {0, 0, 1}, 2 * x}};
    return sides;
}

// Adds one upright piece between two distances along the side. Its upper corners may differ in
// height, which gives a sloping edge. Positions, colours and uv must grow by four together, since
// one index addresses all three.
void AddWall(rt::MeshData& mesh, const Side& side, float from, float to, float bottom, float topFrom,
             float topTo, float back, rt::Color8 color, rt::Rect uv = {}) {
    const auto at = [&](float along, float up) {
        return side.start + side.along * along + Vec3{0, up, 0} + side.back * back;
    };
    const auto first = static_cast<uint32_t>(mesh.positions.size());
    mesh.positions.insert(mesh.positions.end(),
                          {at(from, bottom), at(from, topFrom), at(to, topTo), at(to, bottom)});
    mesh.colors.insert(mesh.colors.end(), 4, color);
    mesh.uv.insert(mesh.uv.end(),
                   {{uv.x, uv.y}, {uv.x, uv.Top()}, {uv.Right(), uv.Top()}, {uv.Right(), uv.y}});
    mesh.indexes.insert(mesh.indexes.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

/// The upper edge climbs where one sees it: behind the goal and the half-way line.
constexpr float ClimbingHalf = 18, MiddleTop = UpperStart + 4.0f;
float TopAt(float fromMiddle) {
    // With MiddleTop at 9.3 the edge climbs from 6.73 to 11.87, 18 / 7 = 2.57 either way, and is
    // level beyond that.
    return MiddleTop + rt::Clamp(fromMiddle, -ClimbingHalf, ClimbingHalf) * Slope;
}

rt::MeshData WallMesh(const StadiumLook& look) {
    rt::MeshData mesh;
    for (const Side& side : Sides()) {
        // Three pieces, because the upper edge bends twice: level, climbing, level. The walls
        // stand 3.4 behind the side, so they must run past its ends to meet those of the next; 9
        // is more than enough.
        const float middle = side.length / 2,
                    ends[] = {-9, middle - ClimbingHalf, middle + ClimbingHalf, side.length + 9};
        for (int i = 0; i < 3; ++i)
            AddWall(mesh, side, ends[i], ends[i + 1], 0, TopAt(ends[i] - middle), TopAt(ends[i + 1] - middle),
                    3.4f, look.stand);
        // At 2.9 the beam stands just in front of the upper tier, which starts at 3.0, and covers
        // the lower ends of its first row.
        AddWall(mesh, side, -9, side.length + 9, UpperStart - BeamHeight, UpperStart, UpperStart, 2.9f,
                look.crowdDark);
    }
    return mesh;
}

constexpr float BoardsRepeat = 32;   // metres of words before they begin again

rt::MeshData BoardMesh() {
    rt::MeshData mesh;
    // The middle of each side shows the same place in the words, 0.36 of the way through the
    // picture. A side of 64 m would run from -0.64 to 1.36, so the texture has to repeat.
    for (const Side& side : Sides())
        AddWall(mesh, side, 0, side.length, 0, BoardHeight, BoardHeight, 0, {},
                {-side.length / 2 / BoardsRepeat + 0.36f, 0, side.length / BoardsRepeat, 1});
    return mesh;
}

/// Words side by side on Night, at even distances.
rt::Image BoardImage(const StadiumLook& look) {
    constexpr int pixelsPerMetre = 64, width = static_cast<int>(BoardsRepeat) * pixelsPerMetre;
    rt::Image image(width, pixelsPerMetre, rt::PixelFormat::Rgb);
    const rt::Color night = inks::Night.color;
    for (int y = 0; y < image.height; ++y)
        for (int x = 0; x < width; ++x) image.SetPixel(x, y, night);
    // Whole pixels: three boards get 682 of the 2048 each, and the two left over stay Night. With
    // no boards the strip is plain.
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
    rt::MeshData mesh;
    constexpr int parts = 10;
    const Side& side = Sides()[0];
    for (int i = 0; i <= parts; ++i) {
        // The sine is 0 at both ends and lowers the middle by 0.22, while the right end hangs 0.35
        // higher than the left.
        const float part = static_cast<float>(i) / parts, sag = 0.22f * std::sin(part * 3.14159f);
        const Vec3 at =
            side.start + side.along * (side.length / 2 - 8.9f + part * BannerWidth) - side.back * 0.2f;
        for (const float up : {0.f, BannerHeight}) {
            mesh.positions.push_back(at + Vec3{0, 2.6f + up + part * 0.35f - sag, 0});
            mesh.uv.push_back({part, up / BannerHeight});
        }
        // Eleven columns make ten pieces, so the last one has nothing to join. Below, a + 2 and a
        // + 3 belong to the column added in the next round.
        if (i == parts) break;
        const auto a = static_cast<uint32_t>(i * 2);
        mesh.indexes.insert(mesh.indexes.end(), {a, a + 1, a + 3, a, a + 3, a + 2});
    }
    return mesh;
}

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

const rt::Material& Flat() {
    // Made at first use and shared by boards, banner, walls and beams. What differs between them
    // comes with the values of each draw.
    static const rt::Material material = [] {
        rt::Material flat(rt::Shader::TwoTone(), "stand");
        flat.SetKeyword("FLAT", true);
        flat.values.SetColor("ink", {});
        return flat;
    }();
    return material;
}

/// A person on a card: head, shoulders, two arms that hang down unless he cheers. Units are the head's
/// radius. The normal's x tells the arm: -1, 0, 1.
rt::MeshData PersonMesh() {
    rt::MeshData mesh;
    const auto add = [&](std::initializer_list<Vec2> outline, float arm) {
        const auto first = static_cast<uint32_t>(mesh.positions.size());
        for (Vec2 p : outline) {
            mesh.positions.push_back({p.x, p.y, 0});
            mesh.normals.push_back({arm, 0, 0});
        }
        // A fan from the first point, which is right only for convex outlines: seven points give
        // five triangles.
        for (uint32_t i = 2; i < outline.size(); ++i)
            mesh.indexes.insert(mesh.indexes.end(), {first, first + i - 1, first + i});
    };
    add({{-0.95f, 0.30f},
         {-0.70f, 0.95f},
         {0, 1.20f},
         {0.70f, 0.95f},
         {0.95f, 0.30f},
         {0.70f, -0.45f},
         {-0.70f, -0.45f}},
        0);
    add({{-1.9f, -3.2f}, {-1.75f, -1.1f}, {-0.9f, -0.5f}, {0.9f, -0.5f}, {1.75f, -1.1f}, {1.9f, -3.2f}}, 0);
    add({{-1.9f, -1.5f}, {-2.1f, 1.7f}, {-1.5f, 1.7f}, {-1.2f, -1.3f}}, -1);
    add({{1.2f, -1.3f}, {1.5f, 1.7f}, {2.1f, 1.7f}, {1.9f, -1.5f}}, 1);
    return mesh;
}

// The instance number is split into block and seat: with 42 seats, 50 is seat 8 of block 1, so row
// 1, column 2. Chance is seeded with the block's place in the world, not its number, so people
// keep their looks when the camera turns and other blocks drop out. Each seat is eight seeds from
// the next, for arms, empty seat and ink. Moving all points of a card to one spot leaves no area
// to draw; that empties a seat and keeps heads under the sloping edge.
const char* const crowdVertex = R"(
    uniform mat4 worldToClip;
    uniform vec4 blocks[64];   // x, z of a block's first seat; its first row; columns of seats and the side, packed
    uniform vec4 sides[4];     // direction along the stand and backwards
    uniform vec4 edges[4];     // middle of the stand, height of its upper edge there, how far this climbs
    uniform vec4 light, dark;
    uniform float seats, beat;
    layout(location = 0) in vec3 position;
    layout(location = 1) in vec3 normal;
    flat out vec4 ink;
    uint Mix(uint n) {
        n = (n ^ (n >> 16)) * 0x7feb352du;
        n = (n ^ (n >> 15)) * 0x846ca68bu;
        return n ^ (n >> 16);
    }
    float Chance(uint n) { return float(Mix(n) & 0xffffu) / 65536.0; }
    void main() {
        int seat = gl_InstanceID % int(seats);
        vec4 block = blocks[gl_InstanceID / int(seats)];
        int column = seat % 6, row = seat / 6;
        vec4 side = sides[int(block.w)], edge = edges[int(block.w)];
        uint who = Mix(uint(int(block.x * 8.0) * 4096 + int(block.y * 8.0))) + uint(seat) * 8u;
        float height = block.z + float(row) * 0.55;
        vec2 at = block.xy + side.xy * (float(column) + 0.5 * float(row & 1)) * 0.70 + side.zw * (float(row) * 0.02);
        float top = edge.z + clamp(dot(at - edge.xy, side.xy), -edge.w, edge.w) / 7.0;
        // Each of them moves a little, eight times a second.
        vec2 stir = vec2(Chance(who + uint(beat)), Chance(who + 77u * uint(beat))) * 0.10 - 0.05;
        vec2 card = position.xy;
        bool cheers = Chance(who + uint(2.0 + normal.x)) < 0.34;
        if (normal.x != 0.0 && !cheers) card = vec2(0, -1);                 // the arm is folded away
        if (Chance(who + 4u) < 0.09 || height > top - 0.45) card = vec2(0);   // an empty seat
        card = card * 0.20 + stir;
        ink = Chance(who + 5u) < 0.5 ? light : dark;
        vec3 world = vec3(at.x, height, at.y) + vec3(side.x, 0, side.y) * card.x + vec3(0, card.y, 0);
        gl_Position = worldToClip * vec4(world, 1);
    })";
const char* const crowdFragment = R"(
    flat in vec4 ink;
    out vec4 color;
    void main() { color = ink; })";

}   // namespace

// boards and banner have one shape for all looks and are built just once; the textures that Draw
// needs come from SetLook.
Stand::Stand(const StadiumLook& look)
    : look(look), walls(WallMesh(look)), boards(BoardMesh()), banner(BannerMesh()) {
    SetLook(look);
}

void Stand::SetLook(const StadiumLook& newLook) {
    // Stored first, since everything below reads the member.
    look = newLook;
    walls.Set(WallMesh(look));
    boardWords = std::make_shared<rt::Texture>(BoardImage(look),
                                               rt::TextureOptions{.wrap = rt::Wrap::Repeat, .mips = true});
    // Null means no banner, and Draw then skips its mesh.
    bannerWords = look.banner.empty() ? nullptr
                                      : std::make_shared<rt::Texture>(BannerImage(look.banner),
                                                                      rt::TextureOptions{.mips = true});
}

void Stand::Draw(const rt::View& view, float seconds) {
    rt::ShaderValues scene;
    scene.SetMatrix("worldToClip", view.WorldToClip());
    // A copy, so that the picture set on it does not reach the walls, which are drawn with scene.
    rt::ShaderValues words = scene;
    words.SetTexture("picture", boardWords);
    DrawMesh(boards, 0, Flat(), {}, &words);
    if (bannerWords) {
        words.SetTexture("picture", bannerWords);
        DrawMesh(banner, 0, Flat(), {}, &words);
    }
    DrawCrowd(view, seconds);
    DrawMesh(walls, 0, Flat(), {}, &scene);
    DrawSky();
}

void Stand::DrawCrowd(const rt::View& view, float seconds) {
    static rt::Shader shader("crowd", crowdVertex, crowdFragment, {});
    static const rt::Mesh person(PersonMesh());
    constexpr int columns = 6;
    constexpr float blockWidth = columns * SeatGap;

    // Blocks of six seats, each tier for itself, as far as they are in the picture.
    std::vector<rt::Vec4> tiers[2];
    rt::Vec4 directions[4], edges[4];
    for (int i = 0; i < 4; ++i) {
        const Side& side = Sides()[i];
        directions[i] = {side.along.x, side.along.z, side.back.x, side.back.z};
        const Vec3 middle = side.start + side.along * (side.length / 2);
        // The same numbers as in TopAt, so that the shader finds the wall's edge and seats nobody
        // above it.
        edges[i] = {middle.x, middle.z, MiddleTop, ClimbingHalf};
        // Blocks are 4.2 m wide, and the last one may reach past the end of the side.
        for (float from = 0; from < side.length; from += blockWidth)
            for (const bool isUpper : {false, true}) {
                const Vec3 start = side.start + side.along * from + side.back * (isUpper ? 3.0f : 2.4f);
                const float bottom = isUpper ? UpperStart + 0.3f : LowerStart + 0.2f;
                rt::Bounds bounds;
                // The box begins 1 m below the first row because bodies reach 3.2 * 0.20 = 0.64
                // below their seat's height; otherwise a block could vanish while still partly in
                // view.
                bounds.Add(start + Vec3{0, bottom - 1, 0});
                bounds.Add(start + side.along * blockWidth +
                           Vec3{0, bottom + (isUpper ? UpperRows : LowerRows) * RowRise, 0});
                if (view.Sees(bounds))
                    tiers[isUpper].push_back({start.x, start.z, bottom, static_cast<float>(i)});
            }
    }
    rt::Program& program = shader.WithKeywords({});
    // Without a usable program the crowd is left out and the rest is still drawn.
    if (!program.Use()) return;
    rt::ApplyState({.sides = rt::SurfaceState::Sides::Both});
    program.Set("worldToClip", view.WorldToClip());
    program.Set("sides", directions, 4);
    program.Set("edges", edges, 4);
    program.Set("light", look.crowdLight);
    program.Set("dark", look.crowdDark);
    // Eight steps a second, beginning again after 4096 / 8 = 512 seconds, which keeps the number
    // small and exact in a float.
    program.Set("beat", std::fmod(std::floor(seconds * 8), 4096.f));
    for (const bool isUpper : {true, false}) {
        const int seats = columns * (isUpper ? UpperRows : LowerRows);
        program.Set("seats", static_cast<float>(seats));
        const auto& blocks = tiers[isUpper];
        // The shader's array holds 64 blocks, so 150 go in draws of 64, 64 and 22. The instance
        // number begins at 0 in each, matching the part of the list just sent.
        for (size_t first = 0; first < blocks.size(); first += 64) {
            const int count = static_cast<int>(std::min<size_t>(64, blocks.size() - first));
            program.Set("blocks", &blocks[first], count);
            person.Draw(0, count * seats);
        }
    }
}

/// Two lighter beams behind everything, as on the posters: places on the picture, not in the world.
void Stand::DrawSky() {
    // In the sky's own colour the beams would not show.
    if (look.beam == look.sky) return;
    static const rt::Mesh beams([] {
        rt::MeshData mesh;
        // Points are places on a picture 1242 wide and 2208 high, turned into clip space: x 621
        // gives 0, y -20 gives 1.018, just over the top edge. Depth 0.99999 lies just before the
        // far plane.
        for (const float left : {60.f, 640.f}) {
            const auto first = static_cast<uint32_t>(mesh.positions.size());
            for (const Vec2 p :
                 {Vec2{left - 70, 700}, Vec2{left + 110, -20}, Vec2{left + 360, -20}, Vec2{left - 70, 700}})
                mesh.positions.push_back({p.x / 621 - 1, 1 - p.y / 1104, 0.99999f});
            mesh.indexes.insert(mesh.indexes.end(),
                                {first, first + 1, first + 2, first, first + 2, first + 3});
        }
        return mesh;
    }());
    rt::ShaderValues scene;
    // The points are in clip space already, so the beams stay still while the camera moves.
    scene.SetMatrix("worldToClip", {});
    scene.SetColor("ink", look.beam);
    DrawMesh(beams, 0, Flat(), {}, &scene);
}
