#include "game/level/timeline/TimelineAutoBind.h"

#include <algorithm>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/model/PlayerRenderers.h"
#include "game/foundation/Extentions.h"
#include "game/foundation/Layers.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/level/CurrentStadium.h"
#include "game/level/RunningMatch.h"
#include "game/level/SceneSetting.h"
#include "game/level/timeline/CameraLookatTag.h"
#include "game/level/timeline/LevelTimeLineConfig.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/stadium/props/Tags.h"
#include "runtime/core/Text.h"
#include "runtime/motion/Animator.h"
#include "runtime/scene/Scene.h"

namespace {

using PZ::RunningMatch;

constexpr std::string_view roleNames[] = {"hero", "scorer", "captain", "legend", "assister", "hatter"};
constexpr std::string_view vestStream = "substitute", priorEnding = "_prior";
constexpr int cutsceneLayer = Common::Layers::Number(Common::Layers::HighPolyPlayer);
constexpr int playLayer = Common::Layers::Number(Common::Layers::GamePlayer);

bool IsRoleName(std::string_view name) {
    if (name.ends_with(priorEnding)) name.remove_suffix(priorEnding.size());
    return std::ranges::count(roleNames, name) > 0;
}

rt::Object* ObjectOf(const rt::Component* component) {
    return component ? &component->Owner() : nullptr;
}

/// His body and what he wears, but none of the match's marks.
bool IsSeenInCutscenes(const rt::Renderer& renderer) {
    const std::string& name = renderer.Name();
    const rt::Object* parent = renderer.Owner().Parent();
    if (parent && parent->Name().starts_with("lod")) return true;
    if (name.starts_with("hair") || name.starts_with("Substitute") || name == "female_referee") return true;
    for (const char* part :
         {"glasses", "face_mask", "goggles", "crown", "captain", "shadow", "christmas", "flag_stick"})
        if (name.find(part) != std::string::npos) return true;
    return rt::ToLower(name).find("beard") != std::string::npos;
}

/// The others take the kick.
bool SwapsSides(const rt::Scene& scene) {
    return PZ::GameDataEffective::Now().SavePenalty &&
           (std::ranges::count(LevelTimeLineConfig::penaltyKickTimeLine, scene.Name()) ||
            std::ranges::count(LevelTimeLineConfig::freeKickTimeline, scene.Name()));
}

void ReturnToPlay(rt::Object& men) {
    for (rt::Renderer* part : men.AllBelow<rt::Renderer>(true))
        if (part->Owner().Layer() == cutsceneLayer) part->Owner().SetLayer(playLayer);
}

}   // namespace

void TimelineAutoBind::ClearTheStage() {
    if (const RunningMatch* match = RunningMatch::Current()) ReturnToPlay(match->Root());
}

bool TimelineAutoBind::Bind(const TimeLineLoadParameter& parameter) {
    UnBind();   // it may be played a second time
    director = Get<rt::Director>();
    const RunningMatch* match = RunningMatch::Current();
    if (!match) {
        rt::Log::Warning("Match should be initialized before auto bind timeline.");
        return false;
    }
    unBind = false;
    const Cast cast = CastOf(*match);
    Scan(cast);
    BindRoles(*match);
    BindLegends(*match);
    BindPlaces(cast);
    BindTheRest(cast);
    PrepareForCloseUps(parameter.EnableHeroHeight);
    return true;
}

TimelineAutoBind::Cast TimelineAutoBind::CastOf(const RunningMatch& match) const {
    const bool swapsSides = SwapsSides(Owner().InScene());
    Cast cast;
    for (int team = 0; team < RunningMatch::teamCount; ++team)
        for (int slot = 0; slot < RunningMatch::teamPlayerCount; ++slot)
            cast.emplace_back(rt::Format("{0}-{1}", swapsSides ? 2 - team : 1 + team, slot + 1),
                              ObjectOf(match.GetPlayer(team, slot)));
    for (int index = 0; index < RunningMatch::teamSubstituteCount; ++index)
        cast.emplace_back(rt::Format("1-{0}", RunningMatch::teamPlayerCount + index + 1),
                          ObjectOf(match.GetSubstitute(index)));
    for (int index = 0; index < RunningMatch::officialCount; ++index)
        cast.emplace_back(rt::Format("referee-{0}", index + 1), ObjectOf(match.GetOfficial(index)));
    return cast;
}

