#pragma once

#include <cstddef>
#include <string>
#include <vector>

namespace content {

constexpr int sampleRate = 32000;
constexpr double samplesOfMs = sampleRate / 1000.0;

/// Sound being made: one ear, or two once they differ.
struct Wave {
    std::vector<float> left;
    std::vector<float> right;   // empty = the same as left

    bool IsStereo() const { return !right.empty(); }
    size_t Length() const { return left.size(); }
    void MakeStereo() {
        if (!IsStereo()) right = left;
    }
    void SetLength(size_t samples);

    /// Adds another, later and louder by these factors; grows as needed.
    void Add(const Wave& other, size_t start, float gain) { Add(other, start, gain, gain); }
    void Add(const Wave& other, size_t start, float leftGain, float rightGain);
    void Scale(float gain);
};

float ToGain(double decibels);

/// The loudest 0.4 s in LUFS (ITU-R BS.1770), as heard from both loudspeakers. Silence gives -200.
double Loudness(const Wave& wave);

/// What rings past the end returns at the start.
void CloseLoop(Wave& wave, size_t length);
/// Fades over the last tenth, 0.5 s at most.
void EndSoftly(Wave& wave, size_t length);

/// Brings a clip to its loudness; peaks are rounded off from -4 to -1 dB.
void Master(Wave& wave, double loudness);

/// WAV, 16 bit. The comment travels in the file.
std::string WriteWav(const Wave& wave, const std::string& comment);

}   // namespace content
