/*
 * Translates levels and cutscenes from their FlatBuffers form into the protobuf configuration of
 * the match engine. For both kinds the ball comes first, then the two teams: GetTeamData supplies
 * men from the roster, and the level's entries are laid over them by index. TellSidesApart runs
 * once both teams are in, since it compares them. Lists of numbers are written flat, so the order
 * and count of the add calls are the format. Missing parts either throw rt::DataError, when the
 * level cannot do without them, or are logged and skipped.
 */
#include <algorithm>
#include <cmath>

#include "game/engine/Formation.h"
#include "game/engine/LoadLevelData.h"
#include "game/engine/MatchData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/math/Quat.h"

// The engine's axes: x along the pitch, y across it, z up. Levels have y up. Of the second team only start
// and formation places are turned half round; the match scene turns them back.

namespace {

using EngineMessages::MatchConfig;
using EngineMessages::PlayerData;
using Floats = google::protobuf::RepeatedField<float>;

/// A place that a level cannot do without.
const PZLevel::Vector3& Needed(const PZLevel::Vector3* point, const char* field) {
    if (!point) throw rt::DataError("level", std::string("lacks ") + field);
    return *point;
}

/// `side` -1 turns it half round.
void AddPoint(Floats& list, const PZLevel::Vector3& point, float side = 1) {
    // Swaps the level's Y and Z, so that height comes last; height is not turned. Point (3, 0.1,
    // 5) with side -1 is added as -3, -5, 0.1.
    list.Add(side * point.X());
    list.Add(side * point.Z());
    list.Add(point.Y());
}

void AddArea(Floats& list, const PZLevel::Area& area) {
    for (const float edge : {area.Xmin(), area.Xmax(), area.Ymin(), area.Ymax()}) list.Add(edge);
}

int Hundredths(float metres) {
    // The cast cuts towards zero: 12.349 gives 1234 and -12.349 gives -1234.
    return static_cast<int>(metres * 100.0f);   // in single precision: it decides what is cut off
}

/// Entries of a vector that may be absent; those without what they need are logged and left out.
template <class Entry, class Use>
void ForEach(const flatbuffers::Vector<flatbuffers::Offset<Entry>>* entries, const char* name, Use use) {
    // The callback returns false for an incomplete entry. It must test before it adds anything,
    // because numbers already added would stay in the flat list and shift all that follow.
    if (!entries) return;
    for (flatbuffers::uoffset_t i = 0; i < entries->size(); ++i)
        if (!use(*entries->Get(i))) rt::Log::Error("entry {0} of {1} is incomplete and left out", i, name);
}

// Each list is a row of numbers without separators, so every entry must add the same count: 5 for
// RunToList, 11 for NewRunToList, 4 for ForceShootList, 8 for PassToList and 7 for DribbleToList.
// In PassToList the area comes before the point, in DribbleToList after it.
void AddScripts(PlayerData& player, const PZLevel::LevelPlayerData& from) {
    ForEach(from.RunToList(), "RunToList", [&](const PZLevel::RunToEntry& run) {
        if (!run.TriggerArea()) return false;
        player.add_run_to_list(run.Velocity());
        AddArea(*player.mutable_run_to_list(), *run.TriggerArea());
        return true;
    });
    ForEach(from.NewRunToList(), "NewRunToList", [&](const PZLevel::NewRunToEntry& run) {
        const PZLevel::Area* area = run.TriggerArea();
        const PZLevel::Vector2* target = run.TargetPosition();
        if (!area || !target) return false;
        // This list holds integers. Only the area and the target place are in hundredths; the
        // other five numbers go in as they are.
        for (const int number :
             {Hundredths(area->Xmin()), Hundredths(area->Xmax()), Hundredths(area->Ymin()),
              Hundredths(area->Ymax()), run.TriggerFrom(), run.TriggerTo(), Hundredths(target->X()),
              Hundredths(target->Y()), run.TargetDirection(), run.TargetId(), run.Velocity()})
            player.add_new_run_to_list(number);
        return true;
    });
    ForEach(from.ForceShootList(), "ForceShootList", [&](const PZLevel::Area& area) {
        AddArea(*player.mutable_force_shoot_list(), area);
        return true;
    });
    ForEach(from.PassToList(), "PassToList", [&](const PZLevel::PassToEntry& pass) {
        // A negative id means a pass to a place, which must then be given. For a pass to a player
        // three zeros take the place's position, so that the entry still has 8 numbers.
        const bool toPlace = pass.Id() < 0;
        if (!pass.TriggerArea() || (toPlace && !pass.Position())) return false;
        player.add_pass_to_list(static_cast<float>(pass.Id()));
        AddArea(*player.mutable_pass_to_list(), *pass.TriggerArea());
        AddPoint(*player.mutable_pass_to_list(), toPlace ? *pass.Position() : PZLevel::Vector3());
        return true;
    });
    ForEach(from.DribbleToList(), "DribbleToList", [&](const PZLevel::DribbleToEntry& dribble) {
        if (!dribble.TriggerArea() || !dribble.Position()) return false;
        AddPoint(*player.mutable_dribble_to_list(), *dribble.Position());
        AddArea(*player.mutable_dribble_to_list(), *dribble.TriggerArea());
        return true;
    });
}

void AddStartAnims(PlayerData& player, const PZLevel::LevelPlayerData& from) {
    if (const auto* names = from.StartAnimList())
        for (const auto* name : *names) player.add_start_anim_list(name->str());
    const auto& known = LoadLevelData::Anims();
    // These numbers are indexes from 0 into the lines of anims.txt, so the level store must be
    // filled by now. A number out of range is skipped without a log line, and the names found
    // follow those that the level spells out.
    if (const auto* numbers = from.StartAnimEnumList())
        for (const int number : *numbers)
            if (number >= 0 && number < static_cast<int>(known.size()))
                player.add_start_anim_list(known[static_cast<size_t>(number)]);
    player.set_start_anim_frame(from.StartAnimFrame());
}

void AddProperties(PlayerData& player, const PZLevel::LevelPlayerData& from, float bonus) {
    const auto* properties = from.Properties();
    if (!properties) return;
    for (const auto* property : *properties) {
        const int key = static_cast<int>(property->Key());
        // Assigning through the map would silently replace the first value, so a repeated key is
        // refused instead.
        if (player.properties().contains(key))
            throw rt::DataError("level", "one player has a property twice");
        (*player.mutable_properties())[key] = bonus + property->Value();
    }
}

struct Side {
    int databaseId;
    const flatbuffers::Vector<flatbuffers::Offset<PZLevel::LevelPlayerData>>* players;
    float turn;    // -1 for the second team
    float bonus;   // on its properties
};

// Both places are dereferenced here, so the caller must have checked that they are there.
void FillPlayer(PlayerData& player, const PZLevel::LevelPlayerData& from, const Side& side) {
    AddPoint(*player.mutable_start_position(), *from.StartPosition(), side.turn);
    AddPoint(*player.mutable_formation_position(), *from.FormationPosition(), side.turn);
    player.set_angle(from.Angle());
    player.set_role(from.Role());
    AddProperties(player, from, side.bonus);
    AddScripts(player, from);
    AddStartAnims(player, from);
}

void AddTeam(MatchConfig& config, const PZLevel::LevelData& level, const Side& side,
             const std::string& heroLines) {
    const int count = side.players ? static_cast<int>(side.players->size()) : 0;
    // The level's team id is forced into the range 1 to 11: 0 becomes 1 and 15 becomes 11.
    EngineMessages::TeamData team = LoadLevelData::GetTeamData(std::clamp(side.databaseId, 1, 11), count);
    // The squad is taken out and the team built up again, so that a player who is left out leaves
    // no gap. The loop runs over the squad, which can be shorter than the level's list when the
    // roster has too few men; level entries beyond it are not used.
    auto squad = std::move(*team.mutable_players());
    team.clear_players();
    Common::Formation formation;
    for (int i = 0; i < squad.size(); ++i) {
        const PZLevel::LevelPlayerData& from = *side.players->Get(static_cast<flatbuffers::uoffset_t>(i));
        // HeroId is an index into the first team's list, and only that team has a positive turn.
        const bool isHero = side.turn > 0 && i == level.HeroId();
        if (!from.StartPosition() || !from.FormationPosition()) {
            if (isHero) throw rt::DataError("level", "lacks the hero's place");
            rt::Log::Error("player {0} has no place and is left out", i);
            continue;
        }
        PlayerData& player = *team.add_players();
        player = std::move(squad[i]);
        FillPlayer(player, from, side);
        if (isHero) {
            player.set_configstring(heroLines);
            config.set_heroid(team.players_size() - 1);   // somebody before him may be left out
        }
        // Formation places were already turned by FillPlayer, so both teams are measured from
        // their own goal and share one grid of roles. On a half length of 50 a place at 25 becomes
        // 0.5. Arrange clamps what lies outside the pitch.
        const rt::Vec2 place{player.formation_position(0) / level.PitchHalfW(),
                             player.formation_position(1) / level.PitchHalfH()};
        formation.Entrys.push_back({static_cast<int8_t>(from.Role()), place});
    }
    // No reordering here: the loop below pairs entries and players by index. Roles that the level
    // gives are kept, and only those at -1 are filled in.
    formation.Arrange(false, true);
    for (int i = 0; i < team.players_size(); ++i)
        if (team.players(i).role() == -1)
            team.mutable_players(i)->set_role(formation.Entrys[static_cast<size_t>(i)].Role);
    team.set_formation_xml(formation.ToString());
    *config.add_team_data() = std::move(team);
    config.add_player_count(count);
}

/// The game finds a man by his id alone. When a team plays against itself, the opponents keep its strength
/// but go by the ids of the next team in the roster.
void TellSidesApart(MatchConfig& config) {
    // Needs both teams in the configuration, the opponents as the second.
    EngineMessages::TeamData& opponents = *config.mutable_team_data(1);
    if (config.team_data(0).teamid() != opponents.teamid()) return;
    // The roster goes round: team 4 borrows from 5, team 11 from 1.
    const EngineMessages::TeamData next =
        LoadLevelData::GetTeamData(opponents.teamid() % 11 + 1, opponents.players_size());
    // GetTeamData returns at most as many men as asked for, so each index exists among the
    // opponents. If the next team is shorter, the remaining opponents keep their ids.
    for (int i = 0; i < next.players_size(); ++i)
        opponents.mutable_players(i)->set_playerid(next.players(i).playerid());
}

void AddShot(MatchConfig& config, const PZLevel::LevelData& level, int levelId,
             const MatchSettings& settings) {
    // The ball's place is dereferenced without a test, because LevelConfig2MatchConfig has already
    // passed it through Needed.
    const bool playerSaves =
        level.MatchState() == PZLevel::MatchStateEnum::PlacementPenalty && level.BallPosition()->X() < 0;
    if (playerSaves) {
        // In this case the shot is drawn by the callback from the settings, and the level's own
        // aim is not read.
        for (const float number : settings.drawPenalty(levelId)) config.add_shootparam(number);
        return;
    }
    // Without an aim three zeros are sent, and a curve in the level is then ignored. With one, the
    // curve changes its sign: 0.3 is sent as -0.3.
    const PZLevel::Vector2* aim = level.ShootPos();
    config.add_shootparam(aim ? aim->X() : 0);
    config.add_shootparam(aim ? aim->Y() : 0);
    config.add_shootparam(aim ? -level.ShootCurve() : 0);
}

/// Tools stay in the axes of the level: the engine turns them with their shapes.
void AddTool(MatchConfig& config, const PZLevel::TrainingTool& from) {
    EngineMessages::TrainingTool& tool = *config.add_tools();
    const PZLevel::Vector3& position = Needed(from.Position(), "a tool's position");
    const PZLevel::Vector3& angles = Needed(from.Rotation(), "a tool's rotation");
    const PZLevel::Vector3& scale = Needed(from.Scale(), "a tool's scale");
    const rt::Quat rotation = rt::Quat::Euler(angles.X(), angles.Y(), angles.Z());
    // Ten numbers in a fixed order: three of position, the quaternion with w last, three of scale.
    for (const float number : {position.X(), position.Y(), position.Z(), rotation.x, rotation.y, rotation.z,
                               rotation.w, scale.X(), scale.Y(), scale.Z()})
        tool.add_trans(number);
    tool.set_type(from.Type());
    tool.set_mass(from.Mass());
    tool.set_friction(from.Friction());
    tool.set_restitution(from.Restitution());
    tool.set_touchable(from.Touchable());
    tool.set_goalable(from.Goalable());
    tool.set_brokenable(from.Brokenable());
    tool.set_collision(from.Collision());
    // The casts carry the bare number over, so the enums of the two schemas must agree in their
    // values.
    tool.set_goaltype(static_cast<EngineMessages::GoalType>(from.GoalType()));
    tool.set_tooltype(static_cast<EngineMessages::ToolType>(from.ToolType()));
    const auto copy = [](const flatbuffers::Vector<float>* numbers, Floats& list) {
        // An absent list leaves the field empty.
        if (numbers) list.Add(numbers->begin(), numbers->end());
    };
    copy(from.Movement(), *tool.mutable_movement());
    copy(from.Rotations(), *tool.mutable_rotations());
    copy(from.Swings(), *tool.mutable_swings());
}

void AddAnims(PlayerData& player, const PZLevel::CinePlayerData& from) {
    ForEach(from.AnimList(), "AnimList", [&](const PZLevel::CineAnimData& cue) {
        if (!cue.Position()) return false;
        EngineMessages::CineAnimData& anim = *player.add_cine_anim_list();
        anim.add_info(cue.Id());
        anim.add_info(cue.Tick());
        // Four spatial numbers per cue, the angle last. The place is not turned for the second
        // team, unlike the start position in AddCineTeam.
        AddPoint(*anim.mutable_spatial_info(), *cue.Position());
        anim.add_spatial_info(cue.Angle());
        return true;
    });
}

using CinePlayers = flatbuffers::Vector<flatbuffers::Offset<PZLevel::CinePlayerData>>;

void AddCineTeam(MatchConfig& config, int teamId, const CinePlayers* players, float turn) {
    const int count = players ? static_cast<int>(players->size()) : 0;
    // Unlike in AddTeam, the id is used as it stands, without a clamp. Cutscenes also get no roles
    // and no formation text.
    EngineMessages::TeamData team = LoadLevelData::GetTeamData(teamId, count);
    auto squad = std::move(*team.mutable_players());
    team.clear_players();
    for (int i = 0; i < squad.size(); ++i) {
        // Without a list the count is 0 and GetTeamData returns nobody, so players is never null
        // here.
        const PZLevel::CinePlayerData& from = *players->Get(static_cast<flatbuffers::uoffset_t>(i));
        if (!from.Position()) {
            rt::Log::Error("player {0} of a cutscene has no place and is left out", i);
            continue;
        }
        PlayerData& player = *team.add_players();
        player = std::move(squad[i]);
        AddPoint(*player.mutable_start_position(), *from.Position(), turn);
        player.set_angle(from.Angle());
        player.set_start_anim_frame(from.StartAnimFrame());
        AddAnims(player, from);
    }
    *config.add_team_data() = std::move(team);
    config.add_player_count(count);
}

}   // namespace

