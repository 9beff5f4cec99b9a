#pragma once

#include "runtime/scene/Component.h"

class StringID;

namespace PZ {

/// "Level complete" across the screen at the end of a won match, with confetti and fanfare.
class LevelCompleteBanner : public rt::Component {
public:
    static void Describe(rt::Fields<LevelCompleteBanner>& saved);
    void Show();

private:
    static rt::Routine DelayPlayLevelComplete();

    rt::Ref<StringID> label;
};

}   // namespace PZ
