/*
 * Emits particles, ages them, and builds their triangles from a few stored numbers. Simulate runs
 * once a frame: it ages and removes, then emits the burst and what the rate owes. A particle keeps
 * its start, velocity, age and seed; PlaceOf computes its position from the age, and AddShape
 * draws its look from the seed, so both come out the same however often a picture is built. The
 * corners go to DrawPart's own mesh or, for screen systems below a UiParticles, to that canvas
 * graphic.
 */
#include "runtime/effects/ParticleSystem.h"

#include <utility>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "runtime/core/Clock.h"
#include "runtime/effects/UiParticles.h"

namespace rt {
namespace {

constexpr float fullTurn = 2 * std::numbers::pi_v<float>;
constexpr size_t mostParticles = 300;
constexpr float widest = 0.045f;   // of a particle's distance to the eye: a camera may stand among them
constexpr float sheetWidth = 1242, sheetHeight = 2208;

/// 0 to 1. Look only, so it leaves the game's chance alone.
float ParticleChance(uint32_t seed, uint32_t which) {
    // Unsigned arithmetic wraps, which the mixing relies on. Each use has its own `which`: Emit
    // takes 0 to 4, 9 and 10, AddShape 5 to 8. Sharing a number would tie two traits together.
    uint32_t bits = seed * 0x9E3779B1u + which * 0x85EBCA6Bu;
    bits = (bits ^ bits >> 15) * 0x2C1B3C6Du;
    bits = (bits ^ bits >> 12) * 0x297A2D39u;
    // The 24 bits that remain fit a float exactly, so the result stays below 1. The choice of an
    // ink by index depends on that.
    return float((bits ^ bits >> 15) >> 8) / 0x1000000;
}

/// Outline of a shape of size 1 round its middle; a streak and a shard point along +y.
std::span<const Vec2> OutlineOf(ParticleSystem::Shape shape) {
    const auto round = [](int corners, float inner) {
        std::vector<Vec2> outline;
        for (int corner = 0; corner < corners; ++corner) {
            const float turn = fullTurn * float(corner) / float(corners);
            // Corner 0 lies at +y. Odd corners take the inner radius: ten corners with 0.22 make a
            // star of five points, while 0.5 leaves a plain circle.
            outline.push_back(Vec2{std::sin(turn), std::cos(turn)} * (corner % 2 ? inner : 0.5f));
        }
        return outline;
    };
    // In the order of the enum Shape, whose value is the index. Built once, so the spans handed
    // out stay valid.
    static const std::vector<Vec2> outlines[] = {
        {{-.5f, -.36f}, {-.4f, .36f}, {.5f, .36f}, {.4f, -.36f}},
        {{0, .9f}, {.3f, -.2f}, {0, -.5f}, {-.26f, -.1f}},
        round(12, .5f),
        round(28, .5f),
        round(10, .22f),
        {{0, .5f}, {.07f, .3f}, {0, -.5f}, {-.07f, .3f}},
        {{-.03f, .5f}, {.03f, .5f}, {.03f, -.5f}, {-.03f, -.5f}},
    };
    return outlines[static_cast<int>(shape)];
}

}   // namespace

void ParticleSystem::Describe(Fields<ParticleSystem>& saved) {
    saved.Inherit<Renderer>();
    saved("duration", &ParticleSystem::duration);
    saved("loops", &ParticleSystem::loops);
    saved("playsOnLoad", &ParticleSystem::playsOnLoad);
    saved("isEmitting", &ParticleSystem::isEmitting);
    saved("burst", &ParticleSystem::burst);
    saved("rate", &ParticleSystem::rate);
    saved("life", &ParticleSystem::life);
    saved("speed", &ParticleSystem::speed);
    saved("size", &ParticleSystem::size);
    saved("shape", &ParticleSystem::shape);
    saved("space", &ParticleSystem::space);
    saved("cone", &ParticleSystem::cone);
    saved("ring", &ParticleSystem::ring);
    saved("shapeScale", &ParticleSystem::shapeScale);
    saved("area", &ParticleSystem::area);
    saved("lift", &ParticleSystem::lift);
    saved("heading", &ParticleSystem::heading);
    saved("drag", &ParticleSystem::drag);
    saved("fall", &ParticleSystem::fall);
    saved("grow", &ParticleSystem::grow);
    saved("isFlat", &ParticleSystem::isFlat);
    saved("flutters", &ParticleSystem::flutters);
    saved("startRotation", &ParticleSystem::startRotation);
    saved("startColor", &ParticleSystem::startColor);
    saved("inks", &ParticleSystem::inks);
    saved("shades", &ParticleSystem::shades);
}

void ParticleSystem::Created() {
    if (materials.empty())
        materials = {space == Space::Screen ? CornerInks::OnScreen() : CornerInks::Solid()};
    // Leaves 4096 seeds between neighbouring ids, so that such systems do not start with the same
    // particles.
    emitted = static_cast<uint32_t>(Owner().Id()) << 12;
}

void ParticleSystem::Enabled() {
    Renderer::Enabled();
    if (playsOnLoad) Play(false);
}

void ParticleSystem::Disabled() {
    Renderer::Disabled();
    isPlaying = false;
    particles.clear();
}

void ParticleSystem::LateUpdate() {
    if (!isPaused) Simulate(Clock::DeltaTime());
}

std::vector<ParticleSystem*> ParticleSystem::Family(bool withChildren) {
    return withChildren ? Owner().AllBelow<ParticleSystem>(true) : std::vector{this};
}

void ParticleSystem::Play(bool withChildren) {
    for (ParticleSystem* system : Family(withChildren)) {
        system->isPaused = false;
        // One that was merely paused goes on where it stood; its time is not reset.
        if (system->isPlaying || !system->IsActiveAndEnabled()) continue;
        system->isPlaying = true;
        system->SetTime(0);
    }
}

void ParticleSystem::Stop(bool withChildren) {
    // Simulate ages particles before it looks at isPlaying, so those in flight still run out.
    for (ParticleSystem* system : Family(withChildren)) system->isPlaying = false;
}

void ParticleSystem::Pause(bool withChildren) {
    for (ParticleSystem* system : Family(withChildren)) system->isPaused = true;
}

void ParticleSystem::Clear(bool withChildren) {
    for (ParticleSystem* system : Family(withChildren)) system->particles.clear();
}

void ParticleSystem::SetTime(float seconds) {
    time = seconds;
    // A time past 0 counts the round's burst as done; 0 makes it due again.
    hasBurst = seconds > 0;
}

void ParticleSystem::Simulate(float seconds) {
    // Ageing comes before emission, because new particles enter with the part of the frame they
    // have already lived.
    for (Particle& particle : particles) particle.age += seconds;
    std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.life; });
    if (!isPlaying) return;

    const Vec3 place = Place().Position();
    if (time == 0 && !hasBurst) lastPlace = place;   // it may have been put here from far away
    if (!std::exchange(hasBurst, true))
        for (int count = 0; count < burst; ++count) Emit(0, place);
    // A system that does not loop emits just for what is left: duration 1 at time 0.9 with a frame
    // of 0.25 s gives 0.1 s.
    const float emitting = loops ? seconds : Clamp(duration - time, 0, seconds);
    const float due = owed + rate * emitting;
    // With 0.5 owed, rate 10 and 0.2 s, due is 2.5: two particles come at shares 0.25 and 0.75,
    // aged 0.15 and 0.05 s, and 0.5 stays owed. Inside the loop due exceeds owed, which is below
    // 1, so the division holds.
    for (float paid = 1; paid <= due;
         ++paid) {   // spread over the frame, so that a fast object leaves no gaps
        const float share = (paid - owed) / (due - owed);
        Emit(emitting * (1 - share), Lerp(lastPlace, place, share));
    }
    owed = due - std::floor(due);
    lastPlace = place;

    time += seconds;
    if (loops && duration > 0 && time >= duration) {
        // Kept above 0, since time 0 with the burst still due would read as a fresh start and
        // reset lastPlace, leaving a gap in the path.
        time = std::max(std::fmod(time, duration), 1e-6f);
        hasBurst = false;
    }
    // The longest life runs on after emission: duration 1 and life.y 2 end at 3 s. The small
    // margin absorbs rounding in the summed time.
    if (!loops && time >= duration + life.y - 1e-5f) isPlaying = false;
}

