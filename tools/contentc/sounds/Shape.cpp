/*
 * Changes the samples of a wave in place, one recipe word at a time. Shape looks at which kind of
 * shaping it was given and passes each ear to the matching helper; filters are built afresh per
 * ear, so the two never mix their state. At and Glide supply pitches that move with time, counted
 * from the start of the wave. An envelope may shorten the wave, and a room makes it stereo and
 * lengthens it; the other shapings keep its length.
 */
#include "tools/contentc/sounds/Shape.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace content {

namespace {

constexpr double fullTurn = 2 * std::numbers::pi;

/// A value that changes fast at first.
double Glide(double from, double to, double glide, double ms) {
    // Also keeps a glide of 0 away from the division below.
    if (glide <= 0 || ms >= glide) return to;
    const double left = 1 - ms / glide;
    // Moves by ratio, not by difference, and slows down towards the end: for `200>84/45`, halfway
    // through, `left` is 0.5, its square 0.25, and the pitch is already near 104 Hz.
    return to * std::pow(from / to, left * left);
}

/// Gain over time: an even rise, a hold, a fade by 60 dB.
class EnvelopeGain {
public:
    EnvelopeGain(const Envelope& envelope, const Asked& asked)
        : rise(envelope.rise), hold(envelope.holdsNote ? asked.length : envelope.hold), fade(envelope.fade) {}

    float operator()(double ms) const {
        // With a rise of 0 this is not entered, so nothing is divided by zero; the test against
        // `fade` does the same for the last line.
        if (ms < rise) return float(ms / rise);
        const double faded = ms - rise - hold;
        if (faded <= 0) return 1;
        if (faded >= fade) return 0;
        // The number is the natural logarithm of 1000, so the gain nears 0.001, or -60 dB, at the
        // end of the fade. Halfway it is about 0.032, or -30 dB.
        return float(std::exp(-6.9077552789821 * faded / fade));
    }

private:
    double rise, hold, fade;
};

/// A filter whose pitch may move; its numbers are worked out anew every half millisecond.
class MovingFilter {
public:
    MovingFilter(Filter::Kind kind, double sharpness) : kind(kind) {
        q = sharpness > 0 ? sharpness : kind == Filter::Kind::Band ? 1 : 0.7071;
    }

