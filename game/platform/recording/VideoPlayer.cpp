/*
 * Plays a recording in one of two ways, which the answer to Prepare picks. After "local", Update
 * draws a FilmLoop into targetTexture and raises prepareCompleted once the first picture is shown.
 * After "prepared", the texture turns grey and prepareCompleted comes at once.
 */
#include "game/platform/recording/VideoPlayer.h"

#include <utility>

#include "game/platform/OnMainThread.h"
#include "runtime/core/Clock.h"
#include "runtime/services/Recorder.h"

void VideoPlayer::Prepare(const std::string& url) {
    Stop();
    rt::Recorder::Prepare(
        url, OnMainThread([self = rt::Ref<VideoPlayer>(this), url](const rt::ServiceAnswer& answer) {
            if (!self) return;
            if (answer.result == "local") self->film = std::make_unique<rt::FilmLoop>(url);
            if (answer.result != "prepared") return;
            if (self->targetTexture) self->targetTexture->Clear({0.5f, 0.5f, 0.5f, 1});
            self->OnPrepared();
        }));
}

void VideoPlayer::OnPrepared() {
    isPrepared = true;
    prepareCompleted.RaiseGuarded();
}

void VideoPlayer::Play() {
    // Has no effect before the preparation is complete.
    isPlaying = isPrepared;
}

void VideoPlayer::Stop() {
    isPrepared = isPlaying = false;
    film.reset();
    shown.reset();
    seconds = 0;
}

void VideoPlayer::Update() {
    if (!film) return;
    // Unscaled, so a slowed or paused game does not slow the film.
    if (isPlaying) seconds += rt::Clock::UnscaledDeltaTime();
    // Asked for even while not playing, since the first picture is what completes the preparation.
    if (auto picture = film->Take(seconds)) Show(std::move(*picture));
    if (!isPrepared && shown) OnPrepared();
}

void VideoPlayer::Show(rt::Image picture) {
    if (shown)
        shown->SetImage(std::move(picture));
    else
        shown = std::make_shared<rt::Texture>(std::move(picture));
    if (!targetTexture) return;
    batch.Quad(shown.get(), {0, 0, float(targetTexture->Width()), float(targetTexture->Height())});
    batch.Draw(*targetTexture);
}
