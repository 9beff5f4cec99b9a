/*
 * Turns descriptions of players and numbers of kits into pictures, and remembers them in four
 * caches. A request is cleaned, gets a key and is answered from its cache or put into one of three
 * queues. `Update` runs `Work` once a frame, which takes at most one new picture, stores it and
 * calls back. The cleaning has to come before the key, so that descriptions which end up alike
 * share one picture.
 */
#include "game/avatar/portrait/ProfilePicGenerater.h"

#include <algorithm>
#include <utility>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/portrait/MenuFigure.h"
#include "game/avatar/portrait/PortraitStudio.h"
#include "game/foundation/Guarded.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/graphics/AutoRecycleRenderTexturePool.h"
#include "runtime/core/Log.h"
#include "runtime/draw/PageTurn.h"
#include "runtime/draw/Renderer.h"

namespace {

using Picture = ProfilePicGenerater::Picture;

void CheckAvatarValid(ProfilePicInfo& info) {
    const AvatarManager& items = AvatarManager::Instance();
    info.BeardId = items.ByIdOrFirst<BeardInfo>(info.BeardId).Id;
    info.HairId = items.ByIdOrFirst<HairInfo>(info.HairId).Id;
    info.HeadId = items.ByIdOrFirst<HeadInfo>(info.HeadId).Id;
    info.GlassesId = items.ByIdOrFirst<GlassesInfo>(info.GlassesId).Id;
    // With 10 colours an index of 12 becomes 9. The inner `max` keeps the upper bound from falling
    // below 0 when there are no colours, as `clamp` needs ordered bounds.
    info.HairColorIndex =
        std::clamp(info.HairColorIndex, 0, std::max(TeamAvatarHelper::HairColorCount() - 1, 0));
    info.HairSpecColorIndex =
        std::clamp(info.HairSpecColorIndex, 0, std::max(TeamAvatarHelper::HairSpecColorCount() - 1, 0));
    info.PoseId = std::clamp(info.PoseId, 0, ProfilePicGenerater::PoseCount);
    info.NationNumber = std::clamp(info.NationNumber, 0, 99);
    // Also catches the -1 that stands for no club.
    if (info.ClubChoice < 1 || !TeamAvatarHelper::HasTeamFile(info.ClubChoice)) info.ClubChoice = 1001;
    info.Level = std::max(info.Level, 1);
}

/// For a whole body: boots and number are the hero's own.
void NormalizeInfo(ProfilePicInfo& info) {
    // Without this, `DresserFor` would prefer the ready-made look to the single items.
    info.appearance.reset();
    info.ShoeId = AvatarSave::GetAvatarID(Srv::shoe, false);
    if (info.NationNumber < 1) info.NationNumber = AvatarSave::GetAvatarID(Srv::coat_number, false);
    // The number is later cast to `SleeveType`, so it has to be one of its values.
    info.SleeveType =
        std::clamp(info.SleeveType, int(SleeveType::NoneSleeve), int(SleeveType::ShowLongSleeve));
    // Changed before the key is made, so poses 3 and 1 share a picture.
    if (info.PoseId == 3) info.PoseId = 1;
}

PortraitStudio::Shot ShotOfPortrait(bool wholePic, int poseId) {
    // A head shows 0.47 m around 1.635 m, which is from 1.40 m to 1.87 m above the ground. Size
    // and pose are the defaults of `Shot`.
    if (!wholePic) return {.middle = 1.635f, .metres = 0.47f, .turn = 14};
    // A standing body shows 2.1 m, from just below the ground to 2.04 m. The other poses are
    // nearer: pose 5 shows 1.66 m with a turn of 12, pose 8 shows 1.2 m with a turn of -12.
    if (poseId < 1) return {320, 1024, "stand", 0.99f, 2.1f, 14};
    const bool isOnCard = poseId >= 8;   // those keep their hands low
    return {1024,
            1024,
            rt::Format("tifo_player{0}", poseId),
            1.46f,
            isOnCard ? 1.2f : 1.66f,
            poseId % 2 ? 12.f : -12.f};
}

PortraitStudio::Dresser DresserFor(const ProfilePicInfo& info, bool wholePic) {
    // The description is copied into the function, because it may run frames after the request.
    return [info, wholePic](rt::Object& man) {
        PlayerKitPathInfo kit = TeamAvatarHelper::GetTeamKitPathInfo(info.ClubChoice);
        // Name and numbers that come with the club's kit are emptied first; `ApplyNationNumber`
        // then gets the number of this player.
        kit.PlayerName.clear();
        kit.CoatNumberPath.clear();
        kit.ShortsNumberPath.clear();
        TeamAvatarHelper::ApplyNationNumber(kit, info.ClubChoice, info.NationNumber);
        if (wholePic) kit.SleeveType = static_cast<SleeveType>(info.SleeveType);
        MenuFigure::Dress(man, kit,
                          info.appearance ? *info.appearance : ProfilePicGenerater::AppearanceOf(info));
    };
}

Picture TakePortrait(const ProfilePicInfo& info, bool wholePic) {
    return PortraitStudio::Take(ShotOfPortrait(wholePic, info.PoseId), DresserFor(info, wholePic));
}

/// Whoever cannot be dressed gets the picture of the catalogue's first man: his row must not stay empty.
Picture TakePortraitOrDefault(const ProfilePicInfo& info, bool wholePic) {
    // The substitute keeps the pose, so his picture has the size that was asked for. It is stored
    // under the key of the man who failed, who is therefore not tried again while it stays cached.
    // If the substitute fails too, the exception goes on to the caller.
    try {
        return TakePortrait(info, wholePic);
    } catch (const std::exception& error) {
        rt::Log::Error("[ProfilePicGenerater] {0}", error.what());
    }
    ProfilePicInfo anybody;
    anybody.PoseId = info.PoseId;
    anybody.SleeveType = static_cast<int>(SleeveType::NoneSleeve);
    CheckAvatarValid(anybody);
    return TakePortrait(anybody, wholePic);
}

Picture TakeShirt(int teamAvatarId, bool back) {
    const int size = back ? 512 : 256;   // the back fills the screen when a number is chosen
    const PortraitStudio::Shot shot{.width = size,
                                    .height = size,
                                    .pose = "shirt",
                                    .middle = 1.27f,
                                    .metres = 0.68f,
                                    .turn = back ? 180.f : 0};
    return PortraitStudio::Take(shot, [teamAvatarId](rt::Object& man) {
        for (rt::Renderer* part : man.AllBelow<rt::Renderer>()) {
            // Leaves the shirt alone visible: head, limbs and the other parts of the model are
            // switched off.
            part->SetEnabled(part->Name() == "uniform_lod0");
            if (part->IsEnabled()) TeamAvatarHelper::ApplyClubUniform(*part, teamAvatarId, {}, "", false);
        }
    });
}

/// None of a kit that fails: whoever waits for it hears of that, too.
Picture TakeShirtOrNone(int teamAvatarId, bool back) {
    // Stays null when the taking fails. `Work` stores the null like a picture, so the kit counts
    // as known and is not tried again until the cache drops it.
    Picture shirt;
    Common::Guarded([&] { shirt = TakeShirt(teamAvatarId, back); });
    return shirt;
}

}   // namespace