EngineMessages::TeamData LoadLevelData::GetTeamData(int teamId, int playerCount) {
    std::vector<const Common::PlayerData*> squad;
    for (const Common::PlayerData& player : Common::MatchData::Players())
        if (player.TeamId == teamId || player.NationalTeamId == teamId) squad.push_back(&player);
    // The stable sort keeps men with the same FormationOrder in roster order, so the same call
    // picks the same men.
    std::stable_sort(squad.begin(), squad.end(),
                     [](const Common::PlayerData* a, const Common::PlayerData* b) {
                         return a->FormationOrder < b->FormationOrder;
                     });
    // The result can be shorter than asked for, and a negative count gives an empty team. Callers
    // therefore loop over what they got, not over the count.
    squad.resize(std::min(squad.size(), static_cast<size_t>(std::max(playerCount, 0))));

    EngineMessages::TeamData team;
    team.set_teamid(teamId);
    team.set_tactics_xml("<dribble_centermagnet>0.000000</dribble_centermagnet>");
    for (const Common::PlayerData* from : squad) {
        PlayerData& player = *team.add_players();
        player.set_playerid(from->Id);
        player.set_base_stat(from->BaseStat);
        player.set_age(from->Age);
        player.set_height(from->Height);
    }
    return team;
}

MatchConfig LoadLevelData::LevelConfig2MatchConfig(const PZLevel::LevelData& level, float extraProperty,
                                                   AiVersion asked, bool needOfficial, int levelId,
                                                   const MatchSettings& settings) {
    MatchConfig config;
    config.set_matchstate(static_cast<EngineMessages::MatchState>(level.MatchState()));
    AddPoint(*config.mutable_ball_position(), Needed(level.BallPosition(), "BallPosition"));
    // A first value only: AddTeam replaces it with the hero's index among the players who were
    // kept.
    config.set_heroid(level.HeroId());
    const bool heroHasLines = !settings.isTraining && !settings.inInstance;
    // The first team must be added first, since TellSidesApart finds the teams by position.
    AddTeam(config, level, {level.Team1DatabaseId(), level.Team1Players(), 1, 0},
            heroHasLines ? WriteHeroLines(settings) : "");
    AddTeam(config, level, {level.Team2DatabaseId(), level.Team2Players(), -1, extraProperty}, "");
    TellSidesApart(config);

    ConfigText text = WriteConfigText(level, asked, needOfficial, settings);
    // A side effect beyond the returned value: the score mode is written to the shared game data.
    // From here on the text is moved from piece by piece and must not be read again.
    PZ::GameDataEffective::Now().ScoreMode = text.scoreMode;
    config.set_configstring(std::move(text.lines));
    for (auto& [key, value] : text.delayed) {
        EngineMessages::StringMap& entry = *config.add_delayedconfigs();
        entry.set_key(std::move(key));
        entry.set_value(std::move(value));
    }
    config.set_controlledplayerid(level.ControlledPlayerId());
    AddShot(config, level, levelId, settings);
    // Zero or negative speed leaves the momentum list empty instead of adding three numbers.
    if (level.BallMovSpeed() > std::numeric_limits<float>::denorm_min())
        for (const float number : {level.BallMovYaw(), level.BallMovPitch(), level.BallMovSpeed()})
            config.add_ball_momentum(number);
    // Tested before the cast, because a negative delay would wrap into a huge unsigned one.
    if (level.MatchStartDelay() > 0)
        config.set_matchstartdelay(static_cast<uint32_t>(level.MatchStartDelay()));
    if (const auto* tools = level.TrainingTools())
        for (const auto* tool : *tools) AddTool(config, *tool);
    config.set_inputcountlimit(level.InputCountLimit());
    config.set_startteamid(level.StartTeamId());
    return config;
}

