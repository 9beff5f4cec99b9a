#pragma once

#include <optional>

#include "game/foundation/Singleton.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Registry.h"

namespace PZ {

/// The application root. Lives from its first use to the end of the game: drives windows and sound every
/// frame, counts the time away, and shuts the match engine down. What features share with it is in
/// `AppState`.
class Pitchcraft : public MonoSingleton<Pitchcraft> {
public:
    static void Describe(rt::Fields<Pitchcraft>& saved) { saved.Order(rt::UpdateOrder::AppRoot); }

    /// The features, in their order. Once, by the start-up chain.
    void Init();

    int BackStageTime() const { return _backStageTime; }   // seconds away since start
    int AdTime() const { return _adTime; }                 // of these, with an ad on the screen

private:
    void Created() override;
    void Update() override;
    void Paused(bool paused) override;
    void Quitting() override;
    void CountTimeAway(int seconds);
    rt::Routine ForgetVideo();
    static void OnLowMemory();

    std::optional<double> _leaveTime;   // real time, as what is compared with it; only while away
    int _backStageTime = 0;
    int _adTime = 0;
};

}   // namespace PZ
