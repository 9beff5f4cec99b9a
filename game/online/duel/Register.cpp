/*
 * Registers the lobby's components by name and gives `PvpLobbyLink` two functions, through which
 * the match reaches the lobby without including it. Both are static and can be called at any time:
 * with no lobby the first returns false, and with no timeline player the second does nothing.
 */
#include "game/online/duel/Register.h"

#include "game/duel/PvPTierInfo.h"
#include "game/duel/PvpLobbyLink.h"
#include "game/online/duel/PvPInfo.h"
#include "game/online/duel/PvPMatchTimelinePlayer.h"
#include "game/online/duel/SpecialPic.h"
#include "game/online/duel/UI_PvP.h"
#include "game/online/duel/Win_NewPvP.h"
#include "game/online/duel/Win_PvPHistory.h"
#include "game/online/duel/Win_PvPMatching.h"
#include "runtime/scene/Registry.h"

void RegisterDuelLobby() {
    rt::Register<UI_PvP>("UI_PvP");
    rt::Register<PvPInfo>("PvPInfo");
    rt::Register<PvPTierInfo>("PvPTierInfo");
    rt::Register<SpecialPic>("SpecialPic");
    rt::Register<PvPMatchTimelinePlayer>("PvPMatchTimelinePlayer");
    rt::Register<Win_NewPvP>("Win_NewPvP");
    rt::Register<Win_PvPHistory>("Win_PvPHistory");
    rt::Register<Win_PvPMatching>("Win_PvPMatching");

    PvpLobbyLink& match = PvpLobbyLink::Now();
    match.TryOpenPvpDebriefing = UI_PvP::TryOpenPvpDebriefing;
    match.UnloadTimeline = PvPMatchTimelinePlayer::UnloadIfAny;
}