    void Tune(double frequency) {
        // Stays below half the sample rate, where `sin(w)` would reach zero and the filter lose
        // its damping.
        const double w = fullTurn * std::clamp(frequency, 20.0, sampleRate * 0.48) / sampleRate;
        const double alpha = std::sin(w) / (2 * q), cosine = std::cos(w), a0 = 1 + alpha;
        a1 = -2 * cosine / a0;
        a2 = (1 - alpha) / a0;
        switch (kind) {
            case Filter::Kind::High:
                b0 = b2 = (1 + cosine) / 2 / a0;
                b1 = -(1 + cosine) / a0;
                break;
            case Filter::Kind::Band:
                b0 = alpha / a0;
                b1 = 0;
                b2 = -b0;
                break;
            // Low, and Wah too, which is a low-pass whose pitch RunWah moves.
            default:
                b0 = b2 = (1 - cosine) / 2 / a0;
                b1 = (1 - cosine) / a0;
        }
    }
    // `z1` and `z2` carry the past from sample to sample. Tune leaves them alone, so a moving
    // pitch does not restart the filter.
    float operator()(float in) {
        const double out = b0 * in + z1;
        z1 = b1 * in - a1 * out + z2;
        z2 = b2 * in - a2 * out;
        return float(out);
    }

private:
    Filter::Kind kind;
    double q;
    double b0 = 1, b1 = 0, b2 = 0, a1 = 0, a2 = 0, z1 = 0, z2 = 0;
};

template <class Work>
void ForEars(Wave& wave, Work work) {
    work(wave.left);
    if (wave.IsStereo()) work(wave.right);
}

/// `pitch` gives the frequency for a time in ms.
template <class PitchAt>
void RunFilter(std::vector<float>& ear, MovingFilter filter, PitchAt pitch, bool isMoving) {
    // The filter came by value, so each run starts from silence. A still pitch is worked out just
    // this once.
    filter.Tune(pitch(0));
    for (size_t place = 0; place < ear.size(); ++place) {
        if (isMoving && place % tuneStep == 0) filter.Tune(pitch(double(place) / samplesOfMs));
        ear[place] = filter(ear[place]);
    }
}

/// Follows the loudness: bright while it is loud.
void RunWah(std::vector<float>& ear, const Filter& filter, double frequency) {
    // Per sample; the level drops to about 37 % in 25 ms.
    const float fall = std::exp(-1.0f / float(25 * samplesOfMs));
    // The tiny start value keeps silence from dividing by zero.
    float level = 0, loudest = 1e-9f;
    for (const float value : ear) loudest = std::max(loudest, std::abs(value));
    MovingFilter moving(Filter::Kind::Low, filter.sharpness);
    for (size_t place = 0; place < ear.size(); ++place) {
        const float size = std::abs(ear[place]) / loudest;
        // Rises by a hundredth of the distance per sample, and falls at its own slower pace. Sizes
        // are relative to the loudest sample, so the overall volume does not change the effect.
        level = size > level ? level + (size - level) * 0.01f : level * fall;
        // `level` stays within 0 to 1, so `wah2000` moves between 240 and 2000 Hz.
        if (place % tuneStep == 0) moving.Tune(frequency * std::max(double(level), 0.12));
        ear[place] = moving(ear[place]);
    }
}

struct MouthShape {
    std::array<double, 3> resonances;
};
// Hz, in the order of `MouthOf`: ah, eh, oh, oo.
constexpr MouthShape mouths[] = {
    {{760, 1250, 2650}}, {{560, 1850, 2600}}, {{500, 880, 2500}}, {{340, 720, 2300}}};
constexpr double resonanceLevels[] = {1, 0.5623, 0.1995};   // 0, -5, -14 dB

void RunMouth(std::vector<float>& ear, const Mouth& mouth, double factor) {
    std::vector<float> sum(ear.size());
    for (size_t place = 0; place < 3; ++place) {
        // A copy, because RunFilter overwrites its input and the three resonances must hear the
        // same sound side by side, not one after another.
        std::vector<float> part = ear;
        const double from = mouths[mouth.from].resonances[place], to = mouths[mouth.to].resonances[place];
        RunFilter(
            part, MovingFilter(Filter::Kind::Band, 3),
            [&](double ms) {   // evenly: lips do not jump
                // For `ah>oo/200` the share after 100 ms is 0.5, which puts the first resonance at
                // 760 - 210 = 550 Hz.
                const double share = mouth.glide > 0 ? std::min(ms / mouth.glide, 1.0) : 1;
                return factor * (from + (to - from) * share);
            },
            mouth.from != mouth.to);
        for (size_t sample = 0; sample < sum.size(); ++sample)
            sum[sample] += float(resonanceLevels[place]) * part[sample];
    }
    ear = std::move(sum);
}

/// Eight delays that feed each other; even ones are heard left, odd ones right.
void RunRoom(Wave& wave, const Room& room) {
    // In samples. These are primes, so the echoes of different lines seldom fall together and
    // ring.
    constexpr size_t delays[] = {743, 877, 1013, 1151, 1301, 1447, 1583, 1733};
    // Taken before the wave changes, as the measure for the echo below.
    const double power = [&] {
        double sum = 0;
        for (const float value : wave.left) sum += double(value) * value;
        return sum;
    }();
    const size_t dryLength = wave.Length();
    wave.MakeStereo();
    wave.SetLength(dryLength + size_t(room.fade * samplesOfMs));

    std::vector<float> lines[8];
    float gains[8], damped[8] = {};
    size_t places[8] = {};
    for (int line = 0; line < 8; ++line) {
        lines[line].resize(delays[line]);
        // One trip through a line loses its share of 60 dB: a delay of a tenth of the fade gets
        // 10^-0.3, about 0.5, and ten trips make 0.001.
        gains[line] = float(std::pow(10, -3 * double(delays[line]) / (room.fade * samplesOfMs)));
    }
    Wave echo;
    echo.left.resize(wave.Length());
    echo.right.resize(wave.Length());
    for (size_t sample = 0; sample < wave.Length(); ++sample) {
        float out[8], sum = 0;
        for (int line = 0; line < 8; ++line) {
            damped[line] +=
                0.65f * (lines[line][places[line]] - damped[line]);   // air and cloth take the highs
            out[line] = gains[line] * damped[line];
            sum += out[line];
        }
        echo.left[sample] = out[0] + out[2] - out[4] - out[6];
        echo.right[sample] = out[1] - out[3] + out[5] - out[7];
        for (int line = 0; line < 8; ++line) {
            const float in = line % 2 ? wave.right[sample] : wave.left[sample];
            // Taking a quarter of the sum, 2 / 8 for eight lines, from each one mixes them without
            // adding or losing energy. The fading is thus left to `gains` and `damped`; another
            // number of lines needs another divisor.
            lines[line][places[line]] = in + out[line] - sum / 4;
            places[line] = (places[line] + 1) % delays[line];
        }
    }
    double echoPower = 1e-20;
    for (const float value : echo.left) echoPower += double(value) * value;
    // Brings the left echo to the power of the dry left ear first, so `room.level` is relative to
    // the dry sound, whatever the fade.
    wave.Add(echo, 0, float(std::sqrt(power / echoPower)) * ToGain(room.level));
}

}   // namespace

