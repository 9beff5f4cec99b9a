#include "game/avatar/Figures.h"

#include <algorithm>
#include <cmath>

#include "game/avatar/SheetLayout.h"
#include "runtime/core/Error.h"
#include "runtime/draw/Material.h"
#include "runtime/draw/Mesh.h"

using rt::Vec3;
using rt::Vec4;

namespace {

// What a man's row of the table holds: three columns for each bone, then the parts that shade him.
constexpr int ShadeParts = 6, FirstShadePart = 48, BuildColumn = 60;

const char* const vertexShader = R"(
    uniform mat4 worldToClip;
    uniform sampler2D table;
    uniform int men[32];
    layout(location = 0) in vec3 position;
    layout(location = 1) in vec3 normal;
    layout(location = 2) in vec2 uv;
    layout(location = 6) in uvec4 bones;
    layout(location = 7) in vec4 weights;
    #ifdef SHADOW
    uniform vec3 sun;
    #else
    out vec3 direction;
    out vec2 place;
    out vec3 at;
    flat out int man;
    #endif
    void main() {
        int row = men[gl_InstanceID];
        vec4 form = vec4(position + normal * texelFetch(table, ivec2(60, row), 0).x, 1);
        int a = int(bones.x) * 3, b = int(bones.y) * 3;
        vec4 x = mix(texelFetch(table, ivec2(b, row), 0), texelFetch(table, ivec2(a, row), 0), weights.x);
        vec4 y = mix(texelFetch(table, ivec2(b + 1, row), 0), texelFetch(table, ivec2(a + 1, row), 0), weights.x);
        vec4 z = mix(texelFetch(table, ivec2(b + 2, row), 0), texelFetch(table, ivec2(a + 2, row), 0), weights.x);
        vec3 world = vec3(dot(x, form), dot(y, form), dot(z, form));
    #ifdef SHADOW
        world -= sun * (world.y / sun.y);
        world.y = 0.008;
    #else
        direction = vec3(dot(x.xyz, normal), dot(y.xyz, normal), dot(z.xyz, normal));
        place = uv;
        at = world;
        man = row;
    #endif
        gl_Position = worldToClip * vec4(world, 1);
    })";

const char* const fragmentShader = R"(
    precision highp usampler2DArray;
    #ifdef SHADOW
    uniform vec4 ink;
    out vec4 color;
    void main() { color = ink; }
    #else
    uniform sampler2D table, inks, folds;
    uniform usampler2DArray sheets;
    uniform vec3 sun;
    in vec3 direction;
    in vec2 place;
    in vec3 at;
    flat in int man;
    out vec4 color;

    int Texel(ivec2 p) { return int(texelFetch(sheets, ivec3(p, man), 0).x); }

    #ifdef NEAR
    // Of the four texels around a point the number with the most weight: smooth edges at any size.
    int Part() {
        vec2 p = place * vec2(1024, 512) - 0.5;
        ivec2 q = ivec2(floor(p));
        vec2 f = p - vec2(q);
        int a = Texel(q), b = Texel(q + ivec2(1, 0)), c = Texel(q + ivec2(0, 1)), d = Texel(q + ivec2(1, 1));
        vec4 w = vec4((1.0 - f.x) * (1.0 - f.y), f.x * (1.0 - f.y), (1.0 - f.x) * f.y, f.x * f.y);
        float ofA = w.x + (b == a ? w.y : 0.0) + (c == a ? w.z : 0.0) + (d == a ? w.w : 0.0);
        float ofB = w.y + (c == b ? w.z : 0.0) + (d == b ? w.w : 0.0);
        float ofC = w.z + (d == c ? w.w : 0.0);
        int best = a;
        float most = ofA;
        if (ofB > most) { best = b; most = ofB; }
        if (ofC > most) { best = c; most = ofC; }
        return w.w > most ? d : best;
    }

    // His own head, arms and trunk between this point and the sun.
    bool IsShaded() {
        for (int part = 0; part < 6; ++part) {
            vec4 from = texelFetch(table, ivec2(48 + part * 2, man), 0), to = texelFetch(table, ivec2(49 + part * 2, man), 0);
            vec3 axis = to.xyz - from.xyz, way = at - from.xyz;
            float aa = dot(axis, axis), ad = dot(axis, sun), aw = dot(axis, way), dw = dot(sun, way), ww = dot(way, way);
            float qa = aa - ad * ad, qb = aa * dw - aw * ad, qc = aa * ww - aw * aw - from.w * from.w * aa;
            float h = qb * qb - qa * qc;
            if (h <= 0.0) continue;
            float t = (-qb + sqrt(h)) / qa;   // where the ray leaves the part
            float along = aw + t * ad;
            if (t > to.w && along > 0.0 && along < aa) return true;
            vec3 end = along <= 0.0 ? way : at - to.xyz;
            float b = dot(sun, end), c = dot(end, end) - from.w * from.w, k = b * b - c;
            if (k > 0.0 && -b + sqrt(k) > to.w) return true;
        }
        return false;
    }
    #else
    int Part() { return Texel(ivec2(place * vec2(1024, 512))); }
    bool IsShaded() { return false; }
    #endif

    void main() {
        int part = Part();
        float light = dot(normalize(direction), sun);
        if (place.x < 0.5) light += texture(folds, vec2(place.x * 2.0, place.y)).x;
        bool isLit = light > 0.1 && !IsShaded();
        color = texelFetch(inks, ivec2(part * 2 + (isLit ? 0 : 1), man), 0);
    }
    #endif)";

