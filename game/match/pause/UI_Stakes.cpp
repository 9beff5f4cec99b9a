/*
 * Lays out the stakes and makes room for them on the sheet. Heights and the row's position change
 * relative to what they were, so a second ShowOn on the same sheet would add the room again.
 */
#include "game/match/pause/UI_Stakes.h"

#include "game/match/controller/RunningEvents.h"
#include "game/match/windows/rewind/LostBuffs.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/UiBox.h"

void UI_Stakes::Describe(rt::Fields<UI_Stakes>& saved) {
    saved("streaks", &UI_Stakes::streaks);
    saved("boostWords", &UI_Stakes::boostWords);
    saved("nextRow", &UI_Stakes::nextRow);
}

bool UI_Stakes::ShowOn(rt::Object& sheet) {
    const auto stakes = PZ::RunningEvents::AtStake();
    const bool hasStreaks = stakes.Streak() || stakes.firstTry;
    if (!hasStreaks && !stakes.boosts) return false;
    rt::Object& boosts = *boostWords->Parent();
    rt::UiBox& box = rt::UiBox::Of(Owner());
    ShowLostBuffs(boostWords);
    // The boosts move below the streaks, and the box must grow before the sheet reads its height:
    // with `nextRow` 140 a box of 200 becomes 340, and the sheet grows by 340.
    if (hasStreaks && stakes.boosts) {
        boostWords->SetActive(false);
        rt::UiBox& row = rt::UiBox::Of(boosts);
        row.SetAnchoredPosition(row.AnchoredPosition() - rt::Vec2{0, nextRow});
        box.SetHeight(box.Size().y + nextRow);
    }
    boosts.SetActive(stakes.boosts);
    streaks->SetActive(hasStreaks);
    Owner().SetActive(true);
    rt::UiBox& paper = rt::UiBox::Of(sheet);
    paper.SetHeight(paper.Size().y + box.Size().y);
    return true;
}
