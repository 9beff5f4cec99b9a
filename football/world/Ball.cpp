#include "football/world/Ball.h"

#include <array>
#include <optional>

namespace football {
namespace {

constexpr float Drag = 0.015f;          // per metre
constexpr float GrassHeight = 0.025f;   // the grass brakes and turns a ball this close to the ground
constexpr float PostReach = 0.18f;      // radius of a post and of the ball
constexpr float NetLoss = 0.96f;        // of the speed, for each step in the net

/// A function of one number, looked up: flights are foreseen by the thousand. Off by less than a millimetre
/// on a ball's whole way.
template <int Steps>
class Table {
public:
    template <typename Function>
    Table(float end, Function function) : perStep(Steps / end) {
        for (int i = 0; i <= Steps; ++i)
            values[i] = static_cast<float>(function(static_cast<double>(end) * i / Steps));
    }
    float operator()(float x) const {
        const float at = x > 0 ? std::min(x * perStep, Steps - 0.001f) : 0;   // also for what is no number
        const int i = static_cast<int>(at);
        return values[i] + (values[i + 1] - values[i]) * (at - static_cast<float>(i));
    }

private:
    float perStep;
    std::array<float, Steps + 1> values;
};

/// Acceleration by spin at a speed, as a factor of spin x direction.
const Table<280> Lift(70, [](double speed) {
    return 0.3 * std::pow(std::sin(0.94 * 3.14159265 * speed / 70), 2.6);
});

/// Grip of the grass by the distance from its tips.
const Table<250> Grip(1, [](double depth) { return std::pow(depth, 0.7); });

/// Share of `way` after which a point comes within `reach` of the origin, both across the axis of a post.
std::optional<float> FirstTouch(Vec2 start, Vec2 way, float reach) {
    const float a = Dot(way, way), b = Dot(start, way), c = Dot(start, start) - reach * reach;
    if (c <= 0) return b < 0 ? std::optional(0.0f) : std::nullopt;   // already there: only if it comes nearer
    const float root = b * b - a * c;
    if (b >= 0 || root < 0) return std::nullopt;
    const float share = (-b - std::sqrt(root)) / a;
    return share <= 1 ? std::optional(share) : std::nullopt;
}

struct FrameHit {
    float share = 2;   // of the step's way
    bool bar = false;
    float postY = 0;
};

FrameHit FindFrame(const Ball& ball, Vec3 way, const BallRules& rules) {
    FrameHit first;
    const float line = ball.position.x < 0 ? -rules.goalLine : rules.goalLine;
    const Vec3 start = ball.position - Vec3{line, 0, 0};
    const auto keep = [&](std::optional<float> share, bool bar, float postY) {
        if (!share || *share >= first.share) return;
        const Vec3 at = start + way * *share;
        if (bar ? std::fabs(at.y) > rules.goalHalfWidth : at.z > rules.goalHeight) return;
        first = {*share, bar, postY};
    };
    for (const float y : {-rules.goalHalfWidth, rules.goalHalfWidth})
        keep(FirstTouch({start.x, start.y - y}, way.Flat(), PostReach), false, y);
    keep(FirstTouch({start.x, start.z - rules.goalHeight}, {way.x, way.z}, PostReach), true, 0);
    return first;
}

/// Bounces off post or bar. Returns the share of the step that is left.
float StrikeFrame(Ball& ball, const BallRules& rules, BallStep& step) {
    const Vec3 way = ball.velocity * FrameTime;
    if (std::fabs(std::fabs(ball.position.x) - rules.goalLine) > PostReach + std::fabs(way.x)) return 1;
    const FrameHit hit = FindFrame(ball, way, rules);
    if (hit.share > 1) return 1;

    ball.position += way * hit.share;
    const float line = ball.position.x < 0 ? -rules.goalLine : rules.goalLine;
    const Vec2 across = hit.bar ? Vec2{ball.position.x - line, ball.position.z - rules.goalHeight}
                                : Vec2{ball.position.x - line, ball.position.y - hit.postY};
    Vec3& m = ball.velocity;
    const Vec2 v{m.x, hit.bar ? m.z : m.y};
    const Vec2 away = Unit(across);
    step.woodwork = std::max(step.woodwork, -Dot(v, away));
    step.bar = hit.bar;
    const Vec2 after = Unit(away * 1.1f + Unit(v)) * (0.8f * Length(v));
    m.x = after.x;
    (hit.bar ? m.z : m.y) = after.y;
    return 1 - hit.share;
}

/// A panel pushed out by `depth` along `out` pulls like a damped spring, stiffer near its pegs.
void PushPanel(Ball& ball, Vec3 out, float depth, bool roof, BallStep& step) {
    if (depth <= 0) return;
    const float w = roof ? 16 : 16 * (1 + 1.2f * std::max(0.0f, 1 - ball.position.z / 0.8f));
    const float speed = Dot(ball.velocity, out);
    ball.velocity += out * (-(w * w * depth + 2 * w * speed) * FrameTime);
    ball.velocity *= NetLoss;
    step.net = true;
}

/// The side from which a ball outside comes to the box of the net, when its way ended in there.
NetSide EntrySide(Vec3 before, Vec3 local, float r) {
    constexpr float half = NetBox::Width / 2;
    if (before.x >= NetBox::Depth + r) return NetSide::BehindBack;
    if (before.z >= NetBox::Height + r) return NetSide::OnTop;
    if (before.y >= half + r) return NetSide::BesideRight;
    if (before.y <= -half - r) return NetSide::BesideLeft;
    return local.x < 0 ? NetSide::Outside : NetSide::Inside;
}

/// `before` and the ball in the goal's own axes: x behind the line, y across, z up.
void MeetNet(Ball& ball, Vec3 before, const BallRules& rules, BallStep& step) {
    constexpr float half = NetBox::Width / 2;
    const float side = ball.position.x < 0 ? -1.0f : 1.0f;
    const auto toGoal = [&](Vec3 p) { return Vec3{p.x * side - NetBox::Line, p.y, p.z}; };
    const Vec3 local = toGoal(ball.position);
    const float r = rules.radius;
    const bool near = local.x > -r && local.x < NetBox::Depth + r && std::fabs(local.y) < half + r &&
                      local.z < NetBox::Height + r;
    if (ball.net == NetSide::Outside && near) ball.net = EntrySide(toGoal(before), local, r);
    if (ball.net == NetSide::Inside ? local.x < -r : !near) ball.net = NetSide::Outside;

    const Vec3 back{side, 0, 0}, up{0, 0, 1}, right{0, 1, 0};
    switch (ball.net) {
        case NetSide::Outside:
            return;
        case NetSide::Inside:
            PushPanel(ball, back, local.x + r - NetBox::Depth, false, step);
            PushPanel(ball, up, local.z + r - NetBox::Height, true, step);
            PushPanel(ball, right, local.y + r - half, false, step);
            PushPanel(ball, -right, -local.y + r - half, false, step);
            return;
        case NetSide::BehindBack:
            return PushPanel(ball, -back, NetBox::Depth + r - local.x, false, step);
        case NetSide::OnTop:
            return PushPanel(ball, -up, NetBox::Height + r - local.z, true, step);
        case NetSide::BesideRight:
            return PushPanel(ball, -right, half + r - local.y, false, step);
        case NetSide::BesideLeft:
            return PushPanel(ball, right, half + r + local.y, false, step);
    }
}

/// Where an unhindered ball is after `seconds`.
Vec3 Fly(Ball ball, float seconds, const BallRules& rules) {
    int frames = static_cast<int>(seconds / FrameTime);
    for (; frames > 0; --frames) FlyBall(ball, rules);
    const float rest = seconds / FrameTime - std::floor(seconds / FrameTime);
    const Vec3 before = ball.position;
    FlyBall(ball, rules);
    return Mix(before, ball.position, rest);
}

/// How the wanted change of the end turns into a change of the kick; learns from each flight (Broyden).
class KickMatrix {
public:
    KickMatrix(Vec3 direction, float distance, float speed, float seconds) {
        const float across = speed / distance, along = (1 + Drag * speed * seconds) / seconds;
        const std::array u{direction.x, direction.y, direction.z};
        for (int row = 0; row < 3; ++row)
            for (int column = 0; column < 3; ++column)
                rows[row][column] = (row == column ? across : 0) + (along - across) * u[row] * u[column];
    }