void ParticleSystem::Emit(float age, Vec3 from) {
    if (!isEmitting || particles.size() >= mostParticles) return;
    const uint32_t seed = ++emitted;
    const auto draw = [&](Vec2 range, uint32_t which) {
        return Lerp(range.x, range.y, ParticleChance(seed, which));
    };
    const float round = draw({0, fullTurn}, 0);
    const Vec3 outwards{std::cos(round), 0, std::sin(round)};
    // Drawing the height evenly, not the angle, spreads directions evenly over the sphere's cap. A
    // cone of 0 gives rise 1, straight up; 180 gives 1 to -1, all round. A rise of 0.6 leaves 0.8
    // sideways.
    const float rise = draw({1, std::cos(cone * fullTurn / 360)}, 1);
    const Vec3 direction = outwards * std::sqrt(std::max(0.f, 1 - rise * rise)) + Vec3{0, rise, 0};

    const float scale = space == Space::Screen ? 1 : Place().LossyScale().y;
    Particle particle{outwards * ring * shapeScale * scale,
                      direction * (draw(speed, 2) * scale),
                      age,
                      draw(life, 3),
                      draw(size, 4) * scale,
                      seed};
    particle.start +=
        Vec3{area.x * draw({-0.5f, 0.5f}, 9), lift + area.y * draw({-0.5f, 0.5f}, 10), 0} * scale;
    if (heading != 0) particle.velocity = Quat::Euler(0, 0, -heading) * particle.velocity;
    if (space == Space::Screen) {
        particle.start += Place().LocalPosition();
        particle.start.z = particle.velocity.z = 0;
    }
    // The birthplace is fixed here for Left; Carried gets the object's present position in PlaceOf
    // instead.
    if (space == Space::Left) particle.start += from;
    particles.push_back(particle);
}

