/*
 * Dresses the men of a match with vests, captain's armbands and linesmen's flags, and looks after
 * the shared hair pictures and texture caches. The dressing methods set the state of every man
 * they visit, on or off, so they can be run again when a level changes the roles. The hair is
 * completed after dressing and released before the caches are emptied.
 */
#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/avatar/compression/MatchAvatarCompression.h"
#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/hair/MatchHair.h"
#include "game/avatar/kits/TexturePool.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/effects/Effects.h"
#include "game/level/timeline/LevelTimeLineConfig.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/scene/Match.h"
#include "game/remoteconfig/ABTest.h"

using RuntimeTextureCompression::MatchAvatarCompression;

namespace PZ {

void Match::InitTeamVest() {
    const bool inVests = GameData::IsTraining(CurrentMode().MatchSceneId) && ABTest::TrainingVestAvailable();
    const rt::Color colors[] = {LevelTimeLineConfig::MyTeamVestColor(),
                                LevelTimeLineConfig::OppTeamVestColor()};
    // In training the vests become the colours of both teams, the second ones included, so
    // whatever reads the team colours agrees with what the men wear.
    if (inVests) {
        MyTeamColor = MyTeam2ndColor = colors[0];
        OppoTeamColor = OppoTeam2ndColor = colors[1];
    }
    for (int team = 0; team < teamCount; ++team) {
        for (const auto& man : _players[team]) {
            if (inVests)
                PlayerAppearanceTool::ShowVest(man->Owner(), colors[team]);
            else
                PlayerAppearanceTool::DisableVest(man->Owner());
        }
    }
    // Substitutes wear the vest of the player's side in matches as well as in training.
    for (const auto& man : _substitutes) PlayerAppearanceTool::ShowVest(man->Owner(), colors[0]);
}

// Needs CaptainId to be set. Only the player's side is visited, and its empty slots are skipped;
// taking the flag off all the others keeps a former captain from wearing it too.
void Match::InitCaptainFlag() {
    for (const auto& man : _playerInfos[0]) {
        if (man && man->PlayerId == CaptainId)
            PlayerAppearanceTool::ShowCaptainFlag(man->Owner());
        else if (man)
            PlayerAppearanceTool::DisableCaptainFlag(man->Owner());
    }
}

void Match::InitRefereeFlag(bool closedFlag) {
    for (const auto& team : _playerInfos)
        for (const auto& man : team)
            if (man) PlayerAppearanceTool::DisableRefereeFlag(man->Owner());
    // Official 0 carries no flag; the linesmen start at 1.
    PlayerAppearanceTool::DisableRefereeFlag(_officials[0]->Owner());
    for (int linesman = 1; linesman < officialCount; ++linesman)
        PlayerAppearanceTool::ShowRefereeFlag(_officials[linesman]->Owner(), closedFlag);
}

// ---- Hair: everybody's is tinted into shared pictures while a level is dressed ----

void Match::CompleteMatchHairAtlas() {
    hair->Complete();
}

void Match::ReleaseMatchHairAtlas() {
    if (hair) hair->Release();
    // Only the current match may end the batch. One that has already been replaced would otherwise
    // end it for its successor.
    if (current == this) MatchAvatarCompression::EndBatch();
}

std::string Match::DescribeHairTextures() {
    const Match* match = GetMatch();
    if (match && match->hair) return match->hair->DescribeTextures();
    return "Hair LOD0 atlas/source: unavailable\n\nHair LOD1: 0 atlas pages, 0 loose textures";
}

// The hair goes first, while the pool and the assets are still filled. The replay is set up anew
// as well, so no recorded frames are carried over.
void Match::ClearCache() {
    ReleaseMatchHairAtlas();
    TexturePool::Instance().ClearPool(true);
    PlayerAppearanceTool::ClearAssets();
    Effects::Instance().Clear();
    ReplayManager::Instance().Init();
    ReplayManager::Instance().Reset();
}

/// Assets go with their last holder, so the pool is all that needs telling.
void Match::ClearLoadingTextureCache() {
    TexturePool::Instance().ClearPool(false);
}

}   // namespace PZ
