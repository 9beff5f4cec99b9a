#pragma once

#include <memory>
#include <string>

#include "runtime/core/Delegate.h"
#include "runtime/draw/Batch.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/Texture.h"
#include "runtime/scene/Component.h"
#include "runtime/video/FilmLoop.h"

/// Plays a recording into a picture, over and over. Its first picture is there as soon as it is prepared.
class VideoPlayer : public rt::Component {
public:
    void Prepare(const std::string& url);
    void Play();
    /// Lets go of the recording.
    void Stop();
    bool IsPlaying() const { return isPlaying; }

    std::shared_ptr<rt::RenderTarget> targetTexture;
    rt::Callbacks<> prepareCompleted;

private:
    void Update() override;
    void OnPrepared();
    void Show(rt::Image picture);

    std::unique_ptr<rt::FilmLoop> film;   // none: the service script plays it, and the picture is grey
    std::shared_ptr<rt::Texture> shown;
    rt::Batch batch;
    bool isPrepared = false, isPlaying = false;
    double seconds = 0;   // played, over all rounds
};
