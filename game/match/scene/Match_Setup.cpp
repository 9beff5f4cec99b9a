/*
 * Makes a Match ready for a level, a cutscene or a replay, using the same men, officials and nets
 * again. InitMatch() is the main path and its order matters: PlaceTeams() fills _playerInfos,
 * which the properties and the roles then read; the roles also need the legends taken from the
 * level's data; the officials need ball and men in place. A replay leaves once the roles are cast
 * and the marks reset, so what follows belongs to live play. InitMatchForTestFailureCine() goes a
 * shorter way for one cutscene.
 */
#include <algorithm>
#include <set>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerDebugInfo2.h"
#include "game/avatar/PlayerInfo.h"
#include "game/avatar/catalogue/HeightInfo.h"
#include "game/avatar/compression/MatchAvatarCompression.h"
#include "game/avatar/hair/MatchHair.h"
#include "game/engine/LoadTutorial.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/CameraTables.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/CurrentStadium.h"
#include "game/level/activities/CarnivalManager.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/match/scene/MatchDress.h"
#include "game/match/scene/MatchRoles.h"
#include "game/match/scene/StadiumBoard.h"
#include "game/match/scene/StadiumSetup.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/match/stars/RatingStarManager.h"
#include "game/match/tools/PitchTools.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "game/stadium/boards/AdBoardEffect.h"
#include "game/stadium/ground/GoalNet.h"
#include "game/stadium/props/Tags.h"
#include "runtime/draw/Renderer.h"

using Common::PlayerBoneHolder;

