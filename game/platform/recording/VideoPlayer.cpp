#include "game/platform/recording/VideoPlayer.h"

#include "game/platform/OnMainThread.h"
#include "runtime/services/Phone.h"

void VideoPlayer::Prepare(const std::string& url) {
    isPrepared = isPlaying = false;
    rt::Recorder::Prepare(url,
                          OnMainThread([self = rt::Ref<VideoPlayer>(this)](const rt::ServiceAnswer& answer) {
                              if (!self || answer.result != "prepared") return;
                              self->isPrepared = true;
                              if (self->targetTexture) self->targetTexture->Clear({0.5f, 0.5f, 0.5f, 1});
                              self->prepareCompleted.RaiseGuarded();
                          }));
}

void VideoPlayer::Play() {
    isPlaying = isPrepared;
}
