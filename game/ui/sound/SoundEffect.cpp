/*
 * Plays effects and music by SoundID and keeps the switches for music, sound and vibration in the
 * settings. Play gets the clip from ClipOf, builds the audio objects when needed, turns away
 * repeats, then uses the single music source or a free one from the pool. PlayEnvironment starts a
 * routine that feeds crowd songs into Play one after another. Play notes the source of such a song
 * in homeEnvironmentSfx or awayEnvironmentSfx, and OnUpdate, which must run every frame, moves its
 * volume towards the loudness given to SetCrowd.
 */
#include "game/ui/sound/SoundEffect.h"

#include <algorithm>
#include <array>

#include "game/foundation/Const.h"
#include "game/foundation/MonoHelper.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/match/MatchMode.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"
#include "runtime/device/Profile.h"
#include "runtime/math/Vec.h"
#include "runtime/services/Phone.h"

namespace {

bool IsHomeCrowd(SoundID sound) {
    return sound == SoundID::Play_02_home || sound == SoundID::Play_02_60win ||
           sound == SoundID::Play_02_60lose;
}

void SetSwitch(const char* key, const char* event, bool on) {
    rt::Settings::SetInt(key, on);
    EventLog::LogEvent(std::string(event) + (on ? "_on" : "_off"));
}

}   // namespace

std::string SoundEffect::SoundDir(SoundID soundId) {
    switch (soundId) {
        case SoundID::mus_build:
        case SoundID::ui_build_card_click_done:
        case SoundID::ui_build_done:
            return "Assets/UI/OuterBuild/Sound/";
        default:
            break;
    }
    if (rt::ToLower(NameOf(soundId)).starts_with("ui_card")) return "Assets/UI/CardCollection/Sound/";
    return PZ::Const::SoundRootSimple;   // the other style has no sounds of its own
}

std::shared_ptr<rt::AudioClip> SoundEffect::ClipOf(SoundID soundId) {
    if (const auto known = allAudioClips.find(soundId); known != allAudioClips.end()) return known->second;
    const std::string path = SoundDir(soundId) + std::string(NameOf(soundId));
    // The first ending that exists decides: with both files present the .wav is taken. A failed
    // load is not kept, so the next request tries again.
    for (const char* ending : {".wav", ".mp3"}) {
        if (!Common::ResourcesManager::Instance().IsFileExist(path + ending)) continue;
        auto clip = rt::Assets::Load<rt::AudioClip>(path + ending);
        if (!clip) rt::Log::Error("clip:{0} doesnt exist", NameOf(soundId));   // sic
        return clip ? allAudioClips[soundId] = clip : nullptr;
    }
    rt::Log::Error("failed to load sound {0}: {1}.mp3", NameOf(soundId), path);
    return nullptr;
}

void SoundEffect::MakeSources() {
    if (audioSourceObj) return;
    rt::Object& sounds = rt::Object::Create("Sounds");
    sounds.Persist();
    audioSourceObj = sounds;
    // Any old sources went with their object. The crowd pointers aim into this list, so they must
    // be cleared with it, or OnUpdate would follow them into freed memory.
    hintAudioSources.clear();
    homeEnvironmentSfx = awayEnvironmentSfx = nullptr;
    // AddHintSource looks this object up by name, so it has to exist first.
    rt::Object::Create("HintSoundSource", sounds);
    bgAudioSource.player = rt::Object::Create("BgSound", sounds).Add<rt::AudioSource>();
    bgAudioSource.player->isMusic = true;
    AddHintSource();
}

SoundEffect::Source& SoundEffect::AddHintSource() {
    // Each source has its own allocation, so pointers to it stay good while the pool grows.
    auto source = std::make_unique<Source>();
    source->player = audioSourceObj->Find("HintSoundSource")->Add<rt::AudioSource>();
    return *hintAudioSources.emplace_back(std::move(source));
}

SoundEffect::Source& SoundEffect::GetIdelAudioSource() {
    for (const auto& source : hintAudioSources)
        if (!source->player->IsPlaying()) return *source;
    return AddHintSource();
}

void SoundEffect::Play(SoundID soundId, Options options) {
    const auto clip = ClipOf(soundId);   // also with sound off: the first play after that must not wait
    if (!clip) return;
    MakeSources();
    const double now = rt::Clock::UnscaledTime();
    // With apart 0.1, a repeat after 0.05 s is dropped; with the default 0 nothing is. The time
    // counts from the start, even if the effect has ended.
    if (std::ranges::any_of(hintAudioSources, [&](const auto& source) {
            return source->sound == soundId && now - source->start < options.apart;
        }))
        return;
    bool isMusic = false;
    if (IsSoundPlaying(soundId, isMusic)) {
        if (isMusic) return;
        if (!options.multiple) Stop(soundId);
    }
    if (options.isBg ? !MusicOn() : !SoundOn()) return;
    Source& source = options.isBg ? bgAudioSource : GetIdelAudioSource();
    source.sound = soundId;
    source.start = now;
    source.player->SetClip(clip);
    source.player->loop = options.loop;
    if (options.isBg) {
        CurrentBgSound = soundId;
    } else {
        // Set each time, because a pooled source still has the values of its last effect.
        source.player->volume = options.volume;
        source.player->pitch = options.pitch;
        if (IsHomeCrowd(soundId)) homeEnvironmentSfx = &source;
        if (soundId == SoundID::Play_02_away) awayEnvironmentSfx = &source;
    }
    source.player->Play();
}

