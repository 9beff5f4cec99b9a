#include "runtime/audio/Output.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <dlfcn.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdlib>
#include <span>
#include <thread>

#include "runtime/assets/Bundle.h"
#include "runtime/audio/SoundFile.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/scene/Frame.h"

namespace rt {

namespace {

constexpr size_t mostVoices = 24;
constexpr double sameSound = 0.025;   // s; twice within that is heard once
constexpr float varied = 0.04f;       // share of the pitch
constexpr float lowered = 0.25f;      // music under a fanfare, -12 dB
constexpr float timeToSink = 0.06f;   // s
constexpr float timeToRise = 0.8f;    // s
constexpr float shortFade = 0.03f;    // s
constexpr float longFade = 0.4f;      // s, for loops and music
constexpr float slowFade = 2.5f;      // s, for a crowd that calms down
constexpr float shortSound = 3;       // s; what may fall silent when too many play
constexpr double hardlyHeard = 0.1;   // s; what is stopped so soon was a mistake
constexpr double lookEvery = 1;       // s, for another output when ours is gone
constexpr std::chrono::seconds patience(2);

float Toward(float value, float wanted, float step) {
    return value < wanted ? std::min(value + step, wanted) : std::max(value - step, wanted);
}

void KeepQuiet(const char*, int, const char*, int, const char*, ...) {}

/// Without a sound card both libraries would fill the console; our own line says it all.
void QuietLibraries() {
    setenv("ALSOFT_LOGLEVEL", "0", 0);   // who looks for a fault sets it
    using Handler = void (*)(const char*, int, const char*, int, const char*, ...);
    void* library = dlopen("libasound.so.2", RTLD_LAZY);   // OpenAL may load it only when it looks for cards
    const auto setHandler =
        library ? reinterpret_cast<int (*)(Handler)>(dlsym(library, "snd_lib_error_set_handler")) : nullptr;
    if (setHandler) setHandler(&KeepQuiet);
}

/// On a thread of its own, which need not end.
template <class Work>
auto DoAside(Work work) {
    std::packaged_task task(std::move(work));
    auto result = task.get_future();
    std::thread(std::move(task)).detach();
    return result;
}

/// None when there is no such device, or it does not work.
ALCcontext* OpenContext(ALCdevice* device, std::vector<int> wishes = {}) {
    if (!device) return nullptr;
    // The clips are mixed for plain loudspeakers; a goal in a busy moment must not clip
    wishes.insert(wishes.end(), {ALC_HRTF_SOFT, ALC_FALSE, ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0});
    ALCcontext* context = alcCreateContext(device, wishes.data());
    if (!context) alcCloseDevice(device);
    return context;
}

std::future<ALCcontext*> OpenAside() {
    return DoAside([] { return OpenContext(alcOpenDevice(nullptr)); });
}

/// Half the power for each loudspeaker. The card's own way from one to two would lose 1.5 dB.
std::vector<int16_t> ForBoth(std::span<const int16_t> samples) {
    std::vector<int16_t> both;
    both.reserve(samples.size() * 2);
    for (const int16_t value : samples) both.insert(both.end(), 2, int16_t(float(value) * 0.70711f));
    return both;
}

void Send(unsigned buffer, const std::vector<int16_t>& samples, int rate) {
    alBufferData(buffer, AL_FORMAT_STEREO16, samples.data(),
                 static_cast<ALsizei>(samples.size() * sizeof(int16_t)), rate);
}

}   // namespace

/// While this lives, the first output is opened so that the sound server may move our sound to another one: a
/// headset that comes or goes.
class MovableOutput {
public:
    MovableOutput() {
        constexpr std::string_view settings = "[pulse]\nallow-moves = true\n";
        if (std::getenv(variable)) return;   // the player has his own
        file = memfd_create("sound settings", MFD_CLOEXEC);
        if (file < 0 || write(file, settings.data(), settings.size()) < 0) return;
        setenv(variable, ("/proc/self/fd/" + std::to_string(file)).c_str(), 1);
    }
    ~MovableOutput() {
        if (file < 0) return;
        unsetenv(variable);   // of no use to programs that we start
        close(file);
    }
    MovableOutput(const MovableOutput&) = delete;

private:
    static constexpr const char* variable = "ALSOFT_CONF";
    int file = -1;
};

/// A long sound on its way to the sound card. The main thread keeps four seconds ahead: a ground takes its
/// time to load.
class AudioStream {
public:
    AudioStream(const AudioClip& clip, unsigned source, bool loops, double from);
    ~AudioStream();   // after its source
    AudioStream(const AudioStream&) = delete;

