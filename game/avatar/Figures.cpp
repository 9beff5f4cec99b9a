/*
 * Bends the shared body and hair into each man's pose on the processor and draws the result with
 * shadows on himself and on the grass. Add and SetLook put his sheet and inks at his number in two
 * shared textures, and SetPose stores his bones. Pose then gathers near men, far men and shadows
 * into three meshes, which Draw and DrawShadows show. Pose therefore has to follow the SetPose
 * calls of a frame. Draw reads the bones again for the shade on near men, so they must not change
 * between Pose and Draw.
 */
#include "game/avatar/Figures.h"

#include <algorithm>
#include <cmath>

#include "game/avatar/SheetLayout.h"
#include "runtime/core/Error.h"
#include "runtime/draw/Material.h"
#include "runtime/draw/Mesh.h"
#include "runtime/draw/Quality.h"

using rt::Vec3;
using rt::Vec4;

namespace {

// Bodies arrive posed: for software drivers skinning here costs a tenth. The colour's red is the number of
// the man.
const char* const vertexShader = R"(
    uniform mat4 worldToClip;
    layout(location = 0) in vec3 position;
    layout(location = 1) in vec3 normal;
    layout(location = 2) in vec2 uv;
    layout(location = 3) in vec4 color;
    out vec3 direction;
    out vec2 place;
    out vec3 at;
    flat out int man;
    void main() {
        direction = normal;
        place = uv;
        at = position;
        man = int(color.x * 255.0 + 0.5);
        gl_Position = worldToClip * vec4(position, 1);
    })";

const char* const fragmentShader = R"(
    precision highp usampler2DArray;
    uniform sampler2D inks, folds;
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

    // His own head, arms and trunk between this point and the sun: four vectors each, see `ShadePart`.
    uniform vec4 shadeParts[24];
    bool IsShaded() {
        float hits = 0.0;
        for (int i = 0; i < 24; i += 4) {
            vec4 from = shadeParts[i], along = shadeParts[i + 1], across = shadeParts[i + 2], limits = shadeParts[i + 3];
            vec3 way = at - from.xyz;
            float u = dot(way, along.xyz), n = dot(way, across.xyz);
            float h = n * n - across.w * (dot(way, way) - u * u - from.w);
            float t = (sqrt(max(h, 0.0)) - n) / across.w;   // where the ray leaves the part
            float place = u + t * along.w;
            hits += h > 0.0 && t > limits.x && place > limits.y && place < limits.z ? 1.0 : 0.0;
        }
        return hits > 0.0;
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
    })";

// The three levels are built together at the first call and kept. `level` is not checked, so it
// has to be 0 to 2.
const rt::MeshData& Body(int level) {
    static const rt::MeshData bodies[] = {BuildBody(0), BuildBody(1), BuildBody(2)};
    return bodies[level];
}

// Built when a form is first wanted at a level, then kept, so the reference stays good. AddMan
// does not ask for Bald.
const rt::MeshData& HairMesh(HairForm form, int level) {
    static std::unique_ptr<rt::MeshData> hairs[static_cast<int>(HairForm::Count)][BodyLevels];
    auto& hair = hairs[static_cast<int>(form)][level];
    if (!hair) hair = std::make_unique<rt::MeshData>(BuildHair(form, level));
    return *hair;
}

/// From the rest pose to the world.
struct BoneMatrix {
    Vec3 x, y, z, offset;   // columns
    Vec3 Move(Vec3 p) const { return x * p.x + y * p.y + z * p.z + offset; }
    Vec3 Turn(Vec3 v) const { return x * v.x + y * v.y + z * v.z; }
};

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
                // One texel here covers two of the sheet. The remainder gives front and back the
                // same strokes: columns 10 and 138 both read as 20.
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
                    // Fades evenly to nothing at 0.10 m from the stroke: 0.05 m from the first
                    // adds 0.17. Strokes that overlap add up, and the sum is held at 1 so that it
                    // fits the byte.
                    fold += strength * std::max(0.f, 1 - across / 0.10f);
                }
                *image.At(column, row) = static_cast<uint8_t>(rt::Clamp01(fold) * 255);
            }
        return rt::Texture(std::move(image), {.isData = true, .readable = true});
    }();
    return texture;
}

}   // namespace