ProfilePicGenerater::Request ProfilePicGenerater::RequestFor(ProfilePicInfo info, CallBack callback,
                                                             bool wholePic) {
    CheckAvatarValid(info);
    if (wholePic) NormalizeInfo(info);
    // All beards have the colour of the hero's: when he dyes it, the pictures are others.
    const int key = info.GetHashCode() ^ AvatarManager::Instance().GetMyBeardColorIndex(false) << 24;
    return {wholePic ? &playerInfocaches : &caches, key,
            [=] { return TakePortraitOrDefault(info, wholePic); }, std::move(callback),
            [=] { PortraitStudio::Rehearse(DresserFor(info, wholePic)); }};
}

void ProfilePicGenerater::Ask(std::deque<Request>& queue, Request request) {
    if (const Picture* known = request.cache->TryGet(request.key))
        request.callback(Picture(*known));
    else
        queue.push_back(std::move(request));
}

void ProfilePicGenerater::GetProfilePic(ProfilePicInfo info, CallBack callback, bool wholePic) {
    Ask(wholePic ? requestQueuePI : requestQueue, RequestFor(std::move(info), std::move(callback), wholePic));
}

// Goes straight into the queue without a look at the cache; a picture that is known gets its
// answer from `Work`. Pose, sleeves and shoes keep their defaults here.
void ProfilePicGenerater::GetProfilePic(const Srv::ProfilePicInfo& summary, CallBack callback,
                                        bool wholePic) {
    ProfilePicInfo info;
    info.HairId = summary.hairid();
    info.HairColorIndex = summary.haircolorindex();
    info.HairSpecColorIndex = summary.hairspeccolorindex();
    info.BeardId = summary.beardid();
    info.HeadId = summary.headid();
    info.FaceId = summary.faceid();
    info.GlassesId = summary.glassesid();
    info.Level = summary.level();
    const PZ::GameData::Club* club = PZ::GameData::GetClubById(summary.clubid());
    // A club that is not found by its id leaves the kit number that the server sent.
    info.ClubChoice = club ? club->AvatarId : summary.clubchoice();
    info.NationNumber = summary.nationnumber();
    (wholePic ? requestQueuePI : requestQueue).push_back(RequestFor(info, std::move(callback), wholePic));
}