    void Feed();

private:
    void Queue(unsigned buffer);   // with the next half second

    SoundFile file;
    unsigned source;
    bool loops;
    std::array<unsigned, 8> buffers{};
};

AudioStream::AudioStream(const AudioClip& clip, unsigned source, bool loops, double from)
    : file(Content::Stream(clip.Path()), clip.Path()), source(source), loops(loops) {
    file.GoTo(static_cast<size_t>(from * file.Rate()));
    alGenBuffers(static_cast<ALsizei>(buffers.size()), buffers.data());
    for (const unsigned buffer : buffers) Queue(buffer);
}

AudioStream::~AudioStream() {
    alDeleteBuffers(static_cast<ALsizei>(buffers.size()), buffers.data());
}

void AudioStream::Queue(unsigned buffer) {
    std::vector<int16_t> piece(static_cast<size_t>(file.Rate() * file.Channels() / 2));
    size_t length = file.Read(piece);
    if (loops && length < piece.size()) {
        file.GoTo(0);
        length += file.Read(std::span(piece).subspan(length));
    }
    piece.resize(length);
    if (length == 0) return;
    Send(buffer, file.Channels() == 1 ? ForBoth(piece) : piece, file.Rate());
    alSourceQueueBuffers(source, 1, &buffer);
}

void AudioStream::Feed() {
    ALint played = 0, waiting = 0, state = 0;
    alGetSourcei(source, AL_SOURCE_STATE, &state);   // first: what ends from here on is not played again
    alGetSourcei(source, AL_BUFFERS_PROCESSED, &played);
    for (; played > 0; --played) {
        ALuint buffer = 0;
        alSourceUnqueueBuffers(source, 1, &buffer);
        Queue(buffer);
    }
    alGetSourcei(source, AL_BUFFERS_QUEUED, &waiting);
    if (state == AL_STOPPED && waiting > 0) alSourcePlay(source);   // a frame took longer than what lay ahead
}

AudioOutput::AudioOutput() {
    Frame::On(Step::EndOfFrame, [this] { Update(); });
}

AudioOutput::~AudioOutput() {
    for (Voice& voice : voices) {
        alDeleteSources(1, &voice.source);
        voice.source = 0;
    }
    std::exchange(voices, {}).clear();   // clips give their buffers back while the card is open
    if (context) Close().wait_for(patience);
}

std::future<void> AudioOutput::Close() {
    alcMakeContextCurrent(nullptr);
    context = nullptr;
    // It takes its context along. `alcDestroyContext` would lock all others out while the server is silent
    return DoAside([closed = std::exchange(device, nullptr)] { alcCloseDevice(closed); });
}

bool AudioOutput::Open() {
    if (context || next.valid()) return true;
    QuietLibraries();
    movable = std::make_unique<MovableOutput>();
    next = OpenAside();
    if (next.wait_for(patience) == std::future_status::ready)
        TakeNext();
    else
        Log::Warning("the sound server does not answer: the game is silent until it does");
    return context || next.valid();
}

/// The sound server may end and come back. False while nothing is heard.
bool AudioOutput::FollowOutput() {
    if (next.valid() && next.wait_for(std::chrono::seconds(0)) == std::future_status::ready) TakeNext();
    if (!context) return false;
    ALCint isConnected = ALC_TRUE;
    alcGetIntegerv(device, ALC_CONNECTED, 1, &isConnected);
    if (!isConnected && !next.valid() && Clock::UnscaledTime() >= lookAgain) {
        lookAgain = Clock::UnscaledTime() + lookEvery;
        next = OpenAside();
    }
    return isConnected;
}

/// What should sound goes on with the new output.
void AudioOutput::TakeNext() {
    movable.reset();
    ALCcontext* opened = next.get();
    if (!opened && context) return;   // the next one may work
    for (Voice& voice : voices) {
        alDeleteSources(1, &voice.source);
        voice.stream.reset();
    }
    if (context) Close();
    opened ? Use(opened) : Log::Warning("no sound card: the game is silent");
    std::erase_if(voices, [&](Voice& voice) {
        return !opened || voice.isEnding || !voice.owner || !voice.owner->IsPlaying() || !Begin(voice);
    });
}

bool AudioOutput::Record(std::function<void(const Audio::Heard&)> wanted) {
    QuietLibraries();
    const auto open = reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(
        alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
    if (context || !open) return false;
    ALCcontext* opened =
        OpenContext(open(nullptr), {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
                                    ALC_FLOAT_SOFT, ALC_FREQUENCY, Audio::Heard::rate});
    if (!opened) return false;
    Use(opened);
    listener = std::move(wanted);
    return true;
}

void AudioOutput::Use(ALCcontext* opened) {
    context = opened;
    device = alcGetContextsDevice(context);
    alcMakeContextCurrent(context);
    ++outputs;
}

std::shared_ptr<AudioClip> AudioOutput::Read(SoundFile& file, bool isLong) {
    auto clip = std::make_shared<AudioClip>();
    clip->frames = file.Frames();
    clip->channels = file.Channels();
    clip->rate = file.Rate();
    const std::string comment = file.Comment();
    clip->lowersMusic = comment.find('!') != comment.npos;
    clip->variesPitch = comment.find('~') != comment.npos;
    clip->diesAway = comment.find('>') != comment.npos;
    if (isLong) return clip;
    clip->samples.resize(clip->frames * static_cast<size_t>(clip->channels));
    clip->samples.resize(file.Read(clip->samples));
    return clip;
}

int AudioOutput::Start(AudioSource& source) {
    if (!context && !next.valid()) return 0;
    const std::shared_ptr<AudioClip>& clip = source.Clip();
    const double now = Clock::UnscaledTime();
    const bool isDoubled = std::any_of(voices.begin(), voices.end(), [&](const Voice& other) {
        return other.clip == clip && !other.isEnding && now - other.start < sameSound;
    });
    if (isDoubled) return 0;
    MakeRoom();

    Voice voice;
    voice.number = ++lastNumber;
    voice.clip = clip;
    voice.owner = source;
    voice.start = now;
    voice.isLoop = source.loop;
    voice.isMusic = source.isMusic;
    voice.pitch = source.pitch * (clip->VariesPitch() ? 1 + chance.Float(-varied, varied) : 1);
    if (voice.isMusic && voice.isLoop && clip->cutAt > 0) {
        voice.played = clip->cutAt;
        voice.fade = 0;
        voice.timeToFade = longFade;
    }
    voice.gain = source.volume;
    if (context && !Begin(voice)) return 0;
    if (listener) heard.started.push_back({clip, voice.gain, voice.pitch});
    voices.push_back(std::move(voice));
    return lastNumber;
}

/// On the output that is open now, from where it was.
bool AudioOutput::Begin(Voice& voice) {
    AudioClip& clip = *voice.clip;
    alGenSources(1, &voice.source);
    if (alGetError() != AL_NO_ERROR) return false;
    const double from = std::fmod(voice.played, double(clip.Length()));
    if (clip.samples.empty()) {
        try {
            voice.stream = std::make_unique<AudioStream>(clip, voice.source, voice.isLoop, from);
        } catch (const DataError& error) {   // its file is gone since the clip was loaded
            Log::Error("{0}", error.what());
            alDeleteSources(1, &voice.source);
            return false;
        }
    } else {
        alSourcei(voice.source, AL_BUFFER, static_cast<ALint>(BufferOf(clip)));
        alSourcei(voice.source, AL_LOOPING, voice.isLoop);
        alSourcef(voice.source, AL_SEC_OFFSET, static_cast<float>(from));
    }
    alSourcei(voice.source, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcef(voice.source, AL_PITCH, voice.pitch);
    Advance(voice, 0);
    alSourcePlay(voice.source);
    return true;
}

/// The oldest short sound falls silent; its source goes on as if it played.
void AudioOutput::MakeRoom() {
    const auto isHeard = [](const Voice& voice) { return !voice.isEnding; };
    if (size_t(std::count_if(voices.begin(), voices.end(), isHeard)) < mostVoices) return;
    const auto oldest = std::find_if(voices.begin(), voices.end(), [&](const Voice& voice) {
        return isHeard(voice) && !voice.isLoop && !voice.isMusic && voice.clip->Length() < shortSound;
    });
    if (oldest != voices.end()) End(*oldest);
}

void AudioOutput::End(Voice& voice) {
    const bool isLong = voice.isLoop || voice.isMusic || voice.clip->Length() > shortSound;
    const bool wasMeant = Clock::UnscaledTime() - voice.start >= hardlyHeard;
    voice.isEnding = true;
    voice.timeToFade = !wasMeant || !isLong ? shortFade : voice.clip->DiesAway() ? slowFade : longFade;
    if (voice.isMusic) voice.clip->cutAt = voice.played;
}

void AudioOutput::Release(int number) {
    Voice* voice = Find(number);
    if (!voice) return;
    End(*voice);
    if (listener) heard.stopped.push_back(voice->clip);
}

void AudioOutput::Hold(int number, bool isHeld) {
    const Voice* voice = Find(number);
    if (!voice) return;
    ALint state = 0;
    alGetSourcei(voice->source, AL_SOURCE_STATE, &state);
    if (isHeld)
        alSourcePause(voice->source);
    else if (state == AL_PAUSED)   // any other would begin again
        alSourcePlay(voice->source);
}

void AudioOutput::Free(AudioClip& clip) {
    if (clip.buffer && clip.ofOutput == outputs) alDeleteBuffers(1, &clip.buffer);
}

AudioOutput::Voice* AudioOutput::Find(int number) {
    const auto found = std::find_if(voices.begin(), voices.end(),
                                    [number](const Voice& voice) { return voice.number == number; });
    return found == voices.end() ? nullptr : &*found;
}

unsigned AudioOutput::BufferOf(AudioClip& clip) {
    if (clip.buffer && clip.ofOutput == outputs) return clip.buffer;
    alGenBuffers(1, &clip.buffer);
    clip.ofOutput = outputs;
    Send(clip.buffer, clip.channels == 1 ? ForBoth(clip.samples) : clip.samples, clip.rate);
    return clip.buffer;
}

void AudioOutput::Update() {
    const bool isHeard = FollowOutput();
    if (!context && !next.valid()) return;
    const float seconds = Clock::UnscaledDeltaTime();
    const bool isFanfare = std::any_of(voices.begin(), voices.end(), [](const Voice& voice) {
        return voice.clip->LowersMusic() && !voice.isEnding;
    });
    const float step = (1 - lowered) * seconds / (isFanfare ? timeToSink : timeToRise);
    musicLevel = Toward(musicLevel, isFanfare ? lowered : 1, step);

    for (Voice& voice : voices) Advance(voice, seconds);
    std::erase_if(voices, [isHeard](Voice& voice) {
        if (voice.stream) voice.stream->Feed();
        ALint state = AL_STOPPED;
        alGetSourcei(voice.source, AL_SOURCE_STATE, &state);
        const bool isOver = (isHeard && state == AL_STOPPED) || (voice.isEnding && voice.fade <= 0);
        if (isOver) alDeleteSources(1, &voice.source);
        return isOver;
    });
    if (listener) TellListener(seconds);
}

void AudioOutput::TellListener(float seconds) {
    static const auto render =
        reinterpret_cast<LPALCRENDERSAMPLESSOFT>(alcGetProcAddress(nullptr, "alcRenderSamplesSOFT"));
    owed += double(seconds) * Audio::Heard::rate;
    const auto count = static_cast<ALCsizei>(owed);
    owed -= count;
    heard.samples.resize(static_cast<size_t>(count) * 2);
    render(device, heard.samples.data(), count);
    listener(std::exchange(heard, {}));
}

void AudioOutput::Advance(Voice& voice, float seconds) {
    if (!voice.isEnding && voice.owner) voice.gain = voice.owner->volume;
    if (voice.timeToFade > 0)
        voice.fade = Toward(voice.fade, voice.isEnding ? 0 : 1, seconds / voice.timeToFade);
    voice.played += double(seconds) * voice.pitch;
    alSourcef(voice.source, AL_GAIN,
              std::max(voice.gain, 0.0f) * voice.fade * (voice.isMusic ? musicLevel : 1));
}

}   // namespace rt
