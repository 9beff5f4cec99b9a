#pragma once

#include <optional>

#include "runtime/scene/Component.h"
#include "tools/common/bots/Bots.h"

namespace PZ {
class Match;
}

/// Sits beside a match of one level: plays it by a bot, begins it again when it is over, and may film it from
/// above.
class Watcher : public rt::Component {
public:
    std::optional<bots::Habit> player = bots::Habit::Plain;   // none: whoever sits at the screen
    bool isAbove = false;

private:
    void Start() override;
    void Update() override;
    void LateUpdate() override;
    void Answer(PZ::Match& match);

    rt::Ref<rt::Object> eyeAbove;
    bots::Dice dice;
    float secondsAsked = 0, secondsOver = 0;
};