void ProfilePicGenerater::GetClubPic(int teamAvatarId, CallBack callback, bool back) {
    // Front and back have the same key, the number of the kit, and need separate caches for that
    // reason. There is no rehearsal, so a shirt is taken in one go.
    Ask(requestQueueClub, {back ? &clubBackPicCaches : &clubPicCaches, teamAvatarId,
                           [=] { return TakeShirtOrNone(teamAvatarId, back); }, std::move(callback)});
}

void ProfilePicGenerater::Update() {
    Common::CommonAutoRecycleRenderTexturePool::Instance().Update();
    Work();
    constexpr size_t fewPictures = 4;   // more are a list, which fills while one looks at it
    // Counted after `Work`, so these are the requests that it left over. One to four of them make
    // the page wait; five do not.
    const size_t missing = requestQueue.size() + requestQueuePI.size() + requestQueueClub.size();
    if (missing > 0 && missing <= fewPictures) rt::PageTurn::Wait();
}

// Known pictures are handed out without a limit until the first unknown one after a taking ends
// the frame. Three new heads A, B and C need five frames: rehearse A, take A, rehearse B, take B,
// take C. The last one is not rehearsed, as nobody waits behind it.
void ProfilePicGenerater::Work() {
    bool hasTaken = false;
    for (std::deque<Request>* queue : {&requestQueue, &requestQueuePI, &requestQueueClub})
        for (size_t waiting = queue->size(); waiting > 0; --waiting) {   // callbacks may add more
            // Looked up again, since an earlier request for the same picture may have filled the
            // cache in the meantime.
            const Picture* known = queue->front().cache->TryGet(queue->front().key);
            if (!known && std::exchange(hasTaken, true)) return;
            // The slot is emptied before the call. The request stays in front and is taken in the
            // next frame, even if its rehearsal throws.
            if (!known && waiting > 1 && queue->front().rehearse)
                return std::exchange(queue->front().rehearse, nullptr)();
            const Request request = std::move(queue->front());
            queue->pop_front();   // first: one that fails must not hold up the others
            // The handle is copied, because `Add` removes the entry that `known` points to.
            const Picture picture = known ? *known : request.take();
            // Stored before the callback, so that one which asks for the same picture gets it at
            // once.
            request.cache->Add(request.key, picture);
            request.callback(picture);
        }
}

