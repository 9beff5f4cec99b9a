/*
 * Shows the search for an opponent and then the meeting of the two. Opening starts the search
 * scene and a timer for the hint about long waits. ShowFound ends the search state, fills in both
 * sides from the prepared duel data and the session, and starts a slide followed by the found
 * scene. When that scene finishes, OnMatchOver tells the lobby to load the match. The flag found
 * links these steps: it ends the search routine's wait and blocks cancelling.
 */
#include "game/online/duel/Win_PvPMatching.h"

#include <algorithm>

#include "game/avatar/portrait/ProfilePic.h"
#include "game/duel/PvPTierInfo.h"
#include "game/duel/PvpNet.h"
#include "game/duel/PvpSessionData.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/net/save/PlayerSetting.h"
#include "game/online/duel/PvPMatchTimelinePlayer.h"
#include "game/protocol/message.pb.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/pictures/FlagHelper.h"
#include "game/ui/sound/SoundEffect.h"
#include "game/ui/texts/BlockedWordManager.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Slide.h"
#include "runtime/ui/UiImage.h"

void Win_PvPMatching::Describe(rt::Fields<Win_PvPMatching>& saved) {
    using Self = Win_PvPMatching;
    saved("myProfile", &Self::myProfile);
    saved("oppoProfile", &Self::oppoProfile);
    saved("myNation", &Self::myNation);
    saved("oppoNation", &Self::oppoNation);
    saved("myName", &Self::myName);
    saved("oppoName", &Self::oppoName);
    saved("myTier", &Self::myTier);
    saved("oppoTier", &Self::oppoTier);
    saved("myTierIcon", &Self::myTierIcon);
    saved("oppoTierIcon", &Self::oppoTierIcon);
    saved("myTierText", &Self::myTierText);
    saved("oppoTierText", &Self::oppoTierText);
    saved("mySubTierElite", &Self::mySubTierElite);
    saved("oppoSubTierElite", &Self::oppoSubTierElite);
    saved("nobody", &Self::nobody);
    saved("searching", &Self::searching);
    saved("turns", &Self::turns);
    saved("cancelBtn", &Self::cancelBtn);
    saved("loading", &Self::loading);
    saved("timelineScreen", &Self::timelineScreen);
    saved("foundMoveUp", &Self::foundMoveUp);
}

void Win_PvPMatching::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    cancelBtn->Clicked.Add(this, &Win_PvPMatching::OnCancelClick);
    myNation->SetSprite(FlagHelper::GetNationSprite(PlayerSetting::Nationality()));
    ui::SetWritten(myName, BlockedWordManager::Instance().MaskBlockedWords(PZ::GameData::HeroName()));

    const rt::Vec2 screen = rt::Canvas::ScreenSize();
    // Scaled by how tall the screen is: 1080 x 1920 gives a factor of 1 and keeps 500, while 1080
    // x 2400 gives 1.25 and makes it 625.
    foundMoveUp *= screen.y / screen.x / (16 / 9.f);
    // Names and tiers stay hidden until ShowFound has an opponent to set beside them.
    ui::Show(std::vector{ui::ParentOf(myName), ui::ParentOf(oppoName)}, false);
    ui::Show(std::vector{myTier, oppoTier}, false);
    StartCoroutine(ShowHeroWaiting());
    StartCoroutine(SayWhyItTakesLong());
    unloads = {PvPMatchTimelinePlayer::Unloaded(), this, &Win_PvPMatching::HandleTimelineUnloaded};
}

void Win_PvPMatching::OnClose() {
    WindowBase::OnClose();
    unloads.Stop();
    // A killed slide is no longer alive, which also releases the wait in CoFoundMoveUpThenFound.
    foundMoveSeq.Kill();
}

/// His portrait comes when there is another beside it.
rt::Routine Win_PvPMatching::ShowHeroWaiting() {
    ui::Show(std::vector{myProfile, oppoProfile}, false);
    PvPMatchTimelinePlayer& player = PvPMatchTimelinePlayer::Ensure();
    player.PlaySearch();
    timelineScreen->SetTexture(player.PrepareScreen());
    // Whichever comes first ends the wait: an opponent, a picture ready to show, or a player that
    // is no longer active and would never have one.
    co_await rt::Until([this, &player] { return found || player.ScreenReady() || !player.Active(); });
    // Once someone is found, CoFoundMoveUpThenFound decides when the screen appears.
    if (!found) ui::Show(timelineScreen, player.ScreenReady());
}

/// By now the computer would have come, but for a friend whose duel has just ended.
rt::Routine Win_PvPMatching::SayWhyItTakesLong() {
    co_await rt::RealSeconds(17);
    ui::Show(turns, true);
}

void Win_PvPMatching::OnCancelClick() {
    // A click that arrives after the opponent was found must not call off the duel.
    if (found || !IsOpen()) return;
    PvpNet::CancelMatch(0);
    OnCancel.Raise();
}

