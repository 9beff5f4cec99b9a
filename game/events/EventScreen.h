#pragma once

#include <functional>

#include "game/avatar/collection/ChestRecords.h"
#include "game/foundation/windows/WindowBase.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"

/// A window of an event over the career map.
class EventScreen : public Common::WindowBase {
public:
    static void Describe(rt::Fields<EventScreen>& saved);
    void OnOpen(const std::any& parameter) override;

    /// Runs when the player closes it, but not when it gives way to a match.
    std::function<void()> AfterClose;

protected:
    struct Chest {
        int sceneId = 0;
        ChestType type = ChestType::None;
        std::function<void()> noteClaimed;   // in the frame that pays
        std::function<void()> afterwards;    // this window is back
        bool restoresBanner = true;
    };
    /// Goes to the chest's screen. The windows of events hide meanwhile.
    void OpenChest(Chest chest);
    /// Closes for another window, which takes over whoever waits for this one.
    void GiveWayTo(std::string_view windowId);
    /// Keeps the countdown on it: "end" once that text begins with "-".
    void CountDown(std::string (*remain)());
    virtual bool IsDone() const { return false; }   // nothing is left to win: it tells when the next begins
    virtual void OnOver() {}                        // it has, or had before
    static void ShowItem(const rt::Ref<rt::UiImage>& image, int itemId);   // none hides it

    rt::Ref<rt::Button> closeBtn;

private:
    void OnCloseButton();
    void RefreshRemain();

    rt::Ref<StringID> countdown;   // may be none
    std::string (*remainOfEvent)() = nullptr;
};
