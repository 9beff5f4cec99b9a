#pragma once

#include "game/events/EventScreen.h"

/// Tells that the champion road has opened (parameter true) or closed. The levels of its chapters count from
/// this moment.
class Win_NewInstance : public EventScreen {
public:
    static void Describe(rt::Fields<Win_NewInstance>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    rt::Ref<rt::Button> playBtn;
    rt::Ref<StringID> title, desc;
};
