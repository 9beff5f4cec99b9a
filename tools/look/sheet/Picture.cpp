/*
 * Casts rays at coloured capsules over green ground and writes the result as an RGB image with
 * libpng. The Add functions append capsules to a list that the caller owns; Draw sends one ray per
 * pixel through Shade, which asks Cast for the nearest capsule and chooses between it, the ground
 * at z = 0 and the sky. Draw can fill several cells before Save writes the pixels.
 */
#include "tools/look/sheet/Picture.h"

#include <png.h>

#include <cstring>

#include "football/world/Ball.h"

namespace sheet {
namespace {

using namespace football;

// A distance left at 1e9 means that nothing was met, which Shade tests with 1e8.
struct Hit {
    float distance = 1e9f;
    Vec3 normal;
    Colour colour;
};

/// Distance along the ray to a capsule, or a negative number.
float MeetCapsule(Vec3 from, Vec3 along, const Solid& solid) {
    // Needs `along` of unit length, as the quadratic leaves out its square. A start inside the
    // capsule also gives a negative number, so Cast passes over it.
    const Vec3 ba = solid.b - solid.a, oa = from - solid.a;
    const float r = solid.radius, baba = Dot(ba, ba), bard = Dot(ba, along), baoa = Dot(ba, oa);
    const float rdoa = Dot(along, oa), oaoa = Dot(oa, oa);
    if (baba > 1e-8f) {
        const float a = baba - bard * bard;
        float b = baba * rdoa - baoa * bard;
        float c = baba * oaoa - baoa * baoa - r * r * baba;
        float h = b * b - a * c;
        if (h < 0) return -1;
        const float t = (-b - std::sqrt(h)) / std::max(a, 1e-9f);
        const float y = baoa + t * bard;
        if (y > 0 && y < baba) return t;
        // The endless cylinder is met beyond one end of the segment, so the round cap there
        // decides: a for y <= 0, otherwise b.
        const Vec3 oc = y <= 0 ? oa : from - solid.b;
        b = Dot(along, oc);
        c = Dot(oc, oc) - r * r;
        h = b * b - c;
        return h > 0 ? -b - std::sqrt(h) : -1;
    }
    const float h = rdoa * rdoa - oaoa + r * r;
    return h > 0 ? -rdoa - std::sqrt(h) : -1;
}

Hit Cast(Vec3 from, Vec3 along, const std::vector<Solid>& solids) {
    Hit first;
    for (const Solid& solid : solids) {
        const float distance = MeetCapsule(from, along, solid);
        if (distance < 0 || distance >= first.distance) continue;
        const Vec3 at = from + along * distance, ba = solid.b - solid.a;
        // Finds the nearest point of the axis, 0 at a and 1 at b. The hit lies one radius from it,
        // so dividing by the radius gives a unit normal. The floor of 1e-9 keeps a ball, whose ba
        // is zero, from dividing by zero.
        const float share = Clamp01(Dot(at - solid.a, ba) / std::max(Dot(ba, ba), 1e-9f));
        first = {distance, (at - solid.a - ba * share) / solid.radius, solid.colour};
    }
    return first;
}

Colour Shade(Vec3 from, Vec3 along, const std::vector<Solid>& solids) {
    static const Vec3 sun = Unit(Vec3{-0.4f, -0.5f, 1});
    const Hit hit = Cast(from, along, solids);
    const float ground = along.z < 0 ? -from.z / along.z : 1e9f;
    if (ground < hit.distance) {
        const Vec3 at = from + along * ground;
        const auto line = [](float v) { return std::fabs(std::remainder(v, 0.5f)) < 0.008f; };
        float light = line(at.x) || line(at.y) ? 0.8f : 1;
        // Only the grass receives shadows; capsules are lit by the angle of their normal alone.
        if (Cast(at + sun * 0.001f, sun, solids).distance < 1e8f) light *= 0.55f;
        return {0.45f * light, 0.72f * light, 0.45f * light};
    }
    if (hit.distance > 1e8f) return {0.85f, 0.9f, 0.95f};
    const float light = 0.45f + 0.55f * std::max(0.0f, Dot(hit.normal, sun));
    return {hit.colour.r * light, hit.colour.g * light, hit.colour.b * light};
}

}   // namespace

void Picture::Draw(int left, int top, int cellWidth, int cellHeight, const View& view,
                   const std::vector<Solid>& solids) {
    const float yaw = Radians(view.yaw), pitch = Radians(view.pitch);
    const Vec3 along{-std::sin(yaw) * std::cos(pitch), std::cos(yaw) * std::cos(pitch), -std::sin(pitch)};
    const Vec3 right = Unit(Cross(along, Vec3{0, 0, 1})), up = Cross(right, along);
    const float scale = view.metres / cellHeight;
    // Stops one pixel short, so the last row and column keep the constructor's white and part the
    // cells.
    for (int y = 0; y < cellHeight - 1; ++y)
        for (int x = 0; x < cellWidth - 1; ++x) {
            // Rays are parallel and start on a plane 20 m before the centre, so distance does not
            // shrink a figure. Image rows count downwards, hence cellHeight / 2 - y.
            const Vec3 from = view.centre - along * 20 + right * ((x - cellWidth / 2) * scale) +
                              up * ((cellHeight / 2 - y) * scale);
            const Colour colour = Shade(from, along, solids);
            uint8_t* pixel = &pixels[((top + y) * width + left + x) * 3];
            pixel[0] = static_cast<uint8_t>(255 * Clamp01(colour.r));
            pixel[1] = static_cast<uint8_t>(255 * Clamp01(colour.g));
            pixel[2] = static_cast<uint8_t>(255 * Clamp01(colour.b));
        }
}

void Picture::Save(const std::string& file) const {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = width;
    image.height = height;
    image.format = PNG_FORMAT_RGB;
    png_image_write_to_file(&image, file.c_str(), 0, pixels.data(), 0, nullptr);
}

void AddMan(std::vector<Solid>& solids, const Pose& pose, float height, Colour shirt) {
    const Colour skin{0.9f, 0.68f, 0.52f}, shorts{0.95f, 0.95f, 0.95f}, boot{0.15f, 0.15f, 0.2f};
    const Colour trunk[] = {shorts, shirt, shirt, skin, skin, skin},
                 side[] = {shirt, skin, skin, shorts, shirt, boot};
    const Limbs limbs = LimbsOf(pose, height);
    for (int i = 0; i < static_cast<int>(limbs.size()); ++i) {
        // Relies on the order of LimbsOf: six limbs of the trunk, then the left side, then the
        // right from 12 on. Limb 13 takes side[1], skin.
        const Colour colour = i < 6 ? trunk[i] : side[i % 6];
        const float light = i >= 6 && i < 12 ? 0.62f : 1;
        solids.push_back({limbs[i], {colour.r * light, colour.g * light, colour.b * light}});
    }
}

void AddBall(std::vector<Solid>& solids, Vec3 centre) {
    solids.push_back({{centre, centre, 0.11f}, {1, 1, 0.6f}});
}

void AddGoal(std::vector<Solid>& solids, float side) {
    constexpr float half = NetBox::Width / 2, high = NetBox::Height, front = NetBox::Line,
                    back = front + NetBox::Depth, post = 0.06f, string = 0.008f;
    constexpr int Strings = 8;
    const auto add = [&](Vec3 a, Vec3 b, float radius) {
        // Points are given for the goal at +x; a `side` of -1 mirrors them.
        solids.push_back({{{a.x * side, a.y, a.z}, {b.x * side, b.y, b.z}, radius}, {1, 1, 1}});
    };
    add({front, -half, high}, {front, half, high}, post);
    for (const float y : {-half, half}) add({front, y, 0}, {front, y, high}, post);
    for (int i = 0; i <= Strings; ++i) {
        const float share = static_cast<float>(i) / Strings, z = high * share, x = Mix(front, back, share);
        add({back, -half, z}, {back, half, z}, string);
        add({back, Mix(-half, half, share), 0}, {back, Mix(-half, half, share), high}, string);
        for (const float y : {-half, half}) {
            add({front, y, z}, {back, y, z}, string);
            add({x, y, 0}, {x, y, high}, string);
        }
    }
}

}   // namespace sheet
