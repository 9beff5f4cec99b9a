/*
 * Offers to open the waiting bags at once, and does so: claim, save, show, list. The routine ends
 * when the list is closed, so a caller can leave the screen right after it.
 */
#include "game/rewards/chests/UI_OpenAll.h"

#include "game/foundation/windows/ViewManager.h"
#include "game/net/save/PlayerSetting.h"
#include "game/rewards/WindowID.h"
#include "game/ui/texts/StringID.h"

void UI_OpenAll::Describe(rt::Fields<UI_OpenAll>& saved) {
    saved("words", &UI_OpenAll::words);
}

void UI_OpenAll::Offer(int waiting) {
    Owner().SetActive(waiting >= LeastWaiting);
    words->SetString("chest_open_all", {waiting});
}

rt::Routine UI_OpenAll::Open(WaitingBags bags, std::function<rt::Routine()> opening) {
    // The window has to take out exactly a std::vector<Card>, as std::any converts nothing.
    const std::any won = Card::Together(bags.Claim());
    PlayerSetting::Save();
    co_await opening();
    const rt::Ref<Common::WindowBase> list =
        Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_BagsReward, won);
    co_await Common::WindowBase::UntilClosed(list);
}