int Figures::Add(const FigureLook& look) {
    // The number becomes his layer in the sheets, his row in the inks and the red byte of his
    // points, so it also has to stay below 256.
    RT_ASSERT(Count() < Most);
    men.emplace_back();
    const int man = Count() - 1;
    // The look comes first, because SetPose needs the height it stores. The empty pose gives him
    // bones before anyone asks for them.
    SetLook(man, look);
    SetPose(man, {});
    return man;
}

void Figures::SetLook(int man, const FigureLook& look) {
    men.at(man).hair = look.face.hair;
    // Bones keep the height they were placed with. After a change of height SetPose has to run
    // again, or scale and joints disagree.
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

/// How tall a man stands in the picture; 0 = not seen.
float Figures::PixelsTall(const Man& man, const rt::View& view) const {
    const Vec3 hips = man.bones[1].position;
    constexpr float reach = 1.3f;
    if (!view.Sees({hips - Vec3{reach, reach, reach}, hips + Vec3{reach, reach, reach}})) return 0;
    // Depth along the view, not distance. The floor of 0.3 keeps the scale positive for a man
    // beside or behind the eye whose box still reaches into the picture.
    const float depth = Dot(hips - view.position, view.rotation * Vec3{0, 0, 1});
    return man.height * view.PixelsPerMetre(std::max(depth, 0.3f));
}

/// Puts a form behind those that are there, in the man's pose.
void Figures::AddPosed(rt::MeshData& mesh, const rt::MeshData& form, int number) const {
    const Man& man = men[number];
    // Build moves the skin along its normals before scaling: 6 mm out at 1, 6 mm in at -1.
    const float scale = man.height / RestHeight, thicker = man.build * 0.006f;
    std::array<BoneMatrix, BoneCount> matrices;
    for (int i = 0; i < BoneCount; ++i) {
        const auto& [turn, position] = man.bones[i];
        BoneMatrix& m = matrices[i];
        m = {turn * Vec3{scale, 0, 0}, turn * Vec3{0, scale, 0}, turn * Vec3{0, 0, scale}, {}};
        // Makes the joint's rest position land exactly on its posed one, so the points around it
        // turn and scale about the joint.
        m.offset = position - m.Turn(Skeleton[i].position);
    }
    // Taken before points are added, since the form's own indexes count from 0: behind 500 points,
    // index 3 becomes 503.
    const auto first = static_cast<uint32_t>(mesh.positions.size());
    for (size_t i = 0; i < form.positions.size(); ++i) {
        const rt::BoneWeights& bones = form.bones[i];
        const Vec3 normal = form.normals[i], point = form.positions[i] + normal * thicker;
        const BoneMatrix& a = matrices[bones.bones[0]];
        Vec3 position = a.Move(point), direction = a.Turn(normal);
        // Zero means that one bone moves the point, which saves a second transform. Otherwise this
        // weight is the second bone's share, 51 being 0.2, and the first gets what is left.
        if (bones.weights[1]) {
            const BoneMatrix& b = matrices[bones.bones[1]];
            const float part = static_cast<float>(bones.weights[1]) / 255;
            position = Lerp(position, b.Move(point), part);
            direction = Lerp(direction, b.Turn(normal), part);
        }
        mesh.positions.push_back(position);
        // Scale and blending change the normal's length; the fragment shader normalizes it.
        mesh.normals.push_back(direction);
    }
    mesh.uv.insert(mesh.uv.end(), form.uv.begin(), form.uv.end());
    mesh.colors.insert(mesh.colors.end(), form.positions.size(), {static_cast<uint8_t>(number), 0, 0});
    for (uint32_t index : form.indexes) mesh.indexes.push_back(first + index);
}

/// A limb between a point and the sun, ready for the shader: a tube that reaches a little beyond its ends.
static void AddShadePart(std::vector<Vec4>& parts, Vec3 sun, Vec3 from, Vec3 to, float radius,
                         float nearest) {
    // The ends must differ, and `sun` must have length 1, because `1 - slope * slope` serves as
    // the squared length of `across`.
    const float length = rt::Length(to - from);
    const Vec3 along = (to - from) / length;
    const float slope = Dot(sun, along);
    const Vec3 across = sun - along * slope;
    parts.push_back({from.x, from.y, from.z, radius * radius});
    parts.push_back({along.x, along.y, along.z, slope});
    // For a limb that points straight at the sun this would be 0, and the shader divides by it.
    parts.push_back({across.x, across.y, across.z, std::max(1 - slope * slope, 1e-4f)});
    parts.push_back({nearest, -0.7f * radius, length + 0.7f * radius, 0});
}

/// What throws shadows on his own body. Hits nearer than the last length do not count: that is the part
/// itself.
std::vector<Vec4> Figures::ShadeParts(const Man& man) const {
    const float scale = man.height / RestHeight;
    const auto at = [&](Bone bone, Vec3 offset = {}) {
        const BonePlace& place = man.bones[static_cast<size_t>(bone)];
        // Offsets are given for a man of rest height; they grow with him and turn with the bone.
        return place.position + place.rotation * (offset * scale);
    };
    std::vector<Vec4> parts;
    const auto add = [&](Vec3 from, Vec3 to, float radius, float nearest) {
        AddShadePart(parts, sunPosedFor, from, to, radius * scale, nearest * scale);
    };
    // Six parts of four vectors fill the 24 of `shadeParts`, so a part more or less means changing
    // the shader too. The head is a tube so short that its added ends make up most of it.
    add(at(Bone::Neck, {0, 0.14f, -0.02f}), at(Bone::Neck, {0, 0.19f, -0.01f}), 0.09f, 0.14f);
    // The last length is just above the arm's thickness, 0.12 against 0.11, so a ray straight
    // across the arm does not count the arm itself.
    add(at(Bone::LeftShoulder), at(Bone::LeftElbow), 0.055f, 0.12f);
    add(at(Bone::RightShoulder), at(Bone::RightElbow), 0.055f, 0.12f);
    add(at(Bone::LeftElbow), at(Bone::LeftHand), 0.043f, 0.10f);
    add(at(Bone::RightElbow), at(Bone::RightHand), 0.043f, 0.10f);
    add(at(Bone::Body, {0, 0.02f, 0}), at(Bone::Middle, {0, 0.22f, 0}), 0.125f, 0.24f);
    return parts;
}

static void Empty(rt::MeshData& mesh) {   // keeps the memory
    mesh.positions.clear(), mesh.normals.clear(), mesh.uv.clear(), mesh.colors.clear(), mesh.indexes.clear(),
        mesh.parts.clear();
}

/// Lays a form flat on the grass: each point slides along the light.
static Vec3 OnGrass(Vec3 p, Vec3 light) {
    // The light must not be level, as this divides by `light.y`. With light (0.6, 0.8, 0) a point
    // 1.6 up moves by -1.2 in x, and a point on the ground stays.
    return {p.x - light.x * p.y / light.y, 0, p.z - light.z * p.y / light.y};
}

void Figures::Pose(const rt::View& view, Vec3 sun, const Vec3* secondLight) {
    // Kept, since LayShadows, ShadeParts and Draw must use the same sun.
    sunPosedFor = sun;
    for (rt::MeshData& mesh : next) Empty(mesh);
    nearOnes.clear();
    for (int i = 0; i < Count(); ++i)
        if (men[i].isVisible) AddMan(i, PixelsTall(men[i], view), view);
    // Runs once after the last man, because it flattens the whole mesh. Without a second light
    // there is one shadow a man.
    LayShadows(next[2], secondLight);
    nearMen.Swap(next[0]);
    farMen.Swap(next[1]);
    shadows.Swap(next[2]);
}

void Figures::AddMan(int number, float pixelsTall, const rt::View& view) {
    auto& [near, far, shadow] = next;
    // Near men have smooth prints and throw shadows on themselves. What weak devices save first.
    const bool isNear = pixelsTall > (rt::Quality::Level() > 0 ? 260 : 600);
    const auto add = [&](rt::MeshData& mesh, int level) {
        AddPosed(mesh, Body(level), number);
        if (men[number].hair != HairForm::Bald) AddPosed(mesh, HairMesh(men[number].hair, level), number);
    };
    constexpr Vec3 shadowReach{4, 1.3f, 4};   // who is outside may still throw one into the picture
    const Vec3 hips = men[number].bones[1].position;
    // Stands before the return below, so that a man out of the picture can still add his shadow.
    // Levels 1 and 2 are fine enough for an outline.
    if (view.Sees({hips - shadowReach, hips + shadowReach})) add(shadow, isNear ? 1 : 2);
    if (pixelsTall <= 0) return;

    const auto firstIndex = static_cast<uint32_t>(near.indexes.size());
    // Level and nearness are judged apart: a man of 500 pixels gets level 0 but counts as far
    // where the limit is 600.
    add(isNear ? near : far, pixelsTall > 450 ? 0 : pixelsTall > 130 ? 1 : 2);   // small triangles cost most
    if (!isNear) return;
    // Body and hair together form one part. Part i belongs to `nearOnes[i]`, and Draw relies on
    // that, so both lists grow together.
    near.parts.push_back({firstIndex, static_cast<uint32_t>(near.indexes.size()) - firstIndex});
    nearOnes.push_back(number);
}

void Figures::LayShadows(rt::MeshData& shadow, const Vec3* secondLight) const {
    shadow.normals.clear(), shadow.uv.clear(), shadow.colors.clear();   // a shadow needs none
    // Both counts are taken before the copies are added, or the loops would run on into their own
    // output.
    const auto corners = static_cast<uint32_t>(shadow.positions.size());
    const size_t triangles = shadow.indexes.size();
    // The second light goes first, while the points still stand; once laid flat they have no
    // height to slide by.
    for (uint32_t i = 0; secondLight && i < corners; ++i)
        shadow.positions.push_back(OnGrass(shadow.positions[i], *secondLight));
    // The copied triangles need the copied points: with 900 corners, index 5 becomes 905.
    for (size_t i = 0; secondLight && i < triangles; ++i)
        shadow.indexes.push_back(shadow.indexes[i] + corners);
    for (uint32_t i = 0; i < corners; ++i) shadow.positions[i] = OnGrass(shadow.positions[i], sunPosedFor);
}

void Figures::Draw(const rt::View& view) {
    static rt::Shader shader("figures", vertexShader, fragmentShader);
    for (const bool isNear : {true, false}) {
        const rt::Mesh& mesh = isNear ? nearMen : farMen;
        rt::Keywords keywords;
        keywords.Set("NEAR", isNear);
        rt::Program& program = shader.WithKeywords(keywords.Bits());
        // A group with no triangles, or whose program cannot be used, is left out without stopping
        // the other.
        if (mesh.Data().indexes.empty() || !program.Use()) continue;
        rt::ApplyState({});
        program.Set("worldToClip", view.WorldToClip());
        program.Set("sun", sunPosedFor);
        program.Set("sheets", sheets);
        program.Set("inks", inkTable);
        program.Set("folds", Folds());
        // Far men go in one call. Near men need one each, as `shadeParts` holds the limbs of a
        // single man.
        if (!isNear) mesh.Draw();
        for (size_t i = 0; isNear && i < nearOnes.size(); ++i) {
            const auto parts = ShadeParts(men[nearOnes[i]]);
            program.Set("shadeParts", parts.data(), static_cast<int>(parts.size()));
            mesh.Draw(static_cast<int>(i));
        }
    }
}

void Figures::DrawShadows(const rt::View& view, rt::Color ink) {
    static const rt::Material flat(rt::Shader::Flat(), "shadows of men");
    rt::ShaderValues scene;
    scene.SetMatrix("worldToClip", view.WorldToClip());
    scene.SetColor("ink", ink);
    // Shadows of both lights lie in this one mesh at height 0, so a single draw in one ink shows
    // them.
    DrawMesh(shadows, 0, flat, {}, &scene);
}
