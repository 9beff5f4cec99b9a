#pragma once

#include <memory>
#include <string>

#include "runtime/scene/Asset.h"
#include "runtime/scene/Component.h"

namespace rt {

/// A sound, decoded once. Loaded by path like every asset.
class AudioClip : public Asset {
public:
    /// WAV, MP3, OGG or FLAC. Throws `DataError`.
    static std::shared_ptr<AudioClip> Decode(const std::string& name, std::string_view file);
    ~AudioClip() override;

    float Length() const;   // seconds; game logic waits for it
    int Channels() const { return channels; }
    int Rate() const { return rate; }
    bool LowersMusic() const { return lowersMusic; }   // fanfares
    bool VariesPitch() const { return variesPitch; }   // each play a little higher or lower

private:
    friend class AudioOutput;
    std::vector<int16_t> samples;   // channels side by side
    int channels = 1;
    int rate = 32000;
    bool lowersMusic = false;
    bool variesPitch = false;
    unsigned buffer = 0;
};

/// Plays one clip at a time. "Is playing" follows the clip's length with or without a sound card.
/// Time stands while the game is away.
class AudioSource : public Component {
public:
    static void Describe(Fields<AudioSource>& saved);

    void SetClip(std::shared_ptr<AudioClip> clip);   // stops
    const std::shared_ptr<AudioClip>& Clip() const { return clip; }

    void Play();   // from the start
    void Stop();
    bool IsPlaying() const;

    bool loop = false;
    bool playOnLoad = false;
    bool isMusic = false;   // sinks under a fanfare
    float volume = 1;       // 0 to 1, heard from the next frame on
    float pitch = 1;        // 2 = an octave up and half as long; counts from the next `Play`

private:
    void Enabled() override;
    void Disabled() override;

    std::shared_ptr<AudioClip> clip;
    double start = 0;
    double end = 0;   // unscaled game time; 0 = not playing
    unsigned voice = 0;
};

/// The ear of the machine.
class Audio {
public:
    /// None in tests and when no device answers; clips then still take their time.
    static void UseDevice();
    static bool HasDevice();

    static void SetMute(bool isMute);   // apart from the player's own settings
    static void SetVolume(float volume);

    /// Volumes, fades and the end of sounds; the frame calls it.
    static void Update();
};

}   // namespace rt
