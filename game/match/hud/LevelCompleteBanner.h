#pragma once

#include "runtime/scene/Component.h"

class StringID;

namespace PZ {

/// "Level complete" across the screen when all levels are won, with fanfare, and with confetti unless the
/// match itself was lost.
class LevelCompleteBanner : public rt::Component {
public:
    static void Describe(rt::Fields<LevelCompleteBanner>& saved);
    void Show();

private:
    static rt::Routine DelayPlayLevelComplete();

    rt::Ref<StringID> label;
};

}   // namespace PZ
