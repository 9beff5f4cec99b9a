#pragma once

#include <AL/alc.h>

#include <functional>
#include <future>
#include <memory>
#include <vector>

#include "runtime/audio/Audio.h"
#include "runtime/core/Random.h"

namespace rt {

class AudioStream;
class MovableOutput;
class SoundFile;

/// What is heard. Sources ask for a voice and may get none: their own time does not depend on it.
///
/// A sound server may be there and not answer. So outputs are opened and closed aside, on threads that share
/// nothing with the game but their result, and nobody waits for them longer than `patience`. Voices that
/// have no output yet begin with the first one.
class AudioOutput {
public:
    AudioOutput();
    ~AudioOutput();

    bool Open();
    bool Record(std::function<void(const Audio::Heard&)> listener);

    /// A long one gets no samples: its voices read the file while they play.
    static std::shared_ptr<AudioClip> Read(SoundFile& file, bool isLong);

    /// 0 = not heard.
    int Start(AudioSource& source);
    /// Fades out, so that nothing clicks.
    void Release(int voice);
    void Hold(int voice, bool isHeld);
    void Free(AudioClip& clip);

private:
    struct Voice {
        int number = 0;
        unsigned source = 0;
        std::shared_ptr<AudioClip> clip;       // the sound card reads it until the end
        std::unique_ptr<AudioStream> stream;   // of a long one
        Ref<AudioSource> owner;
        double start = 0;
        bool isLoop = false;
        bool isMusic = false;
        bool isEnding = false;
        float gain = 1;
        float pitch = 1;
        float fade = 1;         // up to 1, and to 0 while ending
        float timeToFade = 0;   // s
        double played = 0;      // s of the clip
    };

    bool FollowOutput();
    void TakeNext();
    void Use(ALCcontext* opened);
    std::future<void> Close();
    bool Begin(Voice& voice);
    static void End(Voice& voice);
    void Update();
    void TellListener(float seconds);
    void Advance(Voice& voice, float seconds);
    Voice* Find(int number);
    void MakeRoom();
    unsigned BufferOf(AudioClip& clip);

    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    std::future<ALCcontext*> next;   // while it is being opened
    std::unique_ptr<MovableOutput> movable;
    int outputs = 0;        // so far
    double lookAgain = 0;   // when the output is gone; unscaled time
    std::vector<Voice> voices;
    int lastNumber = 0;
    float musicLevel = 1;   // sinks under fanfares
    Random chance{1};       // its own: mere sound must not change the game's

    std::function<void(const Audio::Heard&)> listener;
    Audio::Heard heard;
    double owed = 0;   // samples that the last frame's length left over
};

}   // namespace rt
