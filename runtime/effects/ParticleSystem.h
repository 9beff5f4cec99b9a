#pragma once

#include <vector>

#include "runtime/draw/Renderer.h"
#include "runtime/effects/Lens.h"

namespace rt {

/// Throws small flat shapes that face the camera, upwards however its object is turned. Nothing fades or
/// glows: a particle shrinks in the last quarter of its life, and alpha scales its size.
///
/// Drawing is only look, but `IsPlaying` is game state and follows game time without any camera.
class ParticleSystem : public Renderer {
public:
    enum class Shape { Plate, Shard, Dot, Ring, Star, Streak, Stroke };
    enum class Space {
        Carried,   // particles move with the object
        Left,      // they stay behind where they were born
        Screen,    // from the middle of the picture, in units of a sheet 1242 x 2208 that it holds
    };
    static void Describe(Fields<ParticleSystem>& saved);

    float duration = 1;   // seconds of emission
    bool loops = false;
    bool playsOnLoad = true;   // whenever its object becomes active
    bool isEmitting = true;    // off: it plays on, but nothing new comes
    int burst = 0;             // at the start of each round
    float rate = 0;            // a second

    // Each particle draws from these ranges: least, most.
    Vec2 life{1, 1};         // seconds
    Vec2 speed;              // m/s
    Vec2 size{0.1f, 0.1f};   // m

    Shape shape = Shape::Dot;
    Space space = Space::Carried;
    float cone = 0;             // degrees from up; 180: all round
    float lift = 0;             // m; they start so far above the object, however that is turned
    float ring = 0;             // m; they start on this circle round the object
    Vec3 shapeScale{1, 1, 1};   // stretches that circle
    Vec2 area;                  // or anywhere in an upright rectangle of this size
    float heading = 0;          // degrees by which the cone leans from +y to +x
    float drag = 0;             // share of the speed lost in a second
    float fall = 0;             // m/s²
    float grow = 1;             // size at the end against that at the start
    bool isFlat = false;        // lies level instead of facing the camera
    bool flutters = false;      // turns over and shows its shade
    Vec3 startRotation;         // radians; z turns the shapes in the picture, y flat ones

    Color startColor;            // the first ink
    std::vector<Color> inks;     // further ones; each particle takes any
    std::vector<Color> shades;   // of all inks, for those that flutter

    /// From the present time of its round; a system that has ended or was stopped begins anew.
    void Play(bool withChildren = true);
    /// Nothing new comes and it counts as not playing at once. What flies goes on to its end.
    void Stop(bool withChildren = true);
    void Pause(bool withChildren = true);   // everything stands until the next `Play`
    void Clear(bool withChildren = true);   // takes away what flies
    /// Until its emission and the longest life behind it are over.
    bool IsPlaying() const { return isPlaying && !isPaused; }

    float Time() const { return time; }
    void SetTime(float seconds);
    /// The frame calls it with its game time.
    void Simulate(float seconds);
    int ParticleCount() const { return static_cast<int>(particles.size()); }

    /// All particles as triangles with corner colours, in the world or, on the screen, in sheet units.
    void AddTriangles(MeshData& mesh, const Lens& lens) const;
    Bounds WorldBounds() const override;
    void DrawPart(int part, const Material& material) const override;

private:
    struct Particle {
        Vec3 start, velocity;   // from the object when it is carried
        float age, life, size;
        uint32_t seed;
    };

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void LateUpdate() override;
    std::vector<ParticleSystem*> Family(bool withChildren);
    void Emit(float age, Vec3 from);
    Vec3 PlaceOf(const Particle& particle) const;
    void AddShape(MeshData& mesh, const Particle& particle, const Lens& lens) const;

    std::vector<Particle> particles;
    bool isPlaying = false;
    bool isPaused = false;
    bool hasBurst = false;   // in this round
    float time = 0;
    float owed = 0;   // part of a particle that the rate has not yet paid
    uint32_t emitted = 0;
    Vec3 lastPlace;
    mutable FreshMesh mesh;
};

}   // namespace rt