Vec3 ParticleSystem::PlaceOf(const Particle& particle) const {
    const float age = particle.age;
    // Speed decays as exp(-drag * age), and this is its integral: drag 2 at age 1 gives 0.432
    // instead of 1. The fall is integrated under the same drag, 0.284 instead of 0.5.
    const float flown = drag > 0 ? (1 - std::exp(-drag * age)) / drag : age;
    const float fallen = fall * (drag > 0 ? (age - flown) / drag : age * age / 2);
    Vec3 place = particle.start + particle.velocity * flown - Vec3{0, fallen, 0};
    if (flutters) place.x += particle.size * 1.5f * std::sin(3 * age + float(particle.seed));
    return space == Space::Carried ? place + Place().Position() : place;
}

void ParticleSystem::AddShape(MeshData& form, const Particle& particle, const Lens& lens) const {
    const float lived = particle.age / particle.life;
    const float grown = Lerp(1, grow, 1 - (1 - lived) * (1 - lived));
    // Full until three quarters of the life, then down to 0: at 0.9 it is 0.4. A ring keeps its
    // width and thins its band by this instead.
    const float kept = std::min(1.f, 4 * (1 - lived));
    const Vec3 middle = PlaceOf(particle);
    const bool isRound = shape == Shape::Ring || isFlat;   // something that is there: a man, a ball
    const float most = isRound || space == Space::Screen ? 1e9f : widest * Length(middle - lens.eye);
    const float width =
        std::min(particle.size * grown * startColor.a * (shape == Shape::Ring ? 1 : kept), most);
    if (width <= 0) return;

    const Vec3 planeRight = isFlat ? Vec3{1, 0, 0} : lens.right, planeUp = isFlat ? Vec3{0, 0, 1} : lens.up;
    float turn = isFlat ? startRotation.y : startRotation.z;
    if (shape == Shape::Streak || shape == Shape::Stroke ||
        shape == Shape::Shard) {   // they point where they fly
        // The direction comes from where PlaceOf puts it a hundredth of a second later, so drag,
        // fall and flutter bend it too.
        Particle later = particle;
        later.age += 0.01f;
        const Vec3 way = PlaceOf(later) - middle;
        turn += std::atan2(Dot(way, planeRight), Dot(way, planeUp));
    } else {
        turn += fullTurn * ParticleChance(particle.seed, 5) +
                particle.age * (ParticleChance(particle.seed, 6) - 0.5f) * 6;
    }
    // The cosine narrows the shape as it turns over; below 0 its back shows, which picks the
    // shade.
    const float side =
        flutters ? std::cos(particle.age * Lerp(5, 11, ParticleChance(particle.seed, 7)) + turn) : 1;
    const Vec3 up = (planeUp * std::cos(turn) + planeRight * std::sin(turn)) * width;
    const Vec3 right = (planeRight * std::cos(turn) - planeUp * std::sin(turn)) * (width * side);

    // 0 means startColor, higher numbers the inks from 1 on: with two inks, a chance of 0.7 gives
    // 2, the second. Shades count startColor too, so shades[0] is its back; where a shade is
    // lacking, the front ink stays.
    const auto which = static_cast<size_t>(ParticleChance(particle.seed, 8) * float(inks.size() + 1));
    Color ink = side < 0 && which < shades.size() ? shades[which] : which ? inks[which - 1] : startColor;
    ink.a = 1;

    const std::span<const Vec2> outline = OutlineOf(shape);
    const auto first = static_cast<uint32_t>(form.positions.size()), count = uint32_t(outline.size());
    const auto addOutline = [&](float share) {
        for (const Vec2 corner : outline)
            form.positions.push_back(middle + (right * corner.x + up * corner.y) * share);
    };
    addOutline(1);
    // Index first + count is then either the first inner corner of a ring or the middle of a fan.
    // A dot of 12 corners takes 13 positions and 12 triangles, a ring of 28 takes 56 of each.
    if (shape == Shape::Ring)
        addOutline(1 - 0.16f * kept);
    else
        form.positions.push_back(middle);
    // Fills just the entries added for this particle, so colours and positions must be equally
    // long on entry.
    form.colors.resize(form.positions.size(), Color8(ink));
    for (uint32_t corner = 0; corner < count; ++corner) {
        const uint32_t one = first + corner, next = first + (corner + 1) % count;
        if (shape == Shape::Ring)
            form.indexes.insert(form.indexes.end(),
                                {one, next, next + count, one, next + count, one + count});
        else
            form.indexes.insert(form.indexes.end(), {one, next, first + count});
    }
}

