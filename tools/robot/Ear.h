#pragma once

#include <sndfile.h>

#include <array>
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "runtime/audio/Audio.h"
#include "runtime/math/Vec.h"

namespace robot {

/// Hears the game's mix without a sound card: keeps it as a file, and tells how each sound stands in it.
class Ear {
public:
    explicit Ear(const std::string& path);

    /// Each time the game has opened.
    void Open();
    void Print() const;

private:
    using Powers = std::vector<double>;   // as the ear weighs them, a block each
    struct Sound {
        int played = 0, ofNothing = 0;                   // the latter: of a ball that nothing had hit
        std::vector<double> loudness, clearness, fall;   // dB
    };
    struct Moment {
        std::string name;
        size_t block = 0;
        Powers own;       // none: the sound was stopped
        int frame = -1;   // of the match
    };
    /// Both ears, weighed by the curve A.
    class Weight {
    public:
        double operator()(float left, float right);

    private:
        std::array<std::array<double, 6>, 2> states{};
    };

    void Hear(const rt::Audio::Heard& heard);
    void Judge(const Moment& moment);
    static Powers PowersOf(const rt::Audio::Heard::Start& start, size_t offset);
    static double Mean(const Powers& powers, size_t from, size_t count);

    std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> file{nullptr, sf_close};
    Weight weight;
    size_t samples = 0;
    double power = 0;   // of the block that is not yet full
    Powers mix;
    size_t thinksSince = 0;              // block
    std::vector<double> whileThinking;   // dB, each 3 s before a crowd
    std::deque<Moment> moments;          // until what follows them has been heard
    std::map<int, rt::Vec3> ball;        // by the frames of this match
    std::map<std::string, Sound> sounds;
};

}   // namespace robot