MatchConfig LoadLevelData::CineConfig2MatchConfig(const PZLevel::CineData& cine) {
    MatchConfig config;
    // No player is controlled in a cutscene.
    config.set_controlledplayerid(-1);
    config.set_cinetotaltick(cine.TotalTick());
    AddPoint(*config.mutable_ball_position(), Needed(cine.BallPosition(), "BallPosition"));
    ForEach(cine.BallTouches(), "BallTouches", [&](const PZLevel::CineBallTouchData& touch) {
        if (!touch.Position() || !touch.Momentum() || !touch.Rotation()) return false;
        Floats& data = *config.mutable_cineballtouchdata();
        // Two lists run in parallel: one tick per touch here and ten numbers in data. Touch i thus
        // has its numbers from 10 * i on. All three vectors are tested first, so an incomplete
        // touch adds to neither list.
        config.add_cineballtouchtick(touch.Tick());
        // Rotation goes through AddPoint as well, so its Y and Z are swapped like those of a
        // place.
        for (const auto* vector : {touch.Position(), touch.Momentum(), touch.Rotation()})
            AddPoint(data, *vector);
        data.Add(touch.Bias());
        return true;
    });
    AddCineTeam(config, cine.Team1DatabaseId(), cine.Team1Players(), 1);
    AddCineTeam(config, cine.Team2DatabaseId(), cine.Team2Players(), -1);
    TellSidesApart(config);
    if (const auto* officials = cine.Officials())
        for (const auto* official : *officials) AddAnims(*config.add_cineofficials(), *official);
    if (const auto* cues = cine.Sfx())
        for (const auto* cue : *cues) {
            // Tick and code alternate in one flat list, two numbers per cue.
            config.add_cinesfx(cue->Tick());
            config.add_cinesfx(cue->OpCode());
        }
    return config;
}

std::string LoadLevelData::ReadConfig(const MatchConfig& config, bool cheated) {
    // Whether it is a cutscene is read from the match state, so that field must have its final
    // value before this call.
    return WriteConfigPrefix(config.matchstate() == EngineMessages::Cinematics, cheated);
}
