#pragma once

#include "game/foundation/windows/WindowBase.h"

class StringID;

/// "Leave the duel?", and what that costs at this moment. Its parameter, an `rt::Delegate<>`, does it and
/// runs before the window closes.
class Win_QuitPvPConfirm : public Common::WindowBase {
public:
    /// Null while nothing is asked.
    static Win_QuitPvPConfirm* Current();

    static void Describe(rt::Fields<Win_QuitPvPConfirm>& saved);
    void OnOpen(const std::any& parameter) override;
    void OnUpdate(float deltaTime) override;

    bool endsGame = false;   // it is asked because the player closes the game

private:
    rt::Ref<rt::Button> closeBtn, confirmBtn;
    rt::Ref<StringID> words;
};
