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
/// his way. The match driver owns one.
class RetryEffectManager {
public:
    /// The form in which the camera flies to the ball while the ghosts leap. It is switched off.
    static constexpr bool ShowCloseupRetryEffect = false;

    explicit RetryEffectManager(bool isCloseUp = ShowCloseupRetryEffect);
    ~RetryEffectManager();

    /// Hides the real players. `frames` run from the newest to the one that play goes back to; without any
    /// there is no effect.
    void Start(std::span<const EngineFrame> frames, PZ::Match& match);
    void Update(float deltaTime);   // match time that was played backwards
    bool IsRunning() const { return _retryEffectRoot && _retryNowTime < _retryNeedTime; }
    /// Shows again what `Start` has hidden, and no more.
    void Clear();

private:
    void AddGhost(rt::Object& player, std::vector<rt::Vec3> path);
    void StartCloseUp(std::span<const EngineFrame> frames, PZ::Match& match);

    bool isCloseUp;
    std::vector<rt::Ref<ReplayPlayerEffect>> _retryEffects;
    std::vector<rt::Ref<rt::Component>> switchedOff;   // of the real players
    float _retryNeedTime = 0;
    float _retryNowTime = -1;
    rt::Ref<rt::Object> _retryEffectRoot;
    std::unique_ptr<RetryCameraModule> _retryCameraModule;   // while the close-up has the camera
};
