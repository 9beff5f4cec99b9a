/*
 * Ties clips and their sources to one shared sound output. A source keeps two things apart: `end`,
 * the time by the clock that answers whether it plays, and `voice`, the number of what is heard.
 * So game logic runs the same when no voice was given.
 */
#include "runtime/audio/Audio.h"

#include <algorithm>
#include <sstream>

#include "runtime/assets/Bundle.h"
#include "runtime/audio/Output.h"
#include "runtime/audio/SoundFile.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/scene/Registry.h"

namespace rt {

static Static<AudioOutput> output;

std::shared_ptr<AudioClip> AudioClip::Decode(std::string_view bytes, const std::string& file) {
    SoundFile sound(std::make_unique<std::istringstream>(std::string(bytes)), file);
    return AudioOutput::Read(sound, false);
}

AudioClip::~AudioClip() {
    // A clip that goes must not create the output only to free a buffer in it.
    if (AudioOutput* open = output.Existing()) open->Free(*this);
}

void AudioSource::Describe(Fields<AudioSource>& saved) {
    saved("clip", &AudioSource::clip);
    saved("loop", &AudioSource::loop);
    saved("playOnLoad", &AudioSource::playOnLoad);
    saved("isMusic", &AudioSource::isMusic);
    saved("volume", &AudioSource::volume);
    saved("pitch", &AudioSource::pitch);
    saved.Method("Play", &AudioSource::Play);
    saved.Method("Stop", &AudioSource::Stop);
}

void AudioSource::SetClip(std::shared_ptr<AudioClip> value) {
    // Stops first, while the voice still belongs to the old clip.
    Stop();
    clip = std::move(value);
}

void AudioSource::Play() {
    Stop();
    if (!clip || !IsActiveAndEnabled()) return;
    // A clip of 3 s at pitch 2 ends after 1.5 s. The lower bound keeps a pitch of 0 from dividing
    // by zero.
    end = Clock::UnscaledTime() + double(clip->Length()) / std::max(double(pitch), 0.01);
    voice = output->Start(*this);
}

void AudioSource::Stop() {
    end = 0;
    if (voice) output->Release(std::exchange(voice, 0));
}

bool AudioSource::IsPlaying() const {
    // The small margin lets a clip end in the frame that reaches its end despite rounding.
    return end > 0 && (loop || Clock::UnscaledTime() + 1e-6 < end);
}

void AudioSource::Enabled() {
    if (playOnLoad) Play();
}
void AudioSource::Disabled() {
    Stop();
}
void AudioSource::Paused(bool paused) {
    if (voice) output->Hold(voice, paused);
}

bool Audio::UseSoundCard() {
    return output->Open();
}
bool Audio::Record(std::function<void(const Heard&)> listener) {
    return output->Record(std::move(listener));
}

void RegisterAudio() {
    Register<AudioSource>("AudioSource");
    Assets::AddLoader<AudioClip>([](const std::string& path) {
        // Counted over all channels: 131072 samples are about 1.4 s of stereo at 48000 Hz.
        constexpr size_t longest = 1 << 17;   // samples that stay in memory
        SoundFile file(Content::Stream(path), path);
        return AudioOutput::Read(file, file.Frames() * static_cast<size_t>(file.Channels()) > longest);
    });
}

}   // namespace rt