void ProfilePicGenerater::ForgetMenus() {
    // Requests that still wait stay in their queues and will fill these caches again.
    for (Cache* cache : {&caches, &clubPicCaches, &clubBackPicCaches}) cache->Clear();
}

// Kit, number and pose are left at their defaults for the caller to set, as `ProfilePic` does. The
// level is the same progress for both heroes.
ProfilePicInfo ProfilePicGenerater::DescribeHero(bool instance) {
    AvatarManager& hero = AvatarManager::Instance();
    ProfilePicInfo info;
    info.HeadId = hero.GetMyHeadInfo(instance).Id;
    info.FaceId = hero.GetMyFace(instance).Id;
    info.HairId = AvatarSave::GetAvatarID(Srv::hair, instance);
    info.HairColorIndex = hero.GetMyHairColorIndex(instance);
    info.HairSpecColorIndex = hero.GetMyHairSpecColorIndex(instance);
    info.BeardId = AvatarSave::GetAvatarID(Srv::beard, instance);
    info.GlassesId = AvatarSave::GetAvatarID(Srv::glasses, instance);
    info.SleeveType = static_cast<int>(hero.GetMySleeveType(instance));
    info.Level = GameProgress::Progress();
    return info;
}

int ProfilePicGenerater::GetAvatarIdBySeasonAndClub(int nextLevel, int clubChoice) {
    using namespace PZ::GameData;
    // A level beyond the last scene counts as the last one, so a player who has finished
    // everything still gets a season.
    const Season* season = GetSeasonByProgress(std::min(PZ::ABTest::MaxSceneId(), nextLevel), {});
    if (!season) return 1;
    const Club* club = GetCurrentSeasonClub();
    if (!club) club = GetClubBySeasonChoice(*season, clubChoice, false);
    return club ? club->AvatarId : 1;
}

int ProfilePicGenerater::KitOnChampionRoad() {
    using namespace PZ::GameData;
    const std::vector<Scene>& scenes = GetInstanceScenes();
    // Without a saved season the search is for season 1. When no scene has that season, or its
    // scene gives no club, the national team steps in.
    const auto scene =
        std::ranges::find(scenes, EasySave::GetInt(saveKey::lastPlayInstanceSeason, 1), &Scene::SeasonId);
    PZ::MatchMode onRoad;
    onRoad.InInstance = true;
    const Club* club = scene == scenes.end() ? nullptr : GetMyClubByScene(*scene, onRoad);
    if (!club) club = GetNationalTeam(PlayerSetting::InstanceNationality(), true);
    // The remainder takes out whole multiples of `AVATAR_INTERVAL`. The -1 is replaced by the
    // default kit once a picture is asked for.
    return club ? club->AvatarId % TeamAvatarHelper::AVATAR_INTERVAL : -1;
}

// Every beard has the colours of the career's hero, also that of the champion road's hero.
// `DresserFor` calls this when no ready-made look is set.
PlayerAppearancePathInfo ProfilePicGenerater::AppearanceOf(const ProfilePicInfo& info) {
    const AvatarManager& items = AvatarManager::Instance();
    return items.AppearanceOf({{Srv::head, info.HeadId},
                               {Srv::face, info.FaceId},
                               {Srv::hair, info.HairId},
                               {Srv::haircolor_index, info.HairColorIndex},
                               {Srv::hairspeccolor_index, info.HairSpecColorIndex},
                               {Srv::beard, info.BeardId},
                               {Srv::beardcolor_index, items.GetMyBeardColorIndex(false)},
                               {Srv::beardcolor1_index, items.GetMyBeardColor1Index(false)},
                               {Srv::beardcolor2_index, items.GetMyBeardColor2Index(false)},
                               {Srv::glasses, info.GlassesId},
                               {Srv::shoe, info.ShoeId}});
}
