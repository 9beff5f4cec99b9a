#pragma once

#include <memory>
#include <span>
#include <vector>

#include "game/engine/EngineFrame.h"
#include "runtime/scene/Component.h"

class ReplayPlayerEffect;
class RetryCameraModule;
namespace PZ {
class Match;
}

/// The ghosts of a rewind: while play runs backwards, every man falls into triangles that stream back along
/// his way. The match driver owns one. It hides the real players; the driver shows them again.
class RetryEffectManager {
public:
    RetryEffectManager();
    ~RetryEffectManager();

    /// `frames` run from the newest to the one that play goes back to. Without any there is no effect.
    void Start(std::span<const EngineFrame> frames, PZ::Match& match);
    void Update(float deltaTime);   // match time that was played backwards
    bool IsRunning() const { return _retryEffectRoot && _retryNowTime < _retryNeedTime; }
    void Clear();

private:
    std::vector<rt::Ref<ReplayPlayerEffect>> _retryEffects;
    float _retryNeedTime = 0;
    float _retryNowTime = -1;
    rt::Ref<rt::Object> _retryEffectRoot;
    std::unique_ptr<RetryCameraModule> _retryCameraModule;   // only while the close-up runs
};
