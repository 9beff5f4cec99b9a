#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/scene/Fields.h"

class StringID;

/// The link to a duel's server is lost: home, or try again. It tells when the server answers again, before
/// the kick-off that the duel is off, and outside a duel what is wrong with a server that the player has
/// named. It stays above every other window of its layer, and open until whoever has shown it hides it. It
/// takes the place of the question of leaving, since it offers that too.
class Win_CheckConnection : public Common::WindowBase {
public:
    static constexpr float RetryAttemptSeconds = 6;   // until the button can be pressed again

    static void Describe(rt::Fields<Win_CheckConnection>& saved);

    static bool IsShowing();
    /// For one that is open already, only the answers change.
    static void Show(rt::Delegate<> onBackHome, rt::Delegate<> onRetry);
    static void SetHandlers(rt::Delegate<> onBackHome, rt::Delegate<> onRetry);
    /// Forgets the answers and the layer.
    static void Hide();
    /// In the layer of the search's window. A change closes it.
    static void SetMatchRoot(bool enabled);

    void OnOpen(const std::any& parameter) override;

private:
    void Update() override;
    void TellHowServerIs();
    void OnBackHome();
    void OnRetry();
    rt::Routine CoolDown();

    rt::Ref<rt::Button> backHomeBtn, retryBtn;
    rt::Ref<StringID> words, retryWords;
    bool wasSilent = false;
};