    Vec3 operator*(Vec3 v) const { return {Row(0, v), Row(1, v), Row(2, v)}; }

    void Learn(Vec3 kickChange, Vec3 endChange) {
        const Vec3 expected = *this * endChange;
        const float weight = Dot(kickChange, expected);
        if (std::fabs(weight) < 1e-9f) return;
        const Vec3 error = (kickChange - expected) / weight;
        const std::array e{error.x, error.y, error.z};
        const std::array s{kickChange.x, kickChange.y, kickChange.z};
        std::array<float, 3> left{};
        for (int column = 0; column < 3; ++column)
            for (int row = 0; row < 3; ++row) left[column] += s[row] * rows[row][column];
        for (int row = 0; row < 3; ++row)
            for (int column = 0; column < 3; ++column) rows[row][column] += e[row] * left[column];
    }

private:
    float Row(int row, Vec3 v) const { return rows[row][0] * v.x + rows[row][1] * v.y + rows[row][2] * v.z; }

    float rows[3][3];
};

Kick TryKick(Vec3 from, Vec3 aim, float seconds, Vec3 spin, const BallRules& rules) {
    const Vec3 direction = Unit(aim - from);
    const float distance = std::max(0.1f, Distance(from, aim));
    constexpr float beyondAnyKick = 200;   // m/s; the guess for a far aim would outgrow a float
    const float speed = std::min((std::exp(Drag * distance) - 1) / (Drag * seconds), beyondAnyKick);
    const Vec3 pull = Vec3{0, 0, rules.gravity} + Cross(spin, direction) * Lift(speed);
    Vec3 velocity = direction * speed - pull * (speed * seconds * seconds / (2 * distance));

    KickMatrix matrix(direction, distance, speed, seconds);
    Kick best{velocity, spin, 1e9f};
    Vec3 change, lastEnd;
    for (int flight = 0; flight < 6; ++flight) {
        const Vec3 end = Fly({.position = from, .velocity = velocity, .spin = spin}, seconds, rules);
        if (flight > 0) matrix.Learn(change, end - lastEnd);
        const float miss = Distance(end, aim);
        if (miss < best.miss) best = {velocity, spin, miss};
        if (miss < 0.01f) break;
        lastEnd = end;
        change = matrix * (aim - end);
        velocity += change;
        if (!(Dot(velocity, velocity) < 80 * 80)) break;   // no such kick
    }
    return best;
}

}   // namespace

Ground FallToGround(Ball& ball, const BallRules& rules) {
    Vec3& m = ball.velocity;
    m.z += rules.gravity * FrameTime;
    m *= std::max(0.0f, 1 - Drag * Length(m) * FrameTime);

    Ground ground;
    const float above = ball.position.z - rules.radius;
    if (above >= GrassHeight) return ground;
    ground.contact = above <= 0 ? 1 : Grip(1 - above / GrassHeight);
    if (above < 0) {
        ball.position.z = rules.radius;
        if (m.z < 0) {
            ground.landing = -m.z;
            ground.bounce = Clamp01((-0.5f - m.z) / 12);
            m.z = std::max(-0.62f * m.z - 0.06f, 0.0f);
        }
    }
    const float speed = Length(m.Flat());
    if (speed > 0) {
        const float loss = ground.contact * (0.04f * speed * speed + rules.groundFriction) * FrameTime;
        const float left = std::max(0.0f, speed - loss) / speed;
        m.x *= left;
        m.y *= left;
    }
    return ground;
}

void GripGround(Ball& ball, const Ground& ground, float radius) {
    Vec3& m = ball.velocity;
    const Vec3 spin = ball.spin;
    const Vec3 change = Vec3{-m.y / radius, m.x / radius, 0} - spin;
    const float most = Pi * ground.contact + (ground.bounce > 0 ? 4 * Pi : 0);
    const float wanted = Length(change);
    ball.spin += wanted > most ? change * (most / wanted) : change;
    const float grip = Clamp01(0.01f * ground.contact + 0.5f * ground.bounce);
    m.x = (1 - grip) * m.x + grip * spin.y * radius;
    m.y = (1 - grip) * m.y - grip * spin.x * radius;
}

void Bend(Ball& ball) {
    const float speed = Length(ball.velocity);
    if (speed < 0.01f || ball.spin == Vec3{}) return;
    ball.velocity += Cross(ball.spin, ball.velocity) * (Lift(speed) * FrameTime / speed);
}

BallStep FlyBall(Ball& ball, const BallRules& rules) {
    const Ground ground = FallToGround(ball, rules);
    if (ground.contact > 0) GripGround(ball, ground, rules.radius);
    Bend(ball);
    ball.position += ball.velocity * FrameTime;
    return {.landing = ground.landing};
}

BallStep MoveBallUnturned(Ball& ball, const BallRules& rules) {
    const Vec3 before = ball.position;
    const Ground ground = FallToGround(ball, rules);
    BallStep step{.landing = ground.landing};
    const float left = StrikeFrame(ball, rules, step);
    if (ground.contact > 0) GripGround(ball, ground, rules.radius);
    Bend(ball);
    ball.position += ball.velocity * (FrameTime * left);
    if (std::fabs(ball.position.x) > rules.goalLine - 1) MeetNet(ball, before, rules, step);
    return step;
}

BallStep MoveBall(Ball& ball, const BallRules& rules) {
    const BallStep step = MoveBallUnturned(ball, rules);
    ball.rotation = Unit(Rotation(ball.spin * FrameTime) * ball.rotation);
    return step;
}

Kick SolveKick(Vec3 from, Vec3 aim, float seconds, Vec3 spin, const BallRules& rules) {
    seconds = std::max(seconds, 0.05f);
    Kick best = TryKick(from, aim, seconds, spin, rules);
    for (int attempt = 0; attempt < 5 && best.miss > 0.2f; ++attempt) {
        spin *= 0.7f;   // so much bend has no path to the aim
        const Kick kick = TryKick(from, aim, seconds, spin, rules);
        if (kick.miss < best.miss) best = kick;
    }
    return best;
}

}   // namespace football
