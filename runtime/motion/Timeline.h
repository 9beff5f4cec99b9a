#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/motion/Clip.h"

namespace rt {

/// A baked cutscene: tracks of samples, so that any moment can be shown at once. A `Director` plays it on
/// objects of its choice.
///
/// Shared by all directors that play it, and so are its mutes and offsets: whoever changes them puts them
/// back.
class Timeline : public Asset {
public:
    static constexpr float sampleRate = 30;   // a second

    /// One value over time, in 16 bits a number.
    class Channel {
    public:
        enum class Kind : uint8_t {
            Position,
            Rotation,
            Scale,
            Active,   // from sample to sample, without blending
            Lens,     // vertical field of view of the camera, degrees
            Shape,    // weight of the blend shape `node` on all meshes that have it; without blending
        };
        using Value = std::array<float, 4>;

        Channel() = default;
        /// At least one value. Rotations are quaternions.
        Channel(Kind kind, std::string node, std::span<const Value> values);

        Kind kind = Kind::Position;
        std::string node;   // name of an object below the bound one; empty: the bound one

        /// The first and last sample hold outside.
        Value Sample(int place) const;

    private:
        friend class Timeline;
        int Width() const;

        Value least{}, step{};
        std::vector<uint16_t> numbers;   // of one sample only when nothing changes
    };

    struct Track {
        std::string name;
        std::string group;      // empty: in none
        std::string stream;     // what its binding is called; mostly the track's name
        bool isMuted = false;   // counts when the director next builds its graph

        // Moves the bound object's own samples. With the same offset on all tracks a scene moves as a whole.
        Vec3 offsetPosition;
        Quat offsetRotation;

        std::vector<Channel> channels;
        std::vector<int> cuts;              // rising samples that nothing blends into
        std::vector<Clip::Event> markers;   // called on the director's object, with a text

        Channel::Value At(const Channel& channel, float time) const;
    };

    float duration = 0;     // seconds
    float frameRate = 60;   // of those who count its time in frames
    std::vector<Track> tracks;

    /// Throws `rt::DataError`. `file` is for messages.
    static std::shared_ptr<Timeline> Read(std::string_view bytes, std::string_view file);
    std::string Write() const;
    size_t Bytes() const override;
};

}   // namespace rt