enum class Pass { Far, Near, Shadow };

rt::Program& ProgramFor(Pass pass) {
    static rt::Shader shader("figures", vertexShader, fragmentShader);
    switch (pass) {
        case Pass::Near:
            return shader.WithKeywords({"NEAR"});
        case Pass::Shadow:
            return shader.WithKeywords({"SHADOW"});
        default:
            return shader.WithKeywords({});
    }
}

const rt::Mesh& BodyMesh(int level) {
    static const rt::Mesh meshes[] = {rt::Mesh(BuildBody(0)), rt::Mesh(BuildBody(1)), rt::Mesh(BuildBody(2))};
    return meshes[level];
}

const rt::Mesh& HairMesh(HairForm form, int level) {
    static std::unique_ptr<rt::Mesh> meshes[static_cast<int>(HairForm::Count)][BodyLevels];
    auto& mesh = meshes[static_cast<int>(form)][level];
    if (!mesh) mesh = std::make_unique<rt::Mesh>(BuildHair(form, level));
    return *mesh;
}

/// Soft strokes across shirt and shorts that bend the edge between the tones: armpit and hip to navel, hip to
/// crotch.
const rt::Texture& Folds() {
    static const rt::Texture texture = [] {
        constexpr int size = 256;
        rt::Image image(size, size, rt::PixelFormat::Single);
        const struct {
            rt::Vec2 from, to;
            float strength;
        } strokes[] = {{{-0.16f, 1.36f}, {0.01f, 1.10f}, 0.34f},
                       {{0.17f, 1.00f}, {-0.02f, 1.13f}, 0.30f},
                       {{0.015f, 0.86f}, {0.16f, 0.95f}, 0.34f}};
        for (int row = 0; row < size; ++row)
            for (int column = 0; column < size; ++column) {
                const float texelX = static_cast<float>(column % (size / 2)) * 2,
                            texelY = static_cast<float>(row) * 2;
                const bool isShirt = texelY >= 212;
                const rt::Vec2 p =
                    isShirt ? rt::Vec2{sheet::ShirtX(texelX),
                                       sheet::ShirtHem +
                                           (texelY - 212) / 300 * (sheet::ShirtTop - sheet::ShirtHem)}
                            : rt::Vec2{(texelX - 128) / 127 * sheet::ShortsHalf,
                                       sheet::ShortsBottom +
                                           (texelY - 42) / 170 * (sheet::ShortsTop - sheet::ShortsBottom)};
                float fold = 0;
                for (const auto& [from, to, strength] : strokes) {
                    const rt::Vec2 axis = to - from;
                    const float along = Dot(p - from, axis) / Dot(axis, axis);
                    const float across = rt::Length(p - from - axis * rt::Clamp01(along));
                    fold += strength * std::max(0.f, 1 - across / 0.10f);
                }
                *image.At(column, row) = static_cast<uint8_t>(rt::Clamp01(fold) * 255);
            }
        return rt::Texture(std::move(image), {.isData = true});
    }();
    return texture;
}

}   // namespace

int Figures::Add(const FigureLook& look) {
    RT_ASSERT(Count() < Most);
    men.emplace_back();
    const int man = Count() - 1;
    SetLook(man, look);
    SetPose(man, {});
    return man;
}

void Figures::SetLook(int man, const FigureLook& look) {
    men.at(man).hair = look.face.hair;
    men[man].height = look.height;
    men[man].build = look.build;
    sheets.SetLayer(man, PaintSheet(look));
    inkTable.SetPart(0, man, InkRow(look));
}

void Figures::SetPose(int man, const FigurePose& pose) {
    men.at(man).bones = PlaceBones(pose, men[man].height);
}

Vec3 Figures::BonePosition(int man, Bone bone) const {
    return men.at(man).bones[static_cast<size_t>(bone)].position;
}