void SoundEffect::PlayBGM() {
    const SoundID music = PZ::CurrentMode().RealPvP ? SoundID::mus_pvp : SoundID::InGameBg;
    Play(music, {.loop = true, .isBg = true});
}

bool SoundEffect::IsSoundPlaying(SoundID soundId) const {
    bool isBg = false;
    return IsSoundPlaying(soundId, isBg);
}

bool SoundEffect::IsSoundPlaying(SoundID soundId, bool& isBg) const {
    isBg = bgAudioSource.IsPlaying(soundId);
    return isBg || std::ranges::any_of(hintAudioSources,
                                       [&](const auto& source) { return source->IsPlaying(soundId); });
}

void SoundEffect::Stop(SoundID soundId) {
    for (const auto& source : hintAudioSources)
        if (source->IsPlaying(soundId)) source->player->Stop();
    if (IsHomeCrowd(soundId)) homeEnvironmentSfx = nullptr;
    if (soundId == SoundID::Play_02_away) awayEnvironmentSfx = nullptr;
}

void SoundEffect::StopBgMusic() {
    if (bgAudioSource.player) bgAudioSource.player->Stop();
    for (const auto& source : hintAudioSources)
        if (source->player && source->player->loop) source->player->Stop();
}

void SoundEffect::StopSounds() {
    for (const auto& source : hintAudioSources)
        if (source->player) source->player->Stop();
    homeEnvironmentSfx = awayEnvironmentSfx = nullptr;
}

void SoundEffect::PlayEnvironment(bool home) {
    StopBgMusic();
    // The old routine has to end before its handle is overwritten, or both would go on singing and
    // only one could be stopped.
    StopEnvironment();
    environmentCO = Common::MonoHelper::StartCoroutine(PlayCrowd(home));
}

rt::Routine SoundEffect::PlayCrowd(bool home) {
    constexpr std::array homeCrowds{SoundID::Play_02_home, SoundID::Play_02_60win, SoundID::Play_02_60lose};
    while (true) {
        // From 0 the first song is place 1, then 2, 0 and 1 again. The place is kept between
        // matches, so the next one goes on from there.
        if (home) homeSong = (homeSong + 1) % homeCrowds.size();   // a short match hears them all
        const SoundID sound = home ? homeCrowds[homeSong] : SoundID::Play_02_away;
        environmentSfxId = sound;
        Play(sound);
        const auto clip = ClipOf(sound);
        // When nothing was started, a wait of one second lets the crowd return soon after sound is
        // switched on.
        co_await rt::Seconds(clip && SoundOn() ? clip->Length() : 1);
        co_await rt::Until([this] { return !_mute; });
    }
}

void SoundEffect::StopEnvironment() {
    environmentCO.Stop();
    if (environmentSfxId) Stop(*environmentSfxId);
    environmentSfxId.reset();
}

bool SoundEffect::IsEnvironmentPlaying() const {
    return IsSoundPlaying(SoundID::Play_02_home) || IsSoundPlaying(SoundID::Play_02_60win) ||
           IsSoundPlaying(SoundID::Play_02_60lose) || IsSoundPlaying(SoundID::Play_02_away);
}

void SoundEffect::OnUpdate() {
    const float step = rt::Clock::DeltaTime();
    // Moves by at most 1 a second: from 0.7 to 0.2 takes half a second, in steps of 0.02 at 0.02 s
    // a frame.
    crowdNow += rt::Clamp(crowdWanted - crowdNow, -step, step);
    // A loudness of 0.35 gives 0.35 / 0.7, half volume; from 0.7 upwards a song plays at full
    // volume.
    for (Source* songs : {homeEnvironmentSfx, awayEnvironmentSfx})
        if (songs && songs->player) songs->player->volume = std::min(crowdNow / crowdAtPlay, 1.0f);
    // This sound takes the loudness unscaled, over the volume given to Play.
    for (const auto& source : hintAudioSources)
        if (source->IsPlaying(SoundID::Play_01_crowd)) source->player->volume = crowdNow;
}

void SoundEffect::Vibrate(float interval, int64_t milliseconds) {
    if (!PZ::ABTest::Vibration() || !VibrateOn()) return;
    const double now = rt::Clock::RealTime();
    // Below zero means nothing has vibrated yet. The short, middle and long requests share this
    // time, so one can suppress another.
    if (lastVibrateT >= 0 && now - lastVibrateT <= interval) return;
    rt::Log::Info("<color=#00ffff>Vibrate</color>");
    rt::Phone::Vibrate(milliseconds);
    lastVibrateT = now;
}

bool SoundEffect::MusicOn() {
    return rt::Settings::GetInt("music", 1) == 1;
}
void SoundEffect::SetMusicOn(bool on) {
    SetSwitch("music", "music", on);
}
bool SoundEffect::SoundOn() {
    return rt::Settings::GetInt("sound", 1) == 1;
}
void SoundEffect::SetSoundOn(bool on) {
    SetSwitch("sound", "sound", on);
}

bool SoundEffect::VibrateOn() {
    // The first question settles the default and stores it: 4096 MB gives on, 2048 MB gives off.
    if (!rt::Settings::Has("vibrate"))
        rt::Settings::SetInt("vibrate", rt::Profile::Current().memoryMB > 3072);
    return rt::Settings::GetInt("vibrate") == 1;
}
void SoundEffect::SetVibrateOn(bool on) {
    SetSwitch("vibrate", "vibrate", on);
}
