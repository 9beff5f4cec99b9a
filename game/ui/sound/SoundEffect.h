#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/foundation/Singleton.h"
#include "game/ui/sound/SoundID.h"
#include "runtime/audio/Audio.h"
#include "runtime/scene/Routine.h"

/// The one player of sounds and music, and the keeper of the player's switches for them.
///
/// One source plays the music; effects share a pool that grows when all are busy. Clips load at first use and
/// stay.
class SoundEffect : public Common::Singleton<SoundEffect> {
public:
    struct Options {
        bool loop = false;
        bool isBg = false;             // as music
        bool multiple = false;         // the same effect may overlap itself
        float volume = 1, pitch = 1;   // of effects
        float apart = 0;               // s; so soon after itself an effect is not heard again
    };

    /// Forgets all clips: another set of sounds was chosen.
    void Init() { allAudioClips.clear(); }
    /// The application root, every frame.
    void OnUpdate();

    void Play(SoundID soundId) { Play(soundId, Options{}); }
    void Play(SoundID soundId, Options options);
    void PlayBGM();
    bool IsSoundPlaying(SoundID soundId) const;
    bool IsSoundPlaying(SoundID soundId, bool& isBg) const;
    void Stop(SoundID soundId);                   // effects only
    void StopBgMusic();                           // and every effect that loops
    void StopSounds();                            // every effect
    SoundID CurrentBgSound = SoundID::InGameBg;   // the music last started

    // The songs of a match's crowd, one after another
    void PlayEnvironment(bool home);
    void StopEnvironment();
    bool IsEnvironmentPlaying() const;
    /// The next clip of the crowd waits until it is taken back.
    void Mute(bool flag) { _mute = flag; }
    static constexpr float crowdAtPlay = 0.7f;
    /// The stands swell or sink to this loudness, from 0 to 1, within a second.
    void SetCrowd(float loudness) { crowdWanted = loudness; }

    // Requests within `interval` real seconds of the last one are dropped.
    void Vibrate(float interval = 0.025f, int64_t milliseconds = 15);
    void MiddleVibrate(float interval = 0.025f) { Vibrate(interval, 75); }
    void LongVibrate(float interval = 0.025f) { Vibrate(interval, 150); }

    static bool MusicOn();
    static void SetMusicOn(bool on);
    static bool SoundOn();
    static void SetSoundOn(bool on);
    static bool VibrateOn();
    static void SetVibrateOn(bool on);

    static std::string SoundDir(SoundID soundId);

private:
    struct Source {
        rt::Ref<rt::AudioSource> player;
        std::optional<SoundID> sound;   // last assigned
        double start = 0;               // unscaled time
        bool IsPlaying(SoundID wanted) const { return sound == wanted && player && player->IsPlaying(); }
    };

    std::shared_ptr<rt::AudioClip> ClipOf(SoundID soundId);
    void MakeSources();
    Source& GetIdelAudioSource();   // sic
    Source& AddHintSource();
    rt::Routine PlayCrowd(bool home);

    std::map<SoundID, std::shared_ptr<rt::AudioClip>> allAudioClips;
    rt::Ref<rt::Object> audioSourceObj;
    Source bgAudioSource;
    std::vector<std::unique_ptr<Source>> hintAudioSources;
    Source* homeEnvironmentSfx = nullptr;
    Source* awayEnvironmentSfx = nullptr;
    float crowdNow = crowdAtPlay, crowdWanted = crowdAtPlay;
    rt::RoutineHandle environmentCO;
    std::optional<SoundID> environmentSfxId;
    size_t homeSong = 0;   // the last one
    bool _mute = false;
    double lastVibrateT = -1;   // real time since start: a changed clock must not silence it
};
