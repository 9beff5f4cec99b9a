/*
 * Holds the arithmetic on finished samples: mixing, measuring loudness, closing loops, fading,
 * mastering and writing WAV files. An empty right ear means one ear for both sides, and the
 * functions here keep that form until an added wave makes the ears differ. Loudness filters each
 * ear, collects its energy in steps of 10 ms and slides a window over them; Master calls it again
 * after rounding the peaks to correct its gain.
 */
#include "tools/contentc/sounds/Wave.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>

namespace content {

namespace {

struct Biquad {
    double b0, b1, b2, a1, a2;
    double z1 = 0, z2 = 0;

    double Next(double in) {
        const double out = b0 * in + z1;
        // z2 must still hold the value of the last sample here, so it is renewed after z1. The two
        // carry the filter's memory, so each ear needs filters of its own.
        z1 = b1 * in - a1 * out + z2;
        z2 = b2 * in - a2 * out;
        return out;
    }
};

/// The two filters of the standard, given there for 48 kHz, worked out for this rate.
Biquad HeadFilter() {
    const double k = std::tan(std::numbers::pi * 1681.974450955533 / sampleRate);
    const double q = 0.7071752369554196, high = std::pow(10, 3.999843853973347 / 20);
    const double band = std::pow(high, 0.4996667741545416), a0 = 1 + k / q + k * k;
    return {(high + band * k / q + k * k) / a0, 2 * (k * k - high) / a0, (high - band * k / q + k * k) / a0,
            2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}
Biquad LowCut() {
    const double k = std::tan(std::numbers::pi * 38.13547087602444 / sampleRate);
    const double q = 0.5003270373238773, a0 = 1 + k / q + k * k;
    // The first three numbers sum to 0, so a constant offset in the wave does not count as
    // loudness once the filter has settled.
    return {1, -2, 1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}

constexpr size_t stepOfMeter = sampleRate / 100;
constexpr size_t stepsOfWindow = 40;

/// Adds the energy of one ear to each 10 ms.
void AddEnergy(const std::vector<float>& ear, double weight, std::vector<double>& steps) {
    Biquad head = HeadFilter(), low = LowCut();
    for (size_t place = 0; place < ear.size(); ++place) {
        const double heard = low.Next(head.Next(ear[place]));
        steps[place / stepOfMeter] += weight * heard * heard;
    }
}

/// Untouched up to -4 dB, never above -1 dB.
float RoundPeak(float value) {
    constexpr float knee = 0.631f, top = 0.891f;
    const float size = std::abs(value);
    if (size <= knee) return value;
    // The curve leaves the knee with slope 1, so there is no kink. A peak of 1.0 comes out at
    // about 0.862.
    return std::copysign(knee + (top - knee) * std::tanh((size - knee) / (top - knee)), value);
}

void Append(std::string& bytes, uint32_t value, int count) {
    // Lowest byte first, as WAV wants it: 0x1234 in two bytes becomes 34 12. Bytes beyond count
    // are dropped, which leaves a negative sample in its 16 bit form.
    for (int place = 0; place < count; ++place) bytes += static_cast<char>(value >> (8 * place));
}

}   // namespace

void Wave::SetLength(size_t samples) {
    left.resize(samples);
    if (IsStereo()) right.resize(samples);
}

void Wave::Add(const Wave& other, size_t start, float leftGain, float rightGain) {
    // Growing has to come before MakeStereo: an empty wave has no left ear to copy, so it would
    // stay with one ear and the right gain would be lost.
    if (other.Length() + start > Length()) SetLength(other.Length() + start);
    if (other.IsStereo() || leftGain != rightGain) MakeStereo();
    const auto add = [start](std::vector<float>& to, const std::vector<float>& from, float gain) {
        float* place = to.data() + start;
        for (const float value : from) *place++ += gain * value;
    };
    add(left, other.left, leftGain);
    if (IsStereo()) add(right, other.IsStereo() ? other.right : other.left, rightGain);
}

void Wave::Scale(float gain) {
    for (float& value : left) value *= gain;
    for (float& value : right) value *= gain;
}

float ToGain(double decibels) {
    return static_cast<float>(std::pow(10, decibels / 20));
}

double Loudness(const Wave& wave) {
    // The window is always counted as full, so a short sound measures quieter: 100 ms of a steady
    // tone comes out about 6 dB below 400 ms of it.
    std::vector<double> steps(wave.Length() / stepOfMeter + 1 + stepsOfWindow);
    // One ear goes to both loudspeakers with half its power each
    AddEnergy(wave.left, 1, steps);
    if (wave.IsStereo()) AddEnergy(wave.right, 1, steps);
    double window = 0, loudest = 0;
    for (size_t place = 0; place < steps.size(); ++place) {
        window += steps[place] - (place >= stepsOfWindow ? steps[place - stepsOfWindow] : 0);
        loudest = std::max(loudest, window);
    }
    const double power = loudest / (stepsOfWindow * stepOfMeter);
    return power > 1e-20 ? -0.691 + 10 * std::log10(power) : -200;
}

void CloseLoop(Wave& wave, size_t length) {
    const auto close = [length](std::vector<float>& ear) {
        // With a length of 100, sample 230 is added to sample 30, so a tail longer than the loop
        // goes round several times. The length must not be 0. A shorter wave is filled up with
        // silence.
        for (size_t place = length; place < ear.size(); ++place) ear[place % length] += ear[place];
        ear.resize(length);
    };
    close(wave.left);
    if (wave.IsStereo()) close(wave.right);
}

void EndSoftly(Wave& wave, size_t length) {
    wave.SetLength(length);
    // A clip of 2 s fades over 0.2 s; from 5 s on the fade stays at 0.5 s.
    const size_t fade = std::min<size_t>(length / 10, sampleRate / 2);
    for (size_t place = 0; place < fade; ++place) {
        const float share = float(place) / float(fade);   // 0 at the very end
        const float gain = share * share * (3 - 2 * share);
        wave.left[length - 1 - place] *= gain;
        if (wave.IsStereo()) wave.right[length - 1 - place] *= gain;
    }
}

void Master(Wave& wave, double loudness) {
    const Wave source = wave;
    double gain = loudness - Loudness(source);
    // Rounded peaks cost a little loudness: give it back
    for (int attempt = 0; attempt < 4; ++attempt) {
        // Each attempt starts again from the untouched source, or peaks would be rounded twice. If
        // rounding leaves the clip 0.5 dB too quiet, the next gain is 0.5 dB higher.
        wave = source;
        wave.Scale(ToGain(gain));
        for (float& value : wave.left) value = RoundPeak(value);
        for (float& value : wave.right) value = RoundPeak(value);
        gain += loudness - Loudness(wave);
    }
}

std::string WriteWav(const Wave& wave, const std::string& comment) {
    const uint32_t ears = wave.IsStereo() ? 2 : 1;
    std::string data;
    data.reserve(wave.Length() * ears * 2);
    const auto add = [&data](float value) {
        Append(data, static_cast<uint32_t>(std::lround(std::clamp(value, -1.0f, 1.0f) * 32767)), 2);
    };
    for (size_t place = 0; place < wave.Length(); ++place) {
        add(wave.left[place]);
        if (ears == 2) add(wave.right[place]);
    }

    std::string notes;
    if (!comment.empty()) {
        // The text ends with a zero byte and is padded to an even size, as chunks must be: "ab"
        // takes 4 bytes, and so does "abc".
        std::string text = comment + '\0';
        if (text.size() % 2) text += '\0';
        notes = "INFOICMT";
        Append(notes, static_cast<uint32_t>(text.size()), 4);
        notes += text;
    }

    std::string file = "RIFF";
    // The size counts what follows this field: 4 bytes of "WAVE", 24 of the format chunk and 8 of
    // the data header make 36, then the samples and, if there is a comment, the LIST chunk with
    // its 8 byte header.
    Append(file, static_cast<uint32_t>(36 + data.size() + (notes.empty() ? 0 : 8 + notes.size())), 4);
    file += "WAVEfmt ";
    Append(file, 16, 4);
    Append(file, 1, 2);
    Append(file, ears, 2);
    Append(file, sampleRate, 4);
    Append(file, sampleRate * ears * 2, 4);
    Append(file, ears * 2, 2);
    Append(file, 16, 2);
    if (!notes.empty()) {
        file += "LIST";
        Append(file, static_cast<uint32_t>(notes.size()), 4);
        file += notes;
    }
    file += "data";
    Append(file, static_cast<uint32_t>(data.size()), 4);
    return file + data;
}

}   // namespace content