void Win_PvPMatching::ShowFound() {
    // Set before anything else changes, as the search routine and the cancel button both go by it.
    found = true;
    ui::Show(std::vector{nobody, searching}, false);
    ui::Show(std::vector{myProfile, oppoProfile}, true);
    ui::Show(cancelBtn, false);

    // The duel must already be set up here; HandleMatchFound does so before it calls ShowFound.
    const PZ::GameDataEffective& duel = PZ::GameDataEffective::Now();
    ui::Show(std::vector{ui::ParentOf(myName), ui::ParentOf(oppoName)}, true);
    oppoNation->SetSprite(FlagHelper::GetNationSprite(duel.PvPAICountry));
    // A flag without a sprite is hidden instead of showing an empty image.
    for (const auto& flag : {myNation, oppoNation}) ui::Show(flag, flag->Sprite() != nullptr);
    ui::SetWritten(oppoName, BlockedWordManager::Instance().MaskBlockedWords(duel.PvPAIName));
    myProfile->Refresh();   // in the kit that this duel gives him
    oppoProfile->Refresh(nullptr, false, &duel.PvPAIProfilePicInfo);

    // Without a rank from the server, the fallback tier is shown with sub-tier 1 and no stars. For
    // the opponent that tier is PvPAILv, but at least 1: 0 becomes 1, and 4 stays 4.
    const auto show = [](const TierDisplay& display, const auto& rank, int tierOtherwise) {
        rank ? SetTierDisplay(display, rank->tier_id(), rank->sub_tier(), rank->stars())
             : SetTierDisplay(display, tierOtherwise, 1, 0);
    };
    show({myTier, myTierIcon, myTierText, mySubTierElite}, PvpNet::MyStats(), 1);
    show({oppoTier, oppoTierIcon, oppoTierText, oppoSubTierElite}, PvpNet::Session().Opponent,
         std::max(1, duel.PvPAILv));
    StartCoroutine(CoFoundMoveUpThenFound());
}

void Win_PvPMatching::SetTierDisplay(const TierDisplay& display, int tier, int subTier, int stars) {
    const auto sprite = PvPTierInfo::GetTierSprite(tier, subTier);
    // No sprite for this tier hides the whole badge, and the rest is skipped.
    ui::Show(display.background, sprite != nullptr);
    if (!sprite) return;
    display.background->SetColor(PvPTierInfo::RankBgColor(tier));
    display.icon->SetSprite(sprite);
    display.icon->SetNativeSize();
    display.name->SetString(PvPTierInfo::NameId(tier, subTier));
    display.name->Get<rt::UiText>()->SetColor(PvPTierInfo::TextColor(tier));

    display.elite->SetActive(tier >= PvPTierInfo::EliteTier);
    if (tier < PvPTierInfo::EliteTier) return;
    display.elite->Find("Text")->Get<rt::UiText>()->SetText(PvPTierInfo::EliteCount(stars));
    display.icon->Place().SetLocalScale({0.8f, 0.8f, 0.8f});   // makes room for the count
    // The shift is relative, so this must run once per badge: a second call would move an elite
    // icon by another 30.
    rt::SlideBy(rt::UiBox::Of(display.icon->Owner()), {0, 30});
}

rt::Routine Win_PvPMatching::CoFoundMoveUpThenFound() {
    rt::Sequence slide;
    for (const rt::Object* part :
         {&myProfile->Owner(), &oppoProfile->Owner(), myName->Owner().Parent(), oppoName->Owner().Parent()}) {
        rt::UiBox& box = rt::UiBox::Of(*part);
        // All four parts are inserted at time 0, so portraits and name plates rise together for
        // 0.35 s, each from where it stands now.
        slide.Insert(0, rt::SlideTo(box, box.AnchoredPosition() + rt::Vec2{0, foundMoveUp}, 0.35f)
                            .SetEase(rt::Ease::OutCubic));
    }
    foundMoveSeq = slide.SetTarget(*this);
    // Ends when the slide is finished or killed, hence the check on the window that follows.
    co_await rt::Until([this] { return !foundMoveSeq.IsAlive(); });
    if (!IsOpen()) co_return;   // the duel is off, and the window on its way out

    PvPMatchTimelinePlayer& player = PvPMatchTimelinePlayer::Ensure();
    timelineScreen->SetTexture(player.PrepareScreen());
    // The loading sign goes up first, because OnMatchOver leads straight into the lobby's scene
    // loading.
    const rt::Delegate<> finished(this, [this] {
        ui::Show(loading, true);
        OnMatchOver.Raise();
    });
    player.PlayFound(finished);
    SoundEffect::Instance().Play(SoundID::ui_pvp_ready);
    // The screen is revealed only when the player has a picture for it.
    co_await rt::Until([&player] { return player.ScreenReady(); });
    ui::Show(timelineScreen, true);
}

void Win_PvPMatching::HandleTimelineUnloaded() {
    ui::Show(timelineScreen, false);
    // The texture came from the timeline player, so it is let go once the timeline is unloaded.
    timelineScreen->SetTexture(nullptr);
}
