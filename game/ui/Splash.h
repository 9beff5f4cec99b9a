#pragma once

#include "runtime/core/Delegate.h"

namespace rt {
class Object;
}

/// What the loading screen shares with the screens that follow it.
class Splash {
public:
    /// Number of the splash picture, from 1; other screens show the one that belongs to it.
    static int SplashPlan();
    static void SetSplashPlan(int plan);

    /// How far pictures move up on tall screens, in canvas units.
    static float adaptedHeight();
    static void Raise(rt::Object* object);   // by that much

    /// Once a run, by whichever screen comes first: how long the start took.
    static void SendStartUpEvent();
    static rt::Callbacks<>& OnStartUpSent();
};
