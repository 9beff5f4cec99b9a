/*
 * Keeps the state of a level's props and paints them into the match picture. The constructor
 * copies tools and pick-ups out of the level; from then on each engine frame goes through `Show`,
 * which moves the tools, and the ball's place through `BallMoved`, which marks pick-ups as taken.
 * `Draw` reads that state together with the gates of `ScoreGates`. Solid things are meshes in
 * metres, built on first use; signs are laid out in centimetres, one at a time, in the shared
 * batch `signs`.
 */
#include "game/match/LevelObjects.h"

#include <cmath>
#include <string>

#include "game/foundation/Extentions.h"
#include "game/protocol/frame_generated.h"
#include "game/protocol/level_generated.h"
#include "runtime/core/Format.h"
#include "runtime/core/Log.h"
#include "runtime/draw/Material.h"
#include "runtime/text/TextDraw.h"

using rt::Vec3;

namespace {

constexpr float pickUpReach = 1.5f;   // m from the ball
constexpr float pickUpHeight = 0.3f;
// A share of the radius, not metres: a ring scaled to 1.5 m runs from 1.32 m to 1.5 m.
constexpr float ringWidth = 0.12f;

// A missing point becomes the origin, so a caller for whom that is a wrong place has to test for
// null first.
Vec3 Point(const PZLevel::Vector3* point) {
    return point ? Vec3{point->X(), point->Y(), point->Z()} : Vec3{};
}

// ---- Forms ----

void AddBox(rt::MeshData& mesh, Vec3 middle, Vec3 size) {
    // `middle` is the centre and `size` the full edge lengths. Each of the six faces gets four
    // points of its own, 24 in all, because a corner shared by three faces could carry only one
    // normal.
    for (const Vec3 out : {Vec3{1, 0, 0}, Vec3{0, 1, 0}, Vec3{0, 0, 1}})
        for (const float side : {-1.f, 1.f}) {
            // Taking `v` from the signed normal mirrors the corners on the opposite face, so one
            // index pattern has the same winding on both, seen from outside.
            const Vec3 u{out.y, out.z, out.x}, v = Cross(out * side, u);
            const auto first = static_cast<uint32_t>(mesh.positions.size());
            for (const auto& [a, b] : {std::pair(-1.f, -1.f), {-1.f, 1.f}, {1.f, 1.f}, {1.f, -1.f}}) {
                const Vec3 corner = (out * side + u * a + v * b) * 0.5f;
                mesh.positions.push_back(middle +
                                         Vec3{corner.x * size.x, corner.y * size.y, corner.z * size.z});
                mesh.normals.push_back(out * side);
            }
            mesh.indexes.insert(mesh.indexes.end(),
                                {first, first + 2, first + 1, first, first + 3, first + 2});
        }
}

/// A board of this thickness. Clockwise from the front; every point sees `middle`.
void AddBoard(rt::MeshData& mesh, rt::Vec2 middle, std::span<const rt::Vec2> outline, float thickness) {
    const auto add = [&](rt::Vec2 at, float side, Vec3 normal) {
        mesh.positions.push_back({at.x, at.y, side * thickness / 2});
        mesh.normals.push_back(normal);
        return static_cast<uint32_t>(mesh.positions.size() - 1);
    };
    for (size_t i = 0; i < outline.size(); ++i) {
        const rt::Vec2 a = outline[i], b = outline[(i + 1) % outline.size()];
        for (const float side : {-1.f, 1.f}) {
            const Vec3 out{0, 0, side};
            const uint32_t first = add(middle, side, out);
            // From behind, the outline runs the other way round, so the two points change places
            // to keep the winding.
            add(side < 0 ? a : b, side, out);
            add(side < 0 ? b : a, side, out);
            mesh.indexes.insert(mesh.indexes.end(), {first, first + 1, first + 2});
        }
        // The edge turned by a quarter. It points outwards only because the outline is clockwise:
        // from (-0.15, 0) up to (-0.17, 0.7) it gives nearly (-1, 0), away from the man's middle.
        const Vec3 out = rt::Normalized(Vec3{a.y - b.y, b.x - a.x, 0});
        const uint32_t first = add(a, -1, out);
        add(a, 1, out), add(b, 1, out), add(b, -1, out);
        mesh.indexes.insert(mesh.indexes.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }
}

/// From one height and radius to another.
void AddTube(rt::MeshData& mesh, float low, float lowRadius, float high, float highRadius) {
    constexpr uint32_t sides = 32;
    const auto first = static_cast<uint32_t>(mesh.positions.size());
    // `x` is the outward and `y` the upward part of a normal perpendicular to the wall. The cone
    // rises 0.42 m and loses 0.1 m of radius, so its normals tilt up by about 13 degrees.
    const Vec3 slope{high - low, lowRadius - highRadius, 0};
    // Column 32 repeats column 0, so the last quad can count on to the next column without
    // wrapping round. The ends of the tube stay open.
    for (uint32_t i = 0; i <= sides; ++i) {
        const float turn = 6.2831853f * static_cast<float>(i) / sides;
        const Vec3 out{std::sin(turn), 0, std::cos(turn)};
        for (const auto& [height, radius] : {std::pair(low, lowRadius), {high, highRadius}}) {
            mesh.positions.push_back(out * radius + Vec3{0, height, 0});
            mesh.normals.push_back(rt::Normalized(out * slope.x + Vec3{0, slope.y, 0}));
        }
    }
    for (uint32_t i = 0; i < sides; ++i) {
        const uint32_t a = first + i * 2;
        mesh.indexes.insert(mesh.indexes.end(), {a, a + 2, a + 3, a, a + 3, a + 1});
    }
}

/// Stands on the grass, as large as its body in the match engine.
struct ToolModel {
    rt::Mesh body, stripes;
};

// The first call builds all four models, later ones only look up. `type` indexes the table
// directly, so callers must keep it from 0 to `toolModels` - 1.
const ToolModel& ModelOf(int type) {
    static const auto build = [](auto fill) {
        rt::MeshData body, stripes;
        fill(body, stripes);
        return ToolModel{rt::Mesh(std::move(body)), rt::Mesh(std::move(stripes))};
    };
    static const ToolModel cone = build([](rt::MeshData& body, rt::MeshData& stripes) {
        AddBox(body, {0, 0.015f, 0}, {0.34f, 0.03f, 0.34f});
        AddTube(body, 0.03f, 0.13f, 0.45f, 0.03f);
        // The band lies about 8 mm outside the cone, whose radius is 0.092 m at height 0.19 and
        // 0.066 m at 0.3. On one and the same surface the two colours would flicker.
        AddTube(stripes, 0.19f, 0.1f, 0.3f, 0.074f);
    });
    static const ToolModel man = build([](rt::MeshData& body, rt::MeshData& stripes) {
        constexpr rt::Vec2 left[] = {{-0.15f, 0},     {-0.17f, 0.7f},   {-0.25f, 1.2f},  {-0.24f, 1.4f},
                                     {-0.09f, 1.49f}, {-0.115f, 1.62f}, {-0.08f, 1.76f}, {0, 1.8f}};
        std::vector<rt::Vec2> outline(std::begin(left), std::end(left));
        // Mirrors the outline back down. It starts at 6 because point 7 lies on the axis and would
        // otherwise be there twice, giving an edge without length or normal.
        for (int i = 6; i >= 0; --i) outline.push_back({-left[i].x, left[i].y});
        AddBoard(body, {0, 1.2f}, outline, 0.1f);
        // 1 cm deeper than the board, so 5 mm stand out in front and behind.
        AddBox(stripes, {0, 1.13f, 0}, {0.47f, 0.13f, 0.11f});
    });
    static const ToolModel smallGoal = build([](rt::MeshData& body, rt::MeshData& stripes) {
        AddBox(body, {0, 0.6f, 0}, {1.8f, 1.2f, 0.08f});
        AddBox(stripes, {0, 0.6f, 0}, {1.5f, 0.9f, 0.09f});
    });
    static const ToolModel hurdle = build([](rt::MeshData& body, rt::MeshData& stripes) {
        for (const float side : {-0.57f, 0.57f}) AddBox(body, {side, 0.25f, 0}, {0.06f, 0.5f, 0.08f});
        AddBox(body, {0, 0.44f, 0}, {1.2f, 0.12f, 0.08f});
        AddBox(stripes, {0, 0.44f, 0}, {0.4f, 0.125f, 0.085f});
    });
    const ToolModel* const models[] = {&cone, &man, &smallGoal, &hurdle};
    return *models[type];
}
// Must equal the number of entries in `models`: `DrawTools` skips any type from here on.
constexpr int toolModels = 4;

/// Flat on the grass, a metre from the middle.
const rt::Mesh& Ring(bool isRound) {
    static const auto build = [](int sides, float turned, Vec3 size) {
        rt::MeshData mesh;
        for (int i = 0; i <= sides; ++i) {
            // `turned` counts in sides: 0.5 of four sides is 45 degrees, which puts the points on
            // the corners of the square.
            const float turn = 6.2831853f * (static_cast<float>(i) + turned) / static_cast<float>(sides);
            const Vec3 out{std::sin(turn) * size.x, 0, std::cos(turn) * size.z};
            mesh.positions.insert(mesh.positions.end(), {out * (1 - ringWidth), out});
            mesh.normals.insert(mesh.normals.end(), 2, {0, 1, 0});
        }
        for (uint32_t i = 0; i < static_cast<uint32_t>(sides); ++i)
            mesh.indexes.insert(mesh.indexes.end(),
                                {2 * i, 2 * i + 1, 2 * i + 3, 2 * i, 2 * i + 3, 2 * i + 2});
        return rt::Mesh(std::move(mesh));
    };
    constexpr float corner = 1.41421356f;
    static const rt::Mesh round = build(48, 0, {1, 1, 1});
    // At 45 degrees sine and cosine are 1/√2, which `corner` cancels, so the points lie 1.5 m out
    // in x and 2 m out in z before scaling.
    static const rt::Mesh square = build(4, 0.5f, {1.5f * corner, 1, 2 * corner});
    return isRound ? round : square;
}

void Paint(const rt::View& view, Vec3 sun, const rt::Mesh& mesh, const rt::Matrix& place, const Ink& ink) {
    static const rt::Material paint(rt::Shader::TwoTone(), "level object");
    rt::ShaderValues scene;
    scene.SetMatrix("worldToClip", view.WorldToClip());
    scene.SetVector("sun", {sun.x, sun.y, sun.z, 0});
    scene.SetColor("ink", ink.color);
    scene.SetColor("shade", ink.shade);
    DrawMesh(mesh, 0, paint, place, &scene);
}

/// Each point slides along the light down to the grass.
void DrawShadow(const rt::View& view, const MatchPicture& picture, const rt::Mesh& mesh,
                const rt::Matrix& place) {
    const Vec3 sun = picture.Sun();
    // Written column by column and applied after `place`, so in scene axes. With the sun at (0.6,
    // 0.8, 0) a point 1.6 m high moves 1.6 * 0.6 / 0.8 = 1.2 m towards -x. The sun must stand
    // above the horizon, as its height is the divisor. The 5 mm keep the shadow from flickering
    // against the grass.
    const rt::Matrix flat{
        {{1, 0, 0, 0}, {-sun.x / sun.y, 0, -sun.z / sun.y, 0}, {0, 0, 1, 0}, {0, 0.005f, 0, 1}}};
    Ink ink;
    // Both tones are the same, so no shading appears inside the shadow.
    ink.color = ink.shade = picture.Look().shadow;
    Paint(view, sun, mesh, flat * place, ink);
}

// The order of `signs` has to match the numbers of the gate types: type 2 with value 3 reads "×3".
std::string WordsOf(const ScoreGates::Gate& gate) {
    constexpr const char* signs[] = {"+", "-", "×", "÷"};
    return signs[static_cast<int>(gate.type)] + std::to_string(gate.value);
}

}   // namespace

LevelObjects::LevelObjects(const PZLevel::LevelData& level) {
    if (level.TrainingTools())
        for (const PZLevel::TrainingTool* from : *level.TrainingTools()) {
            const Vec3 angles = Point(from->Rotation());
            // Tools whose type has no model are kept as well: the engine names a tool by its index
            // in this list, and leaving one out would shift those behind it.
            tools.push_back({.type = from->Type(),
                             .place = Point(from->Position()),
                             .rotation = rt::Quat::Euler(angles),
                             .scale = Point(from->Scale())});
        }
    if (level.BuffTools())
        for (const PZLevel::BuffTool* from : *level.BuffTools()) {
            // Tested here because `Point` would put it on the origin.
            if (!from->Position()) {
                rt::Log::Error("a pick-up has no place and is left out");
                continue;
            }
            const bool isPower = from->BuffType() == PZLevel::BuffType::Power;
            // The height in the level is not used; each pick-up hangs at `pickUpHeight`.
            pickUps.push_back({.place = {from->Position()->X(), pickUpHeight, from->Position()->Z()},
                               .sign = isPower ? "!" : ")"});
        }
}

// Needs the bytes of a whole `FrameDetail`, not an empty span. A tool that the frame doesn't
// mention stays as it was, and showing the same frame again changes nothing.
void LevelObjects::Show(std::span<const std::byte> bytes) {
    const auto* moved = flatbuffers::GetRoot<EngineMessages::FrameDetail>(bytes.data())->PhysicsObjs();
    if (!moved) return;
    for (const EngineMessages::PhysicsObject* from : *moved) {
        if (from->Id() < 0 || from->Id() >= std::ssize(tools)) continue;
        Tool& tool = tools[static_cast<size_t>(from->Id())];
        const auto* at = from->Trans();
        // Three numbers of place and four of rotation make a whole tool. With fewer it counts as
        // broken and is not drawn, until a later frame brings all seven again.
        tool.isBroken = !at || at->size() < 7;
        if (tool.isBroken) continue;
        tool.place = Common::Extentions::ToSceneVector({at->Get(0), at->Get(1), at->Get(2)});
        tool.rotation =
            Common::Extentions::ToSceneQuaternion({at->Get(3), at->Get(4), at->Get(5), at->Get(6)});
    }
}

// A pick-up is taken once, so the result is true only in the call that takes it; two taken
// together still give a single true.
bool LevelObjects::BallMoved(Vec3 ball) {
    bool hasTaken = false;
    for (PickUp& pickUp : pickUps) {
        // Measured in space from the point 0.3 m up: a ball straight above is in reach up to a
        // height of 1.8 m.
        if (pickUp.isTaken || rt::Length(ball - pickUp.place) > pickUpReach) continue;
        pickUp.isTaken = hasTaken = true;
    }
    return hasTaken;
}

void LevelObjects::DrawTools(const rt::View& view, MatchPicture& picture) const {
    for (const Tool& tool : tools) {
        if (tool.isBroken || tool.type < 0 || tool.type >= toolModels) continue;
        const rt::Matrix place = rt::Matrix::Place(tool.place, tool.rotation, tool.scale);
        const ToolModel& model = ModelOf(tool.type);
        // Only the body throws a shadow, as the stripes hardly stand out from it.
        DrawShadow(view, picture, model.body, place);
        Paint(view, picture.Sun(), model.body, place, inks::Orange);
        Paint(view, picture.Sun(), model.stripes, place, inks::Chalk);
        // The top is turned with the tool, so the line from foot to top also fits one that has
        // fallen over.
        const float height = model.body.Extent().most.y * tool.scale.y;
        picture.SmoothAlong(view, tool.place, tool.place + tool.rotation * Vec3{0, height, 0}, 0.5f);
    }
}

/// A plate on the slope of all plates, upright and turned to whoever looks.
void LevelObjects::DrawSign(const rt::View& view, Vec3 foot, const std::string& words, const Ink& ink,
                            MatchPicture& picture) {
    constexpr float height = 70, lean = height / 7, shadow = 6;   // cm
    const rt::TextLayout text(words, {.font = std::string(rt::Fonts::Headline),
                                      .size = 62,
                                      .align = rt::TextAlign::Center,
                                      .anchor = rt::TextAnchor::Middle,
                                      .wrap = false});
    const float width = text.Size().x + 36;
    // A parallelogram whose top edge is 10 cm further right. `moved` shifts it right and down by
    // the same amount, which makes the dark plate look like a shadow.
    const auto plate = [&](float moved, rt::Color color) {
        const float left = moved - width / 2, low = -moved;
        const rt::BatchVertex corners[] = {{{left, low}, {}, color},
                                           {{left + lean, low + height}, {}, color},
                                           {{left + lean + width, low + height}, {}, color},
                                           {{left + width, low}, {}, color}};
        constexpr uint32_t indexes[] = {0, 1, 2, 0, 2, 3};
        signs.Triangles(nullptr, corners, indexes);
    };
    plate(shadow, inks::Night.color);
    plate(0, ink.color);
    const float depth = view.ToPixels(foot).z;
    // The plates are already in the batch. Without clearing, they would be drawn along with the
    // next sign.
    if (depth < view.near) return signs.Clear();
    // Pixels per centimetre, the unit of the layout: 50 pixels to the metre make 0.5.
    const float pixels = view.PixelsPerMetre(depth) / 100;
    // Half the lean is the middle of the slanted plate, so the words are centred between its
    // slopes.
    rt::DrawText(signs, text, rt::TextPlace::At({lean / 2 - text.Size().x / 2, (height - text.Size().y) / 2}),
                 {.color = inks::LettersOn(ink).color}, pixels);
    constexpr float centimetre = 0.01f;
    signs.DrawHere(
        view.WorldToClip() * rt::Matrix::Place(foot, view.rotation, {centimetre, centimetre, centimetre}),
        true);
    picture.SmoothAlong(view, foot, foot + Vec3{0, height * centimetre, 0}, width * centimetre);
}

void LevelObjects::Draw(const rt::View& view, const ScoreGates& score, MatchPicture& picture) {
    DrawTools(view, picture);
    const auto ring = [&](Vec3 place, float size, bool isRound) {
        // Light from straight above gives the flat ring the same tone wherever the sun stands. At
        // 1 cm it lies over the shadows, which are at 5 mm.
        Paint(view, {0, 1, 0}, Ring(isRound),
              rt::Matrix::Place({place.x, 0.01f, place.z}, {}, {size, 1, size}), inks::Sun);
    };
    for (const PickUp& pickUp : pickUps) {
        if (pickUp.isTaken) continue;
        ring(pickUp.place, pickUpReach, true);
        DrawSign(view, pickUp.place, pickUp.sign, inks::Sun, picture);
    }
    for (const ScoreGates::Gate& gate : score.Gates()) {
        if (gate.hasCounted) continue;
        const bool isCarried = gate.player >= 0;
        // The level may give a gate to a man who is not in the picture; there is no bone to hang
        // it on.
        if (isCarried && gate.player >= picture.men.Count()) continue;
        // Size 1 gives a circle of 2 m radius or a rectangle of 6 m by 8 m.
        if (!isCarried) ring(gate.area.place, 2 * gate.area.size, gate.area.isRound);
        const Vec3 foot = isCarried ? picture.men.BonePosition(gate.player, Bone::Neck) + Vec3{0, 0.6f, 0}
                                    : gate.area.place + Vec3{0, 0.8f, 0};
        DrawSign(view, foot, WordsOf(gate), inks::Sun, picture);
    }
    // Hangs over the middle of the goal while it is shut, for example "3 / 10", and goes away once
    // it opens.
    if (!score.IsGoalOpen())
        DrawSign(view, {PitchHalfLength, 2.8f, 0}, rt::Format("{0} / {1}", score.Score(), score.Target()),
                 inks::Night, picture);
}