void TimelineAutoBind::Scan(const Cast& cast) {
    playerToBinds.clear();
    substitutes.clear();
    cantBindTracks.clear();
    virtualCameras.clear();
    for (int place = 0; place < director->TrackCount(); ++place) {
        const rt::Timeline::Track& track = director->TrackAt(place);
        if (track.stream == "Markers") continue;
        if (track.stream.starts_with(vestStream)) {
            substitutes[track.stream.substr(vestStream.size())] = place;
            continue;
        }
        if (IsRoleName(track.name) || std::ranges::count(cast, track.name, &Cast::value_type::first)) {
            if (!playerToBinds.contains(track.name)) cantBindTracks.push_back(track.name);
            playerToBinds[track.name].push_back(place);
        }
        const rt::Object* bound = director->Bound(place);
        if (!bound || !bound->Parent() || bound->Parent()->Name() != LevelTimelineLoader::k_camerasNodeName)
            continue;
        const auto* tag = bound->Get<CameraLookatTag>();
        if (auto* camera = bound->Get<rt::VirtualCamera>(); camera && tag)
            virtualCameras.push_back({tag->lookatBone, camera, tag->lookatObj});
    }
}

std::optional<TimelineAutoBind::Entry> TimelineAutoBind::GetTagObj(TimelineTag tag, bool prior) const {
    std::string name(roleNames[static_cast<int>(tag)]);
    if (prior) name += priorEnding;
    const auto tracks = playerToBinds.find(name);
    if (tracks == playerToBinds.end()) return {};
    return Entry{name, director->TrackAt(tracks->second.front()).group};
}

void TimelineAutoBind::BindRoles(const RunningMatch& match) {
    constexpr int striker = 9;
    const auto* hero =
        SwapsSides(Owner().InScene()) ? match.GetPlayer(1, striker) : match.heroBoneHolder.Get();
    const std::pair<TimelineTag, rt::Object*> roles[] = {
        {TimelineTag::scorer, ObjectOf(match.LastScorePlayerInfo())},
        {TimelineTag::captain, ObjectOf(match.GetPlayerById(match.CaptainId))},
        {TimelineTag::hero, ObjectOf(hero)},
        {TimelineTag::assister, ObjectOf(match.LastAssistPlayerInfo())},
        {TimelineTag::hatter, ObjectOf(match.HatterPlayerInfo())},
    };
    for (const bool prior : {true, false})
        for (const auto& [tag, player] : roles)
            if (const auto entry = GetTagObj(tag, prior); entry && player)
                ReplaceTrackObject(entry->first, *player);
}

void TimelineAutoBind::BindLegends(const RunningMatch& match) {
    const auto entry = GetTagObj(TimelineTag::legend, false);
    if (!entry || !(entry->second.ends_with('1') || entry->second.ends_with('2'))) return;
    const bool isOpponent = entry->second.ends_with('2');
    const std::vector<int>& ids = match.LegendIds[isOpponent];

    // Each meeting after the same match shows the next of its legends.
    const bool isMeeting =
        isOpponent && std::ranges::count(LevelTimeLineConfig::meetTimelines, Owner().InScene().Name());
    const int sceneId = PZ::CurrentMode().MatchSceneId;
    const int met = isMeeting ? std::max(PZ::Utils::GetMeetLegendRecordCount(sceneId), 0) : 0;
    if (isMeeting && met < std::ssize(ids)) PZ::Utils::SetMeetLegendRecordCount(sceneId, met + 1);
    for (int place = met; place < std::ssize(ids); ++place)
        if (rt::Object* legend = ObjectOf(match.GetPlayerById(ids[place]))) {
            ReplaceTrackObject(entry->first, *legend);
            return;
        }
}

