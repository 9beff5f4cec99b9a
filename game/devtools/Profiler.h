#pragma once

namespace PZ {

/// Switches for a debugger: nothing in the game calls them.
class Profiler {
public:
    static Profiler& Instance();

    void DisablePlayerAnimation() { StopUpdateAnimation = true; }
    void EnableUpdatePlayerAnimation() { StopUpdateAnimation = false; }
    void SwitchResolution(int width, int height);
    void SetGraphicLevel(int level);

    bool StopUpdateAnimation = false;
};

}   // namespace PZ