double At(const Pitch& pitch, const Asked& asked, double ms) {
    // `factor` does not touch pitches tied to the note: `*2` with a note of 587.33 gives 1174.66
    // Hz even when `factor` is 2.
    const double base = pitch.isOfNote ? asked.note : asked.factor;
    return base * Glide(pitch.from, pitch.to, pitch.glide, ms);
}

double Length(const Envelope& envelope, const Asked& asked) {
    return envelope.rise + (envelope.holdsNote ? asked.length : envelope.hold) + envelope.fade;
}

void Shape(Wave& wave, const Shaping& shaping, const Asked& asked, double start) {
    if (const auto* filter = std::get_if<Filter>(&shaping)) {
        const auto pitch = [&](double ms) { return At(filter->pitch, asked, ms); };
        const bool isMoving = filter->pitch.glide > 0;
        ForEars(wave, [&](std::vector<float>& ear) {
            if (filter->kind == Filter::Kind::Wah)
                RunWah(ear, *filter, pitch(0));
            else
                RunFilter(ear, MovingFilter(filter->kind, filter->sharpness), pitch, isMoving);
        });
    } else if (const auto* mouth = std::get_if<Mouth>(&shaping)) {
        ForEars(wave, [&](std::vector<float>& ear) { RunMouth(ear, *mouth, asked.factor); });
    } else if (const auto* envelope = std::get_if<Envelope>(&shaping)) {
        const EnvelopeGain gain(*envelope, asked);
        // Beyond this point the gain is zero, so the tail can go. A shorter wave is not stretched.
        const size_t end = size_t(Length(*envelope, asked) * samplesOfMs) + 1;
        if (wave.Length() > end) wave.SetLength(end);
        ForEars(wave, [&](std::vector<float>& ear) {
            for (size_t place = 0; place < ear.size(); ++place)
                ear[place] *= gain(double(place) / samplesOfMs);
        });
    } else if (const auto* trembling = std::get_if<Trembling>(&shaping)) {
        ForEars(wave, [&](std::vector<float>& ear) {
            for (size_t place = 0; place < ear.size(); ++place) {
                // `start` is a share of a full turn. With a depth of 0.4 the gain swings between 1
                // and 0.6, in step for both ears.
                const double angle = fullTurn * (start + trembling->speed * double(place) / sampleRate);
                ear[place] *= float(1 - trembling->depth * (0.5 + 0.5 * std::sin(angle)));
            }
        });
    } else if (const auto* room = std::get_if<Room>(&shaping)) {
        RunRoom(wave, *room);
    }
}

}   // namespace content