void TimelineAutoBind::BindPlaces(const Cast& cast) {
    for (const std::string& name : std::vector(cantBindTracks)) {
        const auto found = std::ranges::find(cast, name, &Cast::value_type::first);
        if (found != cast.end() && found->second) ReplaceTrackObject(name, *found->second);
    }
}

void TimelineAutoBind::BindTheRest(const Cast& cast) {
    std::vector<rt::Object*> pool;
    for (const auto& [key, player] : cast)
        if (player && !IsTaken(*player)) pool.push_back(player);
    size_t next = 0;
    for (const std::string& name : std::vector(cantBindTracks)) {
        if (next == pool.size()) return;
        const auto* info = pool[next]->Get<PZ::PlayerInfo>();
        if (info && info->PlayerId == 0 && next + 1 < pool.size()) ++next;   // our keeper is no extra
        ReplaceTrackObject(name, *pool[next++]);
    }
}

bool TimelineAutoBind::IsTaken(const rt::Object& player) const {
    return std::ranges::any_of(usedMatchPlayer, [&](const Borrowed& one) { return one.player == &player; });
}

bool TimelineAutoBind::ReplaceTrackObject(const std::string& trackName, rt::Object& player) {
    const auto tracks = playerToBinds.find(trackName);
    if (tracks == playerToBinds.end() || IsTaken(player)) return false;
    for (const int track : tracks->second) {
        rt::Object* old = director->Bound(track);
        director->Bind(track, &player);
        // Only placeholders: in a timeline that is played again the match's own men stand there.
        if (!old || old == &player || &old->InScene() != &Owner().InScene() || old->IsDestroyPending())
            continue;
        rt::Log::Info("timeline destroy old  {0}", old->Name());
        old->Destroy();
    }
    for (const VirtualCameraBindInfo& camera : virtualCameras)
        if (camera.PlayerName == trackName && camera.virtualCamera)
            camera.virtualCamera->lookAt = Common::Extentions::FindInChildren(player, camera.NodeName);
    if (auto* animator = player.Get<rt::Animator>()) animator->animatesUnseen = true;
    usedMatchPlayer.push_back({player, player.IsActive(), player.Place().LocalScale()});
    std::erase(cantBindTracks, trackName);

    if (const auto vest = substitutes.find(trackName); vest != substitutes.end()) {
        director->Bind(vest->second, player.Find("Substitute_cloth"));
        PlayerAppearanceTool::DisableCaptainFlag(player);
    }
    return true;
}

void TimelineAutoBind::PrepareForCloseUps(bool keepsHeroHeight) {
    for (const Borrowed& borrowed : usedMatchPlayer) {
        rt::Object& player = *borrowed.player;
        if (!keepsHeroHeight || player.Tag() != Tags::Hero) player.Place().SetLocalScale({1, 1, 1});
        player.SetActive(true);
        for (const rt::Ref<rt::Renderer>& part : PlayerAppearanceTool::GetPlayerRenders(player).AllRenders)
            if (part && IsSeenInCutscenes(*part)) part->Owner().SetLayer(cutsceneLayer);
    }
    const rt::Scene* ground = rt::Scenes::Find(SceneSetting::currentStadiumName());
    if (ground && CurrentStadium().tifo != PZ::GameData::Stadium::Tifo::None)
        tifo = ground->FindRoot("tifo_halloween");
    if (tifo) tifo->SetLayer(cutsceneLayer);
}

void TimelineAutoBind::UnBind() {
    RunningMatch* match = RunningMatch::Current();
    if (unBind || !match) return;
    unBind = true;
    if (director) director->Stop();   // it must leave them alone from now on
    match->ResetPlayersRotation();
    for (const auto& [player, wasActive, scale] : std::exchange(usedMatchPlayer, {})) {
        if (!player) continue;
        player->SetActive(wasActive);
        player->Place().SetLocalScale(scale);
        if (rt::Object* holder = player->Parent()) holder->Place().SetPositionAndRotation({}, {});
        ReturnToPlay(*player);
    }
    if (tifo) tifo->SetLayer(playLayer);
}
