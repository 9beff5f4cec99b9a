/*
 * Shows how the goal nets give way to the ball, as a few dents per goal laid over a net at rest.
 * While the ball pushes a panel, MoveNets sets the dent's depth straight from the ball's place;
 * once it lets go, the dent swings out as a damped spring. WriteNets adds the dents to the resting
 * vertices and turns them into pitch coordinates. Nothing here acts back on the ball.
 */
#include "football/world/Nets.h"

#include <algorithm>

namespace football {
namespace {

constexpr float Swing = 13, Damping = 0.22f;   // 1/s; at rest after 2 s
constexpr float Wide = 1.0f;                   // m; how far a dent reaches

/// A goal's own axes: x across, y up, z back.
Vec3 ToGoal(Vec3 p) {
    // The second goal is the first one turned by half a turn, so x changes its sign with the goal.
    // ToPitch must stay the exact inverse.
    return p.x > 0 ? Vec3{-p.y, p.z, p.x - NetBox::Line} : Vec3{p.y, p.z, -NetBox::Line - p.x};
}
Vec3 ToPitch(Vec3 p, int goal) {
    return goal == 0 ? Vec3{NetBox::Line + p.z, -p.x, p.y} : Vec3{-NetBox::Line - p.z, p.x, p.y};
}

std::array<Vec3, Nets::Vertices> MakeRest() {
    std::array<Vec3, Nets::Vertices> rest;
    constexpr float W = NetBox::Width, H = NetBox::Height, D = NetBox::Depth;
    int i = 0;
    // Roof, both sides, back: 75 + 50 + 75 vertices. Points on a seam occur once in each panel
    // that meets there.
    for (int v = 0; v < 5; ++v)
        for (int u = 0; u < 15; ++u) rest[i++] = {-W / 2 + u * W / 14, H, D - v * D / 4};
    for (const float side : {-W / 2, W / 2})
        for (int v = 0; v < 5; ++v)
            for (int u = 0; u < 5; ++u) rest[i++] = {side, H - v * H / 4, u * D / 4};
    for (int v = 0; v < 5; ++v)
        for (int u = 0; u < 15; ++u) rest[i++] = {-W / 2 + u * W / 14, H - v * H / 4, D};
    return rest;
}
const std::array<Vec3, Nets::Vertices> Rest = MakeRest();

/// Share of a dent that a point of the net follows. It depends only on the place, so seams stay closed; the
/// pegs in the ground and the frame hold their edges.
float Follows(const Bulge& bulge, Vec3 point) {
    const float held = Smooth(point.z / 0.6f) * Smooth(point.y / 0.45f);
    const Vec3 off = point - bulge.centre;
    // A point 1 m from the centre follows with 0.37 of the depth, one 2 m away with 0.02, before
    // the held edges reduce it.
    return held * std::exp(-Dot(off, off) / (Wide * Wide));
}

/// The net between four vertices is flat: so much deeper must they go for it to lie on the ball.
float Deepening(const Bulge& bulge) {
    const float cellU = bulge.out.x != 0 ? NetBox::Depth / 4 : NetBox::Width / 14;
    const float cellV = bulge.out.y != 0 ? NetBox::Depth / 4 : NetBox::Height / 4;
    const Vec3 u = bulge.out.x != 0 ? Vec3{0, 0, 1} : Vec3{1, 0, 0};
    const Vec3 v = bulge.out.y != 0 ? Vec3{0, 0, 1} : Vec3{0, 1, 0};
    float follows = 0;
    for (const float i : {-0.5f, 0.5f})
        for (const float k : {-0.5f, 0.5f})
            follows += Follows(bulge, bulge.centre + u * (i * cellU) + v * (k * cellV)) / 4;
    // If the corners of a cell around the centre follow by 0.8 on average, the dent is made 1.25
    // times as deep. The lower limit caps this at about 2.9 near frame and ground, where hardly
    // anything follows.
    return 1 / std::max(follows, 0.35f);
}

void Press(Nets& nets, int goal, Vec3 centre, Vec3 out, float depth, int frame) {
    if (depth <= 0) return;
    Bulge* chosen = nullptr;
    // A dent goes on only if the same panel was pressed in this frame or the one before, so frames
    // must be counted without gaps. Otherwise the shallowest dent is given up, whose loss shows
    // least.
    for (Bulge& bulge : nets.bulges[goal])
        if (bulge.out == out && bulge.touched >= frame - 1) chosen = &bulge;
    if (!chosen) {
        chosen = &*std::min_element(
            nets.bulges[goal].begin(), nets.bulges[goal].end(),
            [](const Bulge& a, const Bulge& b) { return std::fabs(a.depth) < std::fabs(b.depth); });
        chosen->depth = 0;
    }
    // The speed is kept for the moment the ball lets go: the spring starts from it.
    chosen->speed = (depth - chosen->depth) / FrameTime;
    chosen->depth = depth;
    chosen->centre = centre;
    chosen->out = out;
    chosen->touched = frame;
}

void PressPanels(Nets& nets, const Ball& ball, int frame) {
    constexpr float half = NetBox::Width / 2, r = 0.11f;
    const int goal = ball.position.x > 0 ? 0 : 1;
    const Vec3 at = ToGoal(ball.position);
    const float side = goal == 0 ? -1.0f : 1.0f;   // local x of world y
    const bool inside = ball.net == NetSide::Inside;
    const float turn = inside ? 1 : -1;
    const auto panel = [&](Vec3 normal, float plane, float along) {
        // Inside, a ball at 2.25 m pushes the back panel at 2.3 m out by 2.25 + 0.11 - 2.3 = 0.06
        // m. From outside the signs swap, and turn points the dent into the goal.
        const float depth = (inside ? along + r - plane : plane + r - along);
        Press(nets, goal, at + normal * (plane - along), normal * turn, depth, frame);
    };
    if (inside || ball.net == NetSide::BehindBack) panel({0, 0, 1}, NetBox::Depth, at.z);
    if (inside || ball.net == NetSide::OnTop) panel({0, 1, 0}, NetBox::Height, at.y);
    if (inside || ball.net == NetSide::BesideRight) panel({side, 0, 0}, half, side * at.x);
    if (inside || ball.net == NetSide::BesideLeft) panel({-side, 0, 0}, half, -side * at.x);
}

}   // namespace

void MoveNets(Nets& nets, const Ball& ball, const BallStep& step, int frame) {
    if (step.net) {
        nets.touched = frame;
        PressPanels(nets, ball, frame);
    }
    for (auto& net : nets.bulges)
        for (Bulge& bulge : net) {
            // Dents pressed just now already have their depth from the ball; the spring would pull
            // them off it.
            if (bulge.touched == frame || bulge.depth == 0) continue;
            bulge.speed -= (Swing * Swing * bulge.depth + 2 * Damping * Swing * bulge.speed) * FrameTime;
            bulge.depth += bulge.speed * FrameTime;
            if (frame - bulge.touched > 200) bulge.depth = bulge.speed = 0;
        }
}

void WriteNets(const Nets& nets, float* vertices) {
    for (int goal = 0; goal < 2; ++goal) {
        std::array<Vec3, Nets::Vertices> net = Rest;
        for (const Bulge& bulge : nets.bulges[goal]) {
            if (bulge.depth == 0) continue;
            const Vec3 dent = bulge.out * (bulge.depth * Deepening(bulge));
            // Measured from Rest, not from the net already dented, so the order of the dents
            // doesn't matter.
            for (int i = 0; i < Nets::Vertices; ++i) net[i] += dent * Follows(bulge, Rest[i]);
        }
        for (const Vec3& point : net) {
            const Vec3 at = ToPitch(point, goal);
            *vertices++ = at.x;
            *vertices++ = at.y;
            *vertices++ = at.z;
        }
    }
}

}   // namespace football
