/*
 * Turns the game's protobuf level message into a Setup in engine units and axes. ReadSetup at the
 * end drives everything; the helpers above it take one part each, and the message itself stays
 * untouched. Float lists go through Sound, At and Point, which replace missing or absurd numbers,
 * so later code can index and cast without checks of its own. Flat lists are cut into records of
 * fixed length, and an incomplete record at the end is ignored. Nothing here calls Setup::Refresh,
 * so levels, per-player keys and the pass table still have to be worked out afterwards.
 */
#include "football/link/ReadSetup.h"

#include "game/protocol/game.pb.h"

namespace football {
namespace {

using EngineMessages::MatchConfig;
using Floats = google::protobuf::RepeatedField<float>;

// Half of the engine's player limit, so that neither team can take room from the other.
constexpr int TeamSize = MaxPlayers / 2;
constexpr float Far = 1000;   // m; no number of a level is larger

// NaN fails every comparison, so it yields `otherwise`, just as infinity and anything from a
// million up do.
float Sound(float value, float otherwise = 0) {
    return std::fabs(value) < 1e6f ? value : otherwise;
}

// Past the end of the list the default is returned, so optional trailing numbers need no size
// check. There is no test for a negative index.
float At(const Floats& list, int i, float otherwise = 0) {
    return i < list.size() ? Sound(list[i], otherwise) : otherwise;
}

// Sound comes before the clamp: 5000 becomes 1000, but 2000000 counts as garbage and becomes 0.
// Coordinates missing from a short list are 0.
Vec3 Point(const Floats& list, int first = 0) {
    const auto near = [&](int i) { return std::clamp(At(list, first + i), -Far, Far); };
    return {near(0), near(1), near(2)};
}

// The order is min x, max x, min y, max y, as in Area. The limits are not sorted, and an area with
// min above max holds no point.
Area AreaAt(const Floats& list, int first) {
    return {At(list, first), At(list, first + 1), At(list, first + 2), At(list, first + 3)};
}

// The game's scene has y up. Positions and sizes swap two axes, rotations also turn round.
Vec3 FromScene(Vec3 v) {
    return {v.x, v.z, v.y};
}
// Swapping two axes mirrors space, so the vector part changes sign as well as order, while w
// stays. A turn about the scene's up axis (0, s, 0, c) becomes (0, 0, -s, c) about z. A missing w
// counts as 1, which makes an empty list no rotation.
std::array<float, 4> RotationFromScene(const Floats& list, int first) {
    const Quat q =
        Unit(Quat{-At(list, first), -At(list, first + 2), -At(list, first + 1), At(list, first + 3, 1)});
    return {q.x, q.y, q.z, q.w};
}

// The first script that applies wins, so the order of these loops is a ranking: where areas
// overlap, running forward beats running to a place, then come shots, passes and dribbles.
void ReadScripts(const EngineMessages::PlayerData& player, std::vector<Script>& scripts) {
    const Floats &runs = player.run_to_list(), &shots = player.force_shoot_list();
    const Floats &passes = player.pass_to_list(), &dribbles = player.dribble_to_list();
    // Five numbers a record: speed, then the area. Thirteen numbers give two runs, and the last
    // three are dropped.
    for (int i = 0; i + 5 <= runs.size(); i += 5)
        scripts.push_back({.kind = Script::RunForward, .area = AreaAt(runs, i + 1), .speed = At(runs, i)});
    const auto& runsTo = player.new_run_to_list();
    for (int i = 0; i + 11 <= runsTo.size(); i += 11) {
        // This list holds integers, with lengths in centimetres: 1250 is 12.5 m. Speed, facing and
        // the player numbers in the same record are not scaled.
        const auto metres = [&](int k) { return static_cast<float>(runsTo[i + k]) / 100; };
        scripts.push_back({.kind = Script::RunTo,
                           .area = {metres(0), metres(1), metres(2), metres(3)},
                           .speed = static_cast<float>(runsTo[i + 10]),
                           .from = runsTo[i + 4],
                           .to = runsTo[i + 5],
                           .target = runsTo[i + 9],
                           .point = {metres(6), metres(7), 0},
                           .facing = static_cast<float>(runsTo[i + 8])});
    }
    for (int i = 0; i + 4 <= shots.size(); i += 4)
        scripts.push_back({.kind = Script::Shoot, .area = AreaAt(shots, i)});
    // Eight numbers a record: target, area, point. Sound keeps the target below a million, so the
    // cast to int is well defined.
    for (int i = 0; i + 8 <= passes.size(); i += 8)
        scripts.push_back({.kind = Script::PassTo,
                           .area = AreaAt(passes, i + 1),
                           .target = static_cast<int>(At(passes, i)),
                           .point = Point(passes, i + 5)});
    // Here the point comes before the area, the other way round than in passes.
    for (int i = 0; i + 7 <= dribbles.size(); i += 7)
        scripts.push_back(
            {.kind = Script::DribbleTo, .area = AreaAt(dribbles, i + 3), .point = Point(dribbles, i)});
}

std::vector<std::array<float, 6>> ReadCues(const EngineMessages::PlayerData& player) {
    constexpr int Latest = 1000000;   // any larger tick never comes
    std::vector<std::array<float, 6>> cues;
    for (const auto& cue : player.cine_anim_list()) {
        // Both info numbers are read below without a size check, so a shorter cue has to be
        // skipped here.
        if (cue.info_size() < 2) continue;
        // Floats hold whole numbers of this size exactly, so storing clip and tick as floats loses
        // nothing.
        const auto number = [&](int i) { return static_cast<float>(std::clamp(cue.info(i), -1, Latest)); };
        const Vec3 place = Point(cue.spatial_info());
        cues.push_back({number(0), number(1), place.x, place.y, place.z, At(cue.spatial_info(), 3)});
    }
    return cues;
}

PlayerSetup ReadPlayer(const EngineMessages::PlayerData& data, int team) {
    PlayerSetup player;
    const float side = team == 0 ? 1.0f : -1.0f;
    // Team 1 is sent as if it attacked the same way as team 0. Half a turn about the centre puts
    // it into world coordinates: (30, -10) becomes (-30, 10). Height stays.
    const auto turned = [&](Vec3 p) { return Vec3{p.x * side, p.y * side, p.z}; };
    player.id = data.playerid();
    player.role = std::clamp(data.role(), 0, 9);
    // NaN fails both comparisons and gets the usual 1.8 m as well.
    player.height = data.height() > 1.2f && data.height() < 2.4f ? data.height() : 1.8f;
    player.start = turned(Point(data.start_position()));
    player.formation = turned(Point(data.formation_position()));
    // Brings the angle between -180 and 180 degrees: 270 becomes -90.
    player.facing = std::remainder(Sound(data.angle()), 360.0f);
    // The base value fills everything first, then single properties replace it, so this order
    // matters. Values are not limited to 0-1 here; Setup::Refresh does that after adding bonuses.
    player.properties.fill(Sound(data.base_stat()));
    for (const auto& [key, level] : data.properties())
        if (key >= 0 && key < int(Property::Count)) player.properties[key] = Sound(level);
    ReadScripts(data, player.scripts);
    player.startClips.assign(data.start_anim_list().begin(), data.start_anim_list().end());
    player.cutscene = ReadCues(data);
    // Kept as text, because Refresh lays these lines over the level's keys again each time.
    player.keyLines = data.configstring();
    return player;
}

ToolShape ReadShape(int type, const Floats& numbers) {
    ToolShape shape;
    // Clamped before the cast, so that an unknown number still gives one of the four kinds.
    shape.kind = static_cast<ToolShape::Kind>(std::clamp(type, 0, 3));
    for (int i = 0; i < numbers.size(); ++i) shape.numbers.push_back(At(numbers, i));
    auto& n = shape.numbers;
    // The third number of a capsule names its axis, and y and z change places here too: 1 becomes
    // 2, 2 becomes 1, anything else is x.
    if (shape.kind == ToolShape::Capsule && n.size() > 2) n[2] = n[2] == 1 ? 2 : n[2] == 2 ? 1 : 0;
    const bool points = shape.kind == ToolShape::Box || shape.kind == ToolShape::Mesh;
    // Edges and vertices come in triples, so a box of 2, 1, 4 becomes 2, 4, 1. Spheres and
    // capsules hold no coordinates and must be left out.
    for (std::size_t i = 0; points && i + 2 < n.size(); i += 3) std::swap(n[i + 1], n[i + 2]);
    // Last, so that the hull is found from vertices that are already in engine axes.
    if (shape.kind == ToolShape::Mesh) FindHull(shape);
    return shape;
}

ToolShape ReadShape(const EngineMessages::CollisoinShape& data) {
    ToolShape shape = ReadShape(data.type(), data.parameters());
    shape.position = FromScene(Point(data.trans()));
    // Three numbers of place, then four of rotation. A shorter list keeps the default, no
    // rotation.
    if (data.trans_size() >= 7) shape.rotation = RotationFromScene(data.trans(), 3);
    return shape;
}

ToolSetup ReadTool(const EngineMessages::TrainingTool& data, int id) {
    ToolSetup tool;
    tool.id = id;
    tool.kind = static_cast<ToolSetup::Kind>(std::clamp<int>(data.tooltype(), 0, 5));
    tool.task = static_cast<ToolSetup::Task>(std::clamp<int>(data.goaltype(), 0, 2));
    const Floats& place = data.trans();
    tool.position = FromScene(Point(place));
    if (place.size() >= 7) tool.rotation = RotationFromScene(place, 3);
    if (place.size() >= 10) tool.scale = FromScene(Point(place, 7));
    // The tool's own shape comes before the listed ones and has no place of its own: it sits at
    // the tool's origin.
    if (data.shapeparameters_size() > 0)
        tool.shapes.push_back(ReadShape(data.shapetype(), data.shapeparameters()));
    for (const auto& shape : data.shapes()) tool.shapes.push_back(ReadShape(shape));
    for (const auto& goal : data.goals()) tool.goals.push_back(ReadShape(goal));
    // A mass of 0 means the tool does not move freely, see ToolSetup::MovesFreely, so negative and
    // unreadable masses end up there.
    tool.mass = std::max(0.0f, Sound(data.mass()));
    tool.friction = Clamp01(Sound(data.friction()));
    tool.restitution = Clamp01(Sound(data.restitution()));
    tool.touchable = data.touchable();
    tool.goalable = data.goalable();
    tool.breakable = data.brokenable();
    tool.collides = data.collision();
    for (int i = 0; i + 4 <= data.movement_size(); i += 4) {
        const Vec3 way = FromScene(Point(data.movement(), i));
        tool.movement.push_back({way.x, way.y, way.z, At(data.movement(), i + 3)});
    }
    const Vec3 turning = FromScene(Point(data.rotations())), swing = FromScene(Point(data.swings()));
    // Turns change sign along with the swap, as in RotationFromScene: 90 degrees per second about
    // the scene's y become -90 about z. The fourth number of a swing is its period and keeps its
    // sign.
    tool.rotationSpeed = {-turning.x, -turning.y, -turning.z};
    tool.swing = {-swing.x, -swing.y, -swing.z, At(data.swings(), 3)};
    return tool;
}

/// Yaw as an aim angle, pitch upwards, speed.
Vec3 ReadMomentum(const Floats& list) {
    if (list.size() < 3) return {};
    const float yaw = Radians(At(list, 0)), pitch = Radians(At(list, 1)),
                speed = std::clamp(At(list, 2), 0.0f, 60.0f);
    // The minus turns positive yaw towards -y: yaw 90, pitch 0 and speed 10 give (0, -10, 0).
    return Vec3{std::cos(yaw) * std::cos(pitch), -std::sin(yaw) * std::cos(pitch), std::sin(pitch)} * speed;
}

void ReadCutscene(const MatchConfig& config, Setup& setup) {
    setup.cutsceneFrames = std::clamp(config.cinetotaltick(), 0, 60000);
    // Ticks and touch data are separate lists, ten numbers to a tick: position, velocity, spin,
    // bias. A tick counts only with its full record, so three ticks with 25 numbers give two
    // touches.
    for (int i = 0; i < config.cineballtouchtick_size() && 10 * i + 10 <= config.cineballtouchdata_size();
         ++i) {
        const Floats& data = config.cineballtouchdata();
        setup.cutsceneBall.push_back({config.cineballtouchtick(i), Point(data, 10 * i),
                                      Point(data, 10 * i + 3), Point(data, 10 * i + 6),
                                      At(data, 10 * i + 9, 1)});
    }
    for (const auto& official : config.cineofficials()) setup.cutsceneOfficials.push_back(ReadCues(official));
    for (int i = 0; i + 2 <= config.cinesfx_size(); i += 2)
        setup.cutsceneSounds.emplace_back(config.cinesfx(i), config.cinesfx(i + 1));
}

void ReadKeys(const MatchConfig& config, Setup& setup) {
    // The delayed entries follow, so they win over a line with the same key.
    ReadKeyLines(config.configstring(), [&](auto key, auto value) { setup.SetKey(key, value); });
    for (const auto& entry : config.delayedconfigs()) setup.SetKey(entry.key(), entry.value());
}

int FramesOf(uint32_t milliseconds) {
    // A frame is 10 ms, so 3009 ms are 300 frames. The limit of ten minutes is applied before the
    // cast, which keeps the result within int.
    return static_cast<int>(std::min(milliseconds, 600000u) / 10);
}

}   // namespace

Setup ReadSetup(const MatchConfig& config) {
    Setup setup;
    setup.mode = config.mode() == EngineMessages::PlayCine ? Setup::Mode::Cutscene : Setup::Mode::Level;
    const int start = config.matchstate();
    // 3 has no name in Setup::Start, so it becomes open play like every number outside 0 to 10.
    setup.start =
        start >= 0 && start <= 10 && start != 3 ? static_cast<Setup::Start>(start) : Setup::Start::OpenPlay;
    setup.startTeam = config.startteamid() == 1 ? 1 : 0;
    setup.seed = config.randomseed();
    // Team after team, because Setup finds team 1 by starting at playerCount[0]. The break leaves
    // just the current team's loop, and surplus players are dropped.
    for (int team = 0; team < 2 && team < config.team_data_size(); ++team)
        for (const auto& player : config.team_data(team).players()) {
            if (setup.playerCount[team] == TeamSize) break;
            setup.players.push_back(ReadPlayer(player, team));
            ++setup.playerCount[team];
        }
    setup.ballPosition = Point(config.ball_position());
    setup.ballVelocity = ReadMomentum(config.ball_momentum());
    ReadKeys(config, setup);
    setup.hero = config.heroid();
    setup.heroStrengthened = config.buffherostrengthen();
    // 0 stands for "not set". The buff's time beats the level's, and that beats 3000 ms.
    const uint32_t usual = config.defaultlastditchtime() ? config.defaultlastditchtime() : 3000;
    setup.lastDitchFrames = FramesOf(config.bufflastditchtime() ? config.bufflastditchtime() : usual);
    setup.training = config.training();
    setup.novice = config.novice();
    for (int i = 0; i < 4; ++i) setup.shot[i] = At(config.shootparam(), i);
    setup.ownAnswers = config.autoplaycount();
    setup.startDelay = FramesOf(config.matchstartdelay());
    setup.answerLimit = config.inputcountlimit();
    setup.controlled = config.controlledplayerid();
    if (config.has_golftarget() && config.golftarget().radius_size() > 0) {
        const Vec3 place = Point(config.golftarget().position());
        float radius = 0;
        // Of several radii the largest counts. Without a target or radius golfTarget stays empty.
        for (const float each : config.golftarget().radius()) radius = std::max(radius, Sound(each));
        setup.golfTarget = {place.x, place.y, place.z, radius};
    }
    for (const auto& tool : config.tools())
        if (static_cast<int>(setup.tools.size()) < MaxTools)
            setup.tools.push_back(ReadTool(tool, static_cast<int>(setup.tools.size())));
    const Floats& stadium = config.stadiuminfo();
    if (stadium.size() >= 8) {
        // These are a ground's outer walls. Before them stand the boards, alike in every ground.
        constexpr float endX = 60.2f, sideY = 41.2f, height = 1;
        const auto atMost = [&](int place, float most) { return std::min(At(stadium, place), most); };
        // Whichever is nearer counts: a wall at 70 m still gives end boards at 60.2 m. With fewer
        // than eight numbers the boards keep their zeros.
        setup.boards = {atMost(2, endX), atMost(3, sideY), atMost(4, sideY), atMost(5, endX),
                        atMost(7, height)};
    }
    ReadCutscene(config, setup);
    return setup;
}

}   // namespace football
