#include "football/bodies/Goals.h"

#include "football/world/State.h"

namespace football {
namespace {

/// Seen from above.
struct Wall {
    Vec2 from, to;
};

// Of the goal at +x: from post to post, round the back.
constexpr float PostX = 55, PostY = 3.73f, BackX = NetBox::Line + NetBox::Depth, BackY = NetBox::Width / 2;
constexpr Wall Walls[] = {
    {{PostX, PostY}, {BackX, BackY}}, {{BackX, BackY}, {BackX, -BackY}}, {{BackX, -BackY}, {PostX, -PostY}}};

// Where one turns round its corners.
constexpr float Clear = 0.7f;   // m
constexpr Vec2 Turns[] = {{PostX - Clear, PostY},
                          {BackX + Clear, BackY + Clear},
                          {BackX + Clear, -BackY - Clear},
                          {PostX - Clear, -PostY}};

bool Crosses(const Wall& one, const Wall& other) {
    const Vec2 way = one.to - one.from, wall = other.to - other.from;
    return Cross(way, other.from - one.from) * Cross(way, other.to - one.from) < 0 &&
           Cross(wall, one.from - other.from) * Cross(wall, one.to - other.from) < 0;
}

bool IsBarred(Vec2 from, Vec2 to) {
    constexpr float Shoulder = 0.4f;   // m that the walls are longer for who passes them
    return std::ranges::any_of(Walls, [&](const Wall& wall) {
        const Vec2 more = Unit(wall.to - wall.from) * Shoulder;
        return Crosses({from, to}, {wall.from - more, wall.to + more});
    });
}

/// m on the shortest way with so many turns at most; `first` is where its first piece ends.
float ShortestWay(Vec2 from, Vec2 to, int turns, Vec2& first) {
    first = to;
    if (!IsBarred(from, to)) return Distance(from, to);
    float shortest = 1e6f;
    for (const Vec2 turn : Turns) {
        if (turns == 0 || IsBarred(from, turn)) continue;
        Vec2 next;
        const float way = Distance(from, turn) + ShortestWay(turn, to, turns - 1, next);
        if (way < shortest) shortest = way, first = turn;
    }
    return shortest;
}

Vec2 WayNearGoal(Vec2 from, Vec2 to) {
    const float side = std::fabs(from.x) > std::fabs(to.x) ? from.x : to.x;
    const auto mirrored = [&](Vec2 place) { return Vec2{side < 0 ? -place.x : place.x, place.y}; };
    Vec2 first;
    const float way = ShortestWay(mirrored(from), mirrored(to), 2, first);
    return first == mirrored(to) ? to - from : Unit(mirrored(first) - from) * way;
}

/// One end of his body is too near to that wall, or through it. He is on the side where his root is.
void HoldUp(Player& player, Vec2 end, const Wall& wall) {
    constexpr float Room = 0.45f, Softly = 0.01f;   // m; m in a frame
    const Vec2 along = wall.to - wall.from;
    const Vec2 near = wall.from + along * Clamp01(Dot(end - wall.from, along) / Dot(along, along));
    const float side = Crosses({player.position.Flat(), end}, wall) ? -1.0f : 1.0f;
    const float deep = Room - side * Distance(end, near);
    if (deep <= 0) return;
    const Vec2 out = Unit(end - near) * side;
    const float into = std::max(-Dot(player.velocity.Flat(), out), 0.0f);
    const Vec3 step = Raise(out * std::min(deep, into * FrameTime + Softly), 0);
    player.position += step;
    player.body.act.from += step;   // if he dives
    player.velocity += Raise(out * into, 0);
}

}   // namespace

Vec2 WayRoundNets(Vec2 from, Vec2 to) {
    const bool isNear = std::max(std::fabs(from.x), std::fabs(to.x)) > PostX - Clear;
    return isNear ? WayNearGoal(from, to) : to - from;
}

void KeepOffGoal(Player& player, Vec2 body) {
    constexpr float Near = 1.5f;   // m
    const float side = player.position.x < 0 ? -1.0f : 1.0f;
    if (player.position.x * side < PostX - Near || std::fabs(player.position.y) > PostY + Near) return;
    for (const Wall& wall : Walls) {
        const Wall here{{wall.from.x * side, wall.from.y}, {wall.to.x * side, wall.to.y}};
        HoldUp(player, player.position.Flat() + body, here);
        if (!player.onFeet) HoldUp(player, player.position.Flat() - body, here);
    }
}

}   // namespace football