void Figures::Sort(const rt::View& view) {
    for (auto& level : levels) level.clear();
    for (int i = 0; i < Count(); ++i) {
        Man& man = men[i];
        const Vec3 hips = man.bones[1].position;
        const float depth = Dot(hips - view.position, view.rotation * Vec3{0, 0, 1});
        constexpr float reach = 1.3f;
        const rt::Bounds around{hips - Vec3{reach, reach, reach}, hips + Vec3{reach, reach, reach}};
        if (!man.isVisible || !view.Sees(around)) continue;
        man.pixelsTall = man.height * view.PixelsPerMetre(std::max(depth, 0.3f));
        levels[man.pixelsTall > 260 ? 0 : man.pixelsTall > 130 ? 1 : 2].push_back(i);
    }
    for (auto& level : levels)
        std::sort(level.begin(), level.end(),
                  [&](int a, int b) { return men[a].pixelsTall > men[b].pixelsTall; });
}

/// Bones as three rows of a matrix each: from the rest pose to the world.
void Figures::FillTable() {
    for (int i = 0; i < Count(); ++i) {
        const Man& man = men[i];
        const float scale = man.height / RestHeight;
        Vec4* row = table.Row(i);
        for (int bone = 0; bone < BoneCount; ++bone) {
            const auto& [rotation, position] = man.bones[bone];
            const rt::Matrix turn = rt::Matrix::Place({}, rotation, {scale, scale, scale});
            const Vec3 offset = position - TransformPoint(turn, Skeleton[bone].position);
            const Vec4* c = turn.columns;
            row[bone * 3] = {c[0].x, c[1].x, c[2].x, offset.x};
            row[bone * 3 + 1] = {c[0].y, c[1].y, c[2].y, offset.y};
            row[bone * 3 + 2] = {c[0].z, c[1].z, c[2].z, offset.z};
        }
        // Head, upper arms, forearms, trunk: ends, radius, and how near a hit does not count.
        const auto at = [&](Bone bone, Vec3 offset = {}) {
            const BonePlace& place = man.bones[static_cast<size_t>(bone)];
            return place.position + place.rotation * (offset * scale);
        };
        const auto put = [&](int part, Vec3 from, Vec3 to, float radius, float nearest) {
            row[FirstShadePart + part * 2] = {from.x, from.y, from.z, radius * scale};
            row[FirstShadePart + part * 2 + 1] = {to.x, to.y, to.z, nearest * scale};
        };
        put(0, at(Bone::Neck, {0, 0.14f, -0.02f}), at(Bone::Neck, {0, 0.19f, -0.01f}), 0.09f, 0.14f);
        put(1, at(Bone::LeftShoulder), at(Bone::LeftElbow), 0.055f, 0.12f);
        put(2, at(Bone::RightShoulder), at(Bone::RightElbow), 0.055f, 0.12f);
        put(3, at(Bone::LeftElbow), at(Bone::LeftHand), 0.043f, 0.10f);
        put(4, at(Bone::RightElbow), at(Bone::RightHand), 0.043f, 0.10f);
        put(5, at(Bone::Body, {0, 0.02f, 0}), at(Bone::Middle, {0, 0.22f, 0}), 0.125f, 0.24f);
        row[BuildColumn] = {man.build * 0.006f, 0, 0, 0};
    }
    table.Upload(Count());
}

void Figures::DrawMen(rt::Program& program, const rt::View& view, Vec3 sun, int level, bool isShadow) {
    program.Set("worldToClip", view.WorldToClip());
    program.Set("sun", sun);
    program.Set("table", table);
    const auto draw = [&](const rt::Mesh& mesh, const std::vector<int>& who, int meshInstances) {
        program.Set("men", who.data(), meshInstances);
        mesh.Draw(0, meshInstances);
    };
    const int shown = isShadow ? std::max(level, 1) : level;
    draw(BodyMesh(shown), levels[level], static_cast<int>(levels[level].size()));
    std::vector<int> sameHair;
    for (int form = 1; form < static_cast<int>(HairForm::Count); ++form) {
        sameHair.clear();
        for (int man : levels[level])
            if (men[man].hair == static_cast<HairForm>(form)) sameHair.push_back(man);
        if (!sameHair.empty())
            draw(HairMesh(static_cast<HairForm>(form), shown), sameHair, static_cast<int>(sameHair.size()));
    }
}

void Figures::Draw(const rt::View& view, Vec3 sun) {
    Sort(view);
    FillTable();
    for (int level = 0; level < BodyLevels; ++level) {
        rt::Program& program = ProgramFor(level == 0 ? Pass::Near : Pass::Far);
        if (levels[level].empty() || !program.Use()) continue;
        rt::ApplyState({});
        program.Set("sheets", sheets);
        program.Set("inks", inkTable);
        program.Set("folds", Folds());
        DrawMen(program, view, sun, level, false);
    }
}

void Figures::DrawShadows(const rt::View& view, Vec3 sun, rt::Color ink) {
    rt::Program& program = ProgramFor(Pass::Shadow);
    if (!program.Use()) return;
    rt::ApplyState({.sides = rt::SurfaceState::Sides::Both});
    program.Set("ink", ink);
    for (int level = 0; level < BodyLevels; ++level)
        if (!levels[level].empty()) DrawMen(program, view, sun, level, true);
}
