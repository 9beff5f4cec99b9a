/*
 * Takes a request for a match, a practice or a tool scene and opens it in place of the usual first
 * scene. `Ask` leaves the request in a static slot, and `Open` takes it out and follows one of
 * three paths. The career path moves the save forward, sets the match up and hands over to a
 * coroutine, so `Open` returns before the match is there.
 */
#include "game/app/DirectMatch.h"

#include <optional>

#include "game/foundation/MonoHelper.h"
#include "game/foundation/loading/RemoteAssets.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "game/shop/ads/AdsManager.h"
#include "runtime/assets/Bundle.h"
#include "runtime/core/Statics.h"

namespace {

// Holds one request: a second `Ask` replaces the first.
rt::Static<std::optional<DirectMatch>> askedMatch;

/// As a player who has always taken the first offer.
void MoveCareerTo(int scene) {
    if (scene > 1) {
        SyncIntData::SetInt(Srv::select_role, 1);   // or the next start would ask for a hero first
        if (PlayerSetting::Nationality().empty())
            PlayerSetting::SetNationality(PZ::GameData::NationByPlace());
    }
    // Goes through every step instead of jumping to the last, since each may bring an offer to
    // sign: for scene 3 it sets progress 1, 2 and 3 and tries for an offer after each. Awards
    // begin only where one was signed.
    for (int progress = 1; progress <= scene; ++progress) {
        GameProgress::SetProgress(progress);
        if (SceneHelper::SignFirstOffer()) PZ::SeasonAwardManager::InitSeasonAward(GameProgress::SeasonID());
    }
}

/// In a career the map has fetched the larger grounds by now.
rt::Routine FetchGroundsAndPlay() {
    PlayAssetDeliverLoader& packs = PlayAssetDeliverLoader::Instance();
    packs.Load("stadiums", Common::RemotePackType::on_demand);
    // Stays null if no such task exists; the loop then ends before it is used.
    RemoteAssetLoadTask* task = nullptr;
    while (packs.IsExistTask("stadiums", task) && task->IsRunning()) co_await rt::NextFrame();
    Common::MonoHelper::StartCoroutine(SceneHelper::SwitchToGame());
}

}   // namespace

void DirectMatch::Ask() const {
    *askedMatch = *this;
}

bool DirectMatch::Open() {
    // Emptied before anything can throw, so a request is tried only once.
    const std::optional<DirectMatch> asked = std::exchange(*askedMatch, std::nullopt);
    if (!asked) return false;
    // A tool wins over practice, and practice over the scene number.
    if (!asked->tool.empty()) {
        const std::string scene = "Scenes/Tools/" + asked->tool;
        if (!rt::Content::Has(scene)) throw rt::Error(rt::Format("there is no tool {0}", asked->tool));
        SceneHelper::LoadScenes({scene}, {});
        return true;
    }
    if (asked->isPractice) {
        AdsManager::Instance().Init();   // "one more shot" waits for a video
        Common::MonoHelper::StartCoroutine(SceneHelper::SwitchToTrainMode());
        return true;
    }
    // Checked before the career moves, so that an unknown scene leaves the save as it was.
    if (!PZ::GameData::GetSceneById(asked->scene, {}))
        throw rt::Error(rt::Format("the career has no match {0}", asked->scene));
    MoveCareerTo(asked->scene);
    if (asked->scene >= 3) AdsManager::Instance().Init();   // as the map would have
    if (!PZ::GameDataEffective::SetupForSeason(asked->scene))
        throw rt::Error(rt::Format("match {0} cannot be set up", asked->scene));
    if (!asked->levels.empty()) PZ::GameDataEffective::Now().Scene->Levels = asked->levels;
    Common::MonoHelper::StartCoroutine(FetchGroundsAndPlay());
    return true;
}