namespace PZ {

namespace {

constexpr float linesmanZ = 36.5f;

/// What he has no value of his own for counts as his base.
float AverageProperty(const EngineMessages::PlayerData& player) {
    // The mean of 22 properties, reckoned as the base plus the mean excess. With base 60 and two
    // values of 82 and 71 the excess is 33; 33 / 22 adds 1.5, which gives 61.5.
    constexpr float propertyCount = 22;
    float beyondBase = 0;
    for (const auto& [key, value] : player.properties()) beyondBase += value - player.base_stat();
    return player.base_stat() + beyondBase / propertyCount;
}

/// `Data` is a playable level or a cutscene.
template <class Data>
std::array<std::vector<int>, Match::teamCount> NamedLegends(const Data& data) {
    // Numbers the players as PlaceTeams() does, so that the ids can be compared with PlayerId:
    // after eleven in Team1Players() the second in Team2Players() is 12. This holds only while the
    // data and the config list equally many men.
    std::array<std::vector<int>, Match::teamCount> legends;
    int playerId = 0;
    const auto collect = [&](const auto* players, std::vector<int>& ids) {
        if (!players) return;
        for (const auto* player : *players) {
            if (player->IsLegend()) ids.push_back(playerId);
            ++playerId;
        }
    };
    // The first team must come first, as both calls move the same counter.
    collect(data.Team1Players(), legends[0]);
    collect(data.Team2Players(), legends[1]);
    return legends;
}

int HeroIdOf(const LevelView& data) {
    return data.Level() ? data.Level()->HeroId() : data.Cine()->HeroId();
}

/// The hero's places in all levels of the match: nobody else who stands out may take one of them.
std::set<int> HeroIdsOfMatch() {
    std::set<int> ids;
    for (const MatchLevels::Entry& entry : MatchLevels::Entries())
        if (entry.Data) ids.insert(HeroIdOf(entry.Data));
    return ids;
}

}   // namespace

bool Match::IsCinematic() const {
    return matchConfig->mode() == EngineMessages::PlayCine ||
           matchConfig->matchstate() == EngineMessages::Cinematics;
}

void Match::InitMatch(std::shared_ptr<EngineMessages::MatchConfig> config, const LevelView& data,
                      bool bReplay) {
    IsReplay = bReplay;
    matchConfig = std::move(config);
    if (data.Level())
        ReadCameraAndLegends(*data.Level());
    else
        ReadCameraAndLegends(*data.Cine());
    StadiumSetup::Describe(*matchConfig);
    isOnSand = CurrentStadium().isSand;

    MatchDress dress(*this, MatchDress::Kind::Level);
    // CompleteMatchHairAtlas() belongs to this, and comes after the last dressing both in live
    // play and in a replay.
    hair->Begin(bReplay);
    PlaceTeams();
    NoteProperties();
    dress.Teams();
    dress.Substitutes();
    CastRoles(HeroIdOf(data), dress);
    InitTeamVest();
    InitCaptainFlag();
    InitRefereeFlag(false);
    // These are still the boards found for an earlier level. SwitchBoards() renews the list
    // further down, which a replay does not reach.
    for (const auto& boards : AdBoardEffects)
        if (boards) boards->ResetCelebrationEffect();
    // Otherwise ResetPlayersPose() would bring back a frame of the level before instead of the
    // starting places.
    shownFrame = {};
    StopFireworks();
    if (bReplay) return FinishForReplay(data);

    ShowHeroMark();
    PlaceBall();
    // Stands after PlaceBall() and PlaceTeams(), since the referee's place is measured from the
    // ball and the linesmen's from the men.
    PlaceOfficials(GameData::NeedOfficial(CurrentMode().MatchSceneId), LastMenOfSides());
    dress.Officials();
    CompleteMatchHairAtlas();
    ballDestInput->Init(LoadTutorial::GetTutorialHint(MatchLevels::CurrentLevelId()),
                        MatchLevels::CurrentLevelId());
    BeginCounting();

    if (data.Level()) tools->InitLevel(*matchConfig, *data.Level(), MatchLevels::CurrentLevelId());
    if (!IsCinematic()) {
        CarnivalManager::Instance().GenerateForLevel(*this, *matchConfig);
        RatingStarManager::Instance().GenerateForLevel(*this);
        HeroStarManager::Instance().GenerateForLevel(*this);
    }
    AdBoardEffects = StadiumSetup::SwitchBoards();
    tools->ResetGoalBlock();
    FadeOwnNet(GameDataEffective::Now().SavePenalty);   // which the touch input has just found out
}

// Casts no hero, legends or captain and dresses no substitutes. The officials are shown in any
// case, both linesmen at x 0.
void Match::InitMatchForTestFailureCine(std::shared_ptr<EngineMessages::MatchConfig> config,
                                        const PZLevel::CineData& cineData) {
    matchConfig = std::move(config);
    ReadCameraAndLegends(cineData);
    MatchDress dress(*this, MatchDress::Kind::Plain);
    PlaceTeams();
    dress.Teams();
    InitTeamVest();
    InitCaptainFlag();
    InitRefereeFlag(false);
    PlaceBall();
    PlaceOfficials(true, {0, 0});
    dress.Officials();
    BeginCounting();
}

void Match::ReadCameraAndLegends(const PZLevel::LevelData& level) {
    KickAngle = level.CameraStartAngle();
    KickHeight =
        level.CameraStartHeight() * (ABTest::CameraAutoModified() ? GameData::CameraStartHMAct() : 1);
    KickTan = level.CameraStartTan();
    if (const auto* place = level.CineCameraPos()) CineCameraPos = {place->X(), place->Y(), place->Z()};
    CineCameraFOV = level.CineCameraFOV();
    LegendIds = NamedLegends(level);
}

void Match::ReadCameraAndLegends(const PZLevel::CineData& cine) {
    // No view for a kick is read from a cutscene; -1 replaces what the level before left here.
    KickAngle = KickHeight = KickTan = -1;
    if (const auto* place = cine.CineCameraPos()) CineCameraPos = {place->X(), place->Y(), place->Z()};
    CineCameraFOV = cine.CineCameraFOV();
    LegendIds = NamedLegends(cine);
}

// ---- Places ----

void Match::PlaceTeams() {
    // Runs on through both teams: with eleven a side, team 0 has 0 to 10 and team 1 has 11 to 21.
    // NamedLegends() relies on the same count.
    int playerId = 0;
    for (int team = 0; team < teamCount; ++team) {
        const auto& players = matchConfig->team_data().at(team).players();
        for (int slot = 0; slot < teamPlayerCount; ++slot) {
            PlayerBoneHolder& man = *_players[team][slot];
            man.Owner().SetActive(slot < players.size());
            man.Owner().SetTag({});
            ResetMarks(man);
            // Cleared first, because the rest of the code knows an empty slot by its missing info.
            // The component itself may stay on the man, where GetOrAdd() finds it again.
            _playerInfos[team][slot] = nullptr;
            if (slot >= players.size()) continue;

            PlayerInfo& info = *(_playerInfos[team][slot] = man.Owner().GetOrAdd<PlayerInfo>());
            // The config goes along as the owner, so the record inside it lives as long as the
            // info points to it.
            info.PlayerData = {matchConfig, &players[slot]};
            info.TeamId = team;
            info.PlayerId = playerId++;
            info.IsHero = false;
            man.Place().SetPosition(StartPosition(players[slot], team));
            const float size = HeightInfo::Height2Scale(players[slot].height());
            man.Place().SetLocalScale({size, size, 1});
        }
    }
    for (int index = 0; index < teamSubstituteCount; ++index) {
        rt::Object& man = _substitutes[index]->Owner();
        man.GetOrAdd<PlayerInfo>().PlayerId = teamPlayerCount + index;
        man.SetActive(false);
    }
}

void Match::NoteProperties() {
    for (int team = 0; team < teamCount; ++team) {
        float sum = 0, count = 0;
        for (const auto& info : _playerInfos[team]) {
            if (!info) continue;
            const float average = AverageProperty(*info->PlayerData);
            info->Owner().GetOrAdd<PlayerDebugInfo2>().SetProperty(average);
            sum += average;
            ++count;
        }
        // A team without players gets 0 instead of a division by zero.
        TeamAverageProp[team] = count > 0 ? sum / count : 0;
    }
}

/// The x of the outfield man of each side who is nearest to the goal that it attacks; 0 when none is in that
/// half.
std::array<float, Match::teamCount> Match::LastMenOfSides() const {
    // Slot 0, the keeper, is left out. Team 0 attacks towards positive x and team 1 towards
    // negative: men at 12, 31 and -5 give 31 for team 0, and men at 4, -8 and -27 give -27 for
    // team 1.
    std::array<float, teamCount> x{};
    for (int slot = 1; slot < teamPlayerCount; ++slot) {
        if (const PlayerInfo* own = GetPlayerInfo(0, slot)) x[0] = std::max(x[0], own->Place().Position().x);
        if (const PlayerInfo* other = GetPlayerInfo(1, slot))
            x[1] = std::min(x[1], other->Place().Position().x);
    }
    return x;
}

void Match::PlaceBall() {
    // Physics has to let go first, or it could move the ball on from where it is put.
    TakeOverBallWithPhysics(false);
    SetBallPos(BallStart());
}

/// Until the engine's first frame.
void Match::PlaceOfficials(bool areNeeded, std::array<float, teamCount> linesmenX) {
    // The referee stands 10 from the ball, on its line to the centre: a ball at {40, 0, 30} puts
    // him at {32, 0, 24}. The linesmen follow at z -36.5 and 36.5, each level with the x given for
    // his side. There are three places, so officialCount must not exceed three.
    const rt::Vec3 ball = GetBallPos();
    const rt::Vec3 places[] = {
        ball - rt::Normalized(ball) * 10, {linesmenX[0], 0, -linesmanZ}, {linesmenX[1], 0, linesmanZ}};
    for (int index = 0; index < officialCount; ++index) {
        PlayerBoneHolder& man = *_officials[index];
        man.Owner().SetActive(areNeeded);
        man.Place().SetPosition({places[index].x, 0, places[index].z});
        StadiumSetup::ChooseShadow(man);
    }
}

void Match::BeginCounting() {
    FrameCount = 0;
    _Running = true;
}

/// The keeper's view goes through it.
void Match::FadeOwnNet(bool faint) {
    rt::ShaderValues& look = _goalNets[1]->Get<rt::Renderer>()->OwnMaterial().values;
    rt::Color threads = look.GetColor("_Color");
    // The full value is written as well, since the material may still be faint from an earlier
    // level.
    threads.a = faint ? 0.15f : 1;
    look.SetColor("_Color", threads);
}

// ---- Roles ----

void Match::CastRoles(int namedHero, MatchDress& dress) {
    std::array<std::vector<PlayerInfo*>, teamCount> active;
    for (int team = 0; team < teamCount; ++team) {
        for (const auto& info : _playerInfos[team])
            if (info) active[team].push_back(info.Get());
        MatchRoles::SortByWayToGoal(active[team]);
    }

    // The result is a slot of team 0 and serves for both lists. The slot must be filled, for its
    // info is used at once.
    const int hero = MatchRoles::ChooseHero(namedHero, active[0], BallStart());
    heroInfo = _playerInfos[0][hero];
    heroInfo->IsHero = true;
    heroBoneHolder = _players[0][hero];
    heroBoneHolder->Owner().SetTag(Tags::Hero);
    HeroDatabaseId = heroInfo->PlayerData->playerid();
    dress.Hero(active[0]);
    AddHeroLabels();
    // From here on the hero is no candidate, so he cannot also become a legend or the other
    // captain. dress.Hero() still gets the list with him in it.
    std::erase(active[0], heroInfo.Get());

    const std::set<int> heroIds = HeroIdsOfMatch();
    // The hero's places bar men of team 0 only, because the hero is always cast from that side;
    // team 1 gets an empty set.
    MatchRoles::AddLegends(LegendIds[0], active[0], heroIds);
    MatchRoles::AddLegends(LegendIds[1], active[1], {});
    if (ABTest::LegendaryPlayer()) {
        dress.Legends(0, active[0]);
        OppoLegend = dress.Legends(1, active[1]);
    }
    RuntimeTextureCompression::MatchAvatarCompression::ReleaseWorkResources();
    CaptainId =
        MatchRoles::IsHeroCaptain() ? hero : MatchRoles::OtherCaptain(LegendIds[0], active[0], heroIds);
}

/// Ball, officials and input stay as they are; the clip's frames move the rest.
void Match::FinishForReplay(const LevelView& data) {
    CompleteMatchHairAtlas();
    TakeOverBallWithPhysics(false);   // the match may have ended with a saved penalty that rolls on
    // An id without a level in the table leaves the board as it is.
    if (const GameData::Level* level = GameData::GetLevelById(data.Id())) StadiumBoard::Show(*level);
    if (data.Level()) tools->InitToolsForReplay(*matchConfig, *data.Level());
}

}   // namespace PZ
