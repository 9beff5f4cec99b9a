#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/scene/Asset.h"
#include "runtime/scene/Component.h"

namespace rt {

/// WAV, MP3, OGG or FLAC; long ones are read while they play. `rt::Assets::Load<rt::AudioClip>(path)`.
class AudioClip : public Asset {
public:
    /// Throws `DataError`. `file` is for the message.
    static std::shared_ptr<AudioClip> Decode(std::string_view bytes, const std::string& file);
    ~AudioClip() override;

    float Length() const { return float(frames) / float(rate); }   // seconds; game logic waits for it
    size_t Bytes() const override { return samples.size() * sizeof(int16_t); }

    // What the clip's maker wants, from the file's comment
    bool LowersMusic() const { return lowersMusic; }   // fanfares
    bool VariesPitch() const { return variesPitch; }   // each play a little higher or lower
    bool DiesAway() const { return diesAway; }         // stopped, it takes its time to end

private:
    friend class AudioOutput;
    std::vector<int16_t> samples;   // none of a long one
    size_t frames = 0;
    int channels = 1;
    int rate = 1;
    bool lowersMusic = false;
    bool variesPitch = false;
    bool diesAway = false;
    unsigned buffer = 0;
    int ofOutput = 0;   // that has the buffer
    double cutAt = 0;   // s; where music was stopped, to go on there
};

/// Plays one clip at a time. "Is playing" follows the clip's length with or without a sound card; its time
/// stands while the game is away. Ends with its component.
class AudioSource : public Component {
public:
    static void Describe(Fields<AudioSource>& saved);

    /// Stops what plays.
    void SetClip(std::shared_ptr<AudioClip> value);
    const std::shared_ptr<AudioClip>& Clip() const { return clip; }

    void Play();   // from the start, but music that loops from where it was stopped
    void Stop();
    bool IsPlaying() const;

    bool loop = false;
    bool playOnLoad = false;
    bool isMusic = false;   // sinks under a fanfare
    float volume = 1;       // 0 to 1, heard from this frame on
    float pitch = 1;        // 2 = an octave up and half as long; counts from the next `Play`

private:
    void Enabled() override;
    void Disabled() override;
    void Paused(bool paused) override;

    std::shared_ptr<AudioClip> clip;
    double end = 0;   // unscaled time; 0 = stopped
    int voice = 0;    // of the sound card; 0 = silent
};

/// The sound card. Without one, as in tests, clips still take their time.
class Audio {
public:
    /// False, and a log line, when there is none.
    static bool UseSoundCard();

    /// One frame's sound.
    struct Heard {
        static constexpr int rate = 48000;
        struct Start {
            std::shared_ptr<AudioClip> clip;
            float gain = 1, pitch = 1;
        };
        std::vector<Start> started;                        // at its first sample
        std::vector<std::shared_ptr<AudioClip>> stopped;   // before their end
        std::vector<float> samples;                        // left, right, left ...
    };
    /// In place of a sound card: the same mix, but nobody hears it.
    static bool Record(std::function<void(const Heard&)> listener);
};

/// Makes the component and the clips known.
void RegisterAudio();

}   // namespace rt
