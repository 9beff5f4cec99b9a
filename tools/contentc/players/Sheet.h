#pragma once

#include <cmath>

#include "tools/contentc/players/Rig.h"

/// Where the parts of a body lie on its composed texture, 1024 x 512 texels counted from the top left. The
/// game puts numbers, names and logos at fixed places; the meshes come to them.
///
///     0         177        354 360       512        640        768          1024
///     +---------+----------+   +---------+----------+----------+------------+
///     | shirt,  | shirt,   |   | socks   | arms and legs       | head,      |
///     | back    | front    |   |         +----------+----------+ unrolled   |
///     +---------+----------+   +---------+ boot     | hand     |            |
///     | shorts  | shorts   |   | right   |          |          |            |
///     +---------+----------+   | sleeve  +----------+----------+------------+
///     | left    | plain    |   +---------+ mouth, teeth
///     | sleeve  | patches  |
///
/// `On...` take a point of the rest pose to its texel; the painters go the other way.
namespace content::figure::sheet {

using rt::Vec2;
using rt::Vec3;

constexpr Vec2 Uv(Vec2 texel) {
    return {texel.x / 1024, 1 - texel.y / 512};
}

constexpr float BackMiddle = 88, FrontMiddle = 265, Across = 350;   // texels; texels a metre
constexpr float ShirtTop = 1.53f, ShirtDown = 338;
constexpr float ShortsTop = 0.99f, ShortsRow = 203, ShortsDown = 455;

/// Both sides read unmirrored from outside.
constexpr float Column(float x, bool isFront) {
    const float out = rt::Clamp(x * Across, -82, 82);
    return isFront ? FrontMiddle + out : BackMiddle - out;
}
constexpr float XOfColumn(float column) {
    return column < 177 ? (BackMiddle - column) / Across : (column - FrontMiddle) / Across;
}
constexpr Vec2 OnShirt(Vec3 p, bool isFront) {
    return {Column(p.x, isFront), rt::Clamp((ShirtTop - p.y) * ShirtDown, 2, 196)};
}
constexpr Vec2 OnShorts(Vec3 p, bool isFront) {
    return {Column(p.x, isFront), ShortsRow + std::max((ShortsTop - p.y) * ShortsDown, 6.f)};
}

constexpr float SockMiddle = 436, SockRow = 36, SockTop = 0.44f, SockDown = 350;
inline Vec2 OnSock(Vec3 p, bool) {
    return {SockMiddle + (p.x - std::copysign(0.1f, p.x)) * 600, SockRow + (SockTop - p.y) * SockDown};
}

/// Along a sleeve: the short one with its cuff, and behind it the rest of a long one.
constexpr float SleeveStart = 0.215f, SleeveEnd = 0.378f, LongStart = 0.35f, LongEnd = 0.715f;
constexpr float ShortFrom = 6, ShortTo = 86, LongFrom = 96, LongTo = 140;
constexpr float RightSleeveRow = 266;
inline Vec2 OnSleeve(Vec3 p, bool isFront, bool isLongPart) {
    const float out = std::abs(p.x);
    const float along = isLongPart ? rt::Lerp(LongFrom, LongTo, Ramp(out, LongStart, LongEnd))
                                   : rt::Lerp(ShortFrom, ShortTo, Ramp(out, SleeveStart, SleeveEnd));
    const float round = std::abs(std::atan2(p.z, p.y - 1.436f)) / Pi * (isFront ? 62 : -62);   // 0 on top
    return p.x > 0 ? Vec2{along, 435 + round} : Vec2{430 + round, RightSleeveRow + along};
}

constexpr Vec2 ShirtPatch{205, 440}, TrimPatch{265, 440}, InsidePatch{325, 440};
constexpr Vec2 SkinPatch{640, 64}, MouthPatch{544, 420}, TeethPatch{608, 420};

constexpr float BootHeel = 0.065f, BootAlong = 880, BootUp = 1000;
constexpr Vec2 OnBoot(Vec3 p, bool) {
    return {518 + std::min(p.y, 0.116f) * BootUp, 132 + (BootHeel - p.z) * BootAlong};
}
constexpr float HandStart = 0.66f, HandAlong = 800;
inline Vec2 OnHand(Vec3 p, bool) {
    return {704 + p.z * 700, 132 + (std::abs(p.x) - HandStart) * HandAlong};
}

/// `turn`: 0 in front, 0.5 behind, positive towards his left. The front third takes 160 of 256 texels.
constexpr float HeadTop = 1.80f, HeadDown = 900;
inline Vec2 OnHead(float turn, float y) {
    const float out = std::abs(turn), texels = out < 1.f / 6 ? out * 480 : 80 + (out - 1.f / 6) * 132;
    return {896 + std::copysign(texels, turn), std::min((HeadTop - y) * HeadDown, 322.f)};
}
inline float TurnOfHeadColumn(float fromMiddle) {
    const float out = std::abs(fromMiddle);
    return std::copysign(out < 80 ? out / 480 : 1.f / 6 + (out - 80) / 132, fromMiddle);
}

}   // namespace content::figure::sheet