void ParticleSystem::AddTriangles(MeshData& form, const Lens& lens) const {
    for (const Particle& particle : particles) AddShape(form, particle, lens);
}

Bounds ParticleSystem::WorldBounds() const {
    Bounds bounds;
    if (particles.empty()) return bounds;
    if (space == Space::Screen) return {{-1e4f, -1e4f, -1e4f}, {1e4f, 1e4f, 1e4f}};
    for (const Particle& particle : particles) bounds.Add(PlaceOf(particle));
    // The first particle's size over the least size gives at least the object's scale. Sizes 0.1
    // to 0.3 at scale 2 with a first particle of 0.4 reach 1.2, enough for the largest, 0.6.
    const float reach = particles[0].size / std::max(size.x, 1e-3f) * size.y * std::max(grow, 1.f);
    return {bounds.least - Vec3{reach, reach, reach}, bounds.most + Vec3{reach, reach, reach}};
}

void ParticleSystem::DrawPart(int, const Material& material) const {
    if (space == Space::Screen && Owner().GetAbove<UiParticles>()) return;   // a canvas paints it
    MeshData& form = mesh.Begin();
    const Lens lens = Lens::Drawing();
    AddTriangles(form, space == Space::Screen ? Lens{} : lens);
    if (space == Space::Screen) {
        const float shape = lens.pictureSize.x / lens.pictureSize.y;
        // The wider choice keeps the whole sheet in the picture: at 1920 x 1080 the width becomes
        // about 3925 units, so the 2208 units of height just fill the picture.
        const float width = std::max(sheetWidth, sheetHeight * shape);
        const Vec3 toClip{2 / width, 2 / width * shape, 0};
        for (Vec3& corner : form.positions) corner = corner * toClip;
    }
    mesh.Draw(material, block);
}

}   // namespace rt
