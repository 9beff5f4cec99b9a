#pragma once

#include <vector>

#include "runtime/scene/Component.h"

class StringID;

/// "Full time", on the foot of the result: there it lies over nobody. It leaves its place to the stars.
class LevelCompleteBanner : public rt::Component {
public:
    static void Describe(rt::Fields<LevelCompleteBanner>& saved);
    void Show();

private:
    void ShowLater(bool areShown);

    rt::Ref<StringID> label;
    std::vector<rt::Ref<rt::Object>> later;   // what comes in its place
};
