#include "runtime/audio/Audio.h"

#include <sndfile.h>

#include <algorithm>
#include <cstring>

#include "runtime/audio/Output.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Error.h"
#include "runtime/core/Statics.h"
#include "runtime/scene/Registry.h"

namespace rt {

namespace {

Static<AudioOutput> output;

/// Lets the decoder read from memory.
struct Reader {
    std::string_view bytes;
    sf_count_t place = 0;

    static Reader& Of(void* user) { return *static_cast<Reader*>(user); }
    static sf_count_t Length(void* user) { return sf_count_t(Of(user).bytes.size()); }
    static sf_count_t Tell(void* user) { return Of(user).place; }
    static sf_count_t Seek(sf_count_t offset, int from, void* user) {
        Reader& reader = Of(user);
        const sf_count_t base = from == SEEK_SET ? 0 : from == SEEK_CUR ? reader.place : Length(user);
        return reader.place = std::clamp<sf_count_t>(base + offset, 0, Length(user));
    }
    static sf_count_t Read(void* to, sf_count_t count, void* user) {
        Reader& reader = Of(user);
        count = std::min(count, Length(user) - reader.place);
        std::memcpy(to, reader.bytes.data() + reader.place, size_t(count));
        reader.place += count;
        return count;
    }
    static sf_count_t Write(const void*, sf_count_t, void*) { return 0; }
};

/// A damaged head could ask for any size.
constexpr sf_count_t mostSamples = 200'000'000;

}   // namespace

std::shared_ptr<AudioClip> AudioClip::Decode(std::string_view bytes, const std::string& file) {
    SF_VIRTUAL_IO access{Reader::Length, Reader::Seek, Reader::Read, Reader::Write, Reader::Tell};
    Reader reader{bytes};
    SF_INFO info{};
    const std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> sound(
        sf_open_virtual(&access, SFM_READ, &info, &reader), sf_close);
    if (!sound) throw DataError(file, sf_strerror(nullptr));
    if (info.channels < 1 || info.channels > 2 || info.samplerate < 1 ||
        info.frames * info.channels > mostSamples)
        throw DataError(file, "neither mono nor stereo, or far too long");

    auto clip = std::make_shared<AudioClip>();
    clip->samples.resize(size_t(info.frames * info.channels));
    const sf_count_t read = sf_readf_short(sound.get(), clip->samples.data(), info.frames);
    if (read <= 0) throw DataError(file, "holds no sound");
    clip->frames = size_t(read);
    clip->samples.resize(size_t(read * info.channels));
    clip->channels = info.channels;
    clip->rate = info.samplerate;
    const char* comment = sf_get_string(sound.get(), SF_STR_COMMENT);
    clip->lowersMusic = comment && std::strchr(comment, '!');
    clip->variesPitch = comment && std::strchr(comment, '~');
    return clip;
}

AudioClip::~AudioClip() {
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
    Stop();
    clip = std::move(value);
}

void AudioSource::Play() {
    Stop();
    if (!clip || !IsActiveAndEnabled()) return;
    end = Clock::UnscaledTime() + double(clip->Length()) / std::max(double(pitch), 0.01);
    voice = output->Start(*this);
}

void AudioSource::Stop() {
    end = 0;
    if (voice) output->Release(std::exchange(voice, 0));
}

bool AudioSource::IsPlaying() const {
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
void Audio::SetVolume(float volume) {
    output->volume = std::clamp(volume, 0.0f, 1.0f);
}

void RegisterAudio() {
    Register<AudioSource>("AudioSource");
    Assets::AddLoader<AudioClip>(
        [](const std::string& path) { return AudioClip::Decode(ReadContentText(path), path); });
}

}   // namespace rt
