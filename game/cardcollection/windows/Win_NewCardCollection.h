#pragma once

#include "game/foundation/windows/WindowBase.h"

class StringID;

/// Announces the card event, a new round of it, or that it is won: the parameter is "start", "restart" or
/// "over", and "start_over" for the event when the career is behind him.
class Win_NewCardCollection : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_NewCardCollection>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    rt::Ref<rt::Button> closeBtn, playBtn;
    rt::Ref<StringID> title, desc;
};
