#pragma once

#include <memory>
#include <string>

#include "runtime/core/Delegate.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/scene/Component.h"

/// Plays a recording into a picture, over and over. Decoding is the phone's business: here the picture is
/// grey.
class VideoPlayer : public rt::Component {
public:
    void Prepare(const std::string& url);
    void Play();
    void Stop() { isPlaying = false; }
    bool IsPlaying() const { return isPlaying; }

    std::shared_ptr<rt::RenderTarget> targetTexture;
    rt::Callbacks<> prepareCompleted;

private:
    bool isPrepared = false, isPlaying = false;
};
