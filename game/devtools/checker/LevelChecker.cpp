/*
 * Plays the stored levels one after another in the match AI and reports those in which no decision
 * is asked of the player. Begin starts the coroutine CheckLevels, which awaits CheckLevel for each
 * level; that one steps the match once per frame while ReceiveMessage takes the engine's replies.
 * The two sides meet in finished, haveInput and currLevel, so only one level, and one run, may be
 * active at a time. A plain check stops at the first decision, whereas a profile run answers it
 * and plays on to gather speeds.
 */
#include "game/devtools/checker/LevelChecker.h"

#include <algorithm>

#include "game/engine/ConfigText.h"
#include "game/engine/Connection.h"
#include "game/engine/EngineFrame.h"
#include "game/engine/LoadLevelData.h"
#include "game/engine/MatchSettings.h"
#include "game/engine/VurireMatchAI.h"
#include "game/foundation/GameTime.h"
#include "game/net/link/MessagePool.h"
#include "game/protocol/game.pb.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

using Common::VurireMatchAI;

void LevelChecker::Describe(rt::Fields<LevelChecker>& saved) {
    saved("checkBtn", &LevelChecker::checkBtn);
    saved("profileBtn", &LevelChecker::profileBtn);
    saved("dumpBtn", &LevelChecker::dumpBtn);
    saved("displayText", &LevelChecker::displayText);
    saved("currentTestText", &LevelChecker::currentTestText);
    saved("slider", &LevelChecker::slider);
    saved("aiVersion", &LevelChecker::aiVersion);
    saved("autoPlayCount", &LevelChecker::autoPlayCount);
}

void LevelChecker::Start() {
    checkBtn->Clicked.Add(this, &LevelChecker::StartCheck);
    profileBtn->Clicked.Add(this, &LevelChecker::StartProfile);
    dumpBtn->Clicked.Add(this, &LevelChecker::StartDump);
    Common::Connection::Instance().AddListener({this, &LevelChecker::ReceiveMessage});
}

void LevelChecker::Destroyed() {
    // Removes the same pair of object and method that Start added. Exists is asked first so that
    // teardown does not call Instance when there is no connection.
    if (Common::Connection::Exists())
        Common::Connection::Instance().RemoveListener({this, &LevelChecker::ReceiveMessage});
}

std::vector<int> LevelChecker::GetAllLevels() {
    std::vector<int> ids = LoadLevelData::GetLevelIDInBuff();
    std::erase_if(ids, [](int id) { return id < 1; });
    return ids;
}

void LevelChecker::Begin(bool isProfile, bool isDump) {
    // exchange sets the flag and returns its old value in one step. A second start leaves here
    // before the modes below change, so the run under way keeps its own; CheckLevels clears the
    // flag at its end.
    if (std::exchange(isRunning, true)) return rt::Log::Warning("the level checker is running already");
    profile = isProfile;
    dumpLevelsInfo = isDump;
    StartCoroutine(CheckLevels());
}

rt::Routine LevelChecker::CheckLevels() {
    levelsInfo =
        "关卡ID 帧数 角度 球员ID 目标ID SequenceId Feint ForceShoot Func 球坐标X 球坐标Y 球坐标Z 方向X 方向Y "
        "方向Z\n";
    // Formed before the first level, so the name carries the time the run began.
    const std::string levelsIntoPath =
        rt::Format("{0}/levels-{1}.info", rt::Folders::Persistent(),
                   rt::FormatDate("MMddHHmm", PZ::Utils::GetLocalTime().time_since_epoch().count()));
    Tell("=======================Start=======================\n");
    // The levels may be started only once the AI is ready, and the cache is filled before
    // GetAllLevels reads the ids from it.
    co_await rt::Until(VurireMatchAI::IsReady);
    LoadLevelData::InitFlatBuffCache();

    std::vector<int> levels = GetAllLevels();
    if (profile) std::erase_if(levels, [](int id) { return id < 11000 || id > 11004; });
    hasFailures = false;
    // Takes every n-th level: with every = 3 the places 0, 3, 6 and so on. The max keeps a step of
    // 0 or less from looping forever.
    for (size_t place = 0; place < levels.size(); place += static_cast<size_t>(std::max(every, 1))) {
        currentTestText->SetText(rt::Format("Testing level {0}", levels[place]));
        // The right anchor is the share already done: place 2 of 4 levels gives 0.5. The bar
        // reaches 1 only after the loop.
        slider->SetAnchors({}, {static_cast<float>(place) / static_cast<float>(levels.size()), 1});
        co_await CheckLevel(levels[place]);
    }
    slider->SetAnchors({}, {1, 1});
    if (dumpLevelsInfo && !rt::Files::Write(levelsIntoPath, levelsInfo))
        rt::Log::Error("cannot write {0}", levelsIntoPath);
    if (!hasFailures) Tell("All levels is passed!\n");
    Tell("=======================Finished=======================\n");
    ReportSpeeds();
    currentTestText->SetText("Test Finished");
    isRunning = false;
}

rt::Routine LevelChecker::CheckLevel(int id) {
    currLevel = id;
    try {
        const EngineMessages::MatchConfig config = GetMatchConfig(id);
        VurireMatchAI::StartMatch(config);
    } catch (const rt::Error& error) {
        rt::Log::Warning("{0}", error.what());
        hasFailures = true;
        Tell(rt::Format("test level {0}: GetMatchConfig Failed!\n", id));
        co_return;
    }
    // Cleared for each level, as an earlier level's result would otherwise end the loop at once or
    // pass this one without a decision.
    finished = haveInput = false;
    updateFrameCount = 0;
    EngineMessages::InputData input;
    input.set_need_framecount(10);
    // The step limit ends matches that never finish by themselves. Profile and automatic play have
    // to last beyond the first decision and get 10000 steps instead of 100.
    for (int steps = profile || autoPlayCount != 0 ? 10000 : 100; steps > 0 && !finished; --steps) {
        VurireMatchAI::DoStep(&input);
        co_await rt::NextFrame();
    }
    VurireMatchAI::StopMatch();
    // Only haveInput decides: a match that ended by a retry, or ran out of steps, without it has
    // failed.
    if (haveInput) co_return;
    rt::Log::Error("Check Failed level {0}", id);
    hasFailures = true;
    Tell(rt::Format("Failed: level {0} updateFrameCount {1}\n", id, updateFrameCount + 1));
}

EngineMessages::MatchConfig LevelChecker::GetMatchConfig(int id) const {
    const LevelView level = LoadLevelData::LoadLevel(id);
    const auto typed = rt::Split(aiVersion->Text(), '.');
    // "3.12" gives the version 3 and 12, while "3" alone gives 3 and 0.
    const AiVersion version{rt::ToInt(typed[0]), typed.size() > 1 ? rt::ToInt(typed[1]) : 0};
    const MatchSettings settings = CurrentMatchSettings();
    auto config = LoadLevelData::LevelConfig2MatchConfig(*level.Level(), 0, version, true, 0, settings);
    config.set_mode(EngineMessages::PZ);
    // The argument is built completely before the setter replaces the old text, so the config's
    // own string survives between the general settings and the level id.
    config.set_configstring(LoadLevelData::ReadConfig(config, settings.cheated) + "\n" +
                            config.configstring() + rt::Format("\n\"level_id\" \"{0}\"\n", id));
    config.set_autoplaycount(autoPlayCount);
    return config;
}

void LevelChecker::ReceiveMessage(const Common::GameMessage& message) {
    switch (OpCode{message.OpCode}) {
        case OpCode::FrameDetail:
            updateFrameCount = EngineFrame(message.Body()).Number();
            break;
        case OpCode::ScPzWaitInput:
            OnDecision(message.Parse<EngineMessages::PzInput>());
            break;
        case OpCode::ScPzRetry:
            rt::Log::Info("ScPzRetry");
            finished = true;
            break;
        case OpCode::ScPzGameOver:
            rt::Log::Info("ScPzGameOver");
            finished = true;
            // In automatic play a win also passes the level. The |= keeps a decision noted
            // earlier, and the message is parsed only when automatic play is on.
            haveInput |= autoPlayCount > 0 && message.Parse<EngineMessages::PzGameOver>().win();
            break;
        case OpCode::ScPzFps: {
            const auto speed = message.Parse<EngineMessages::PZFps>();
            rt::Log::Info("AI fps {0} record frame {1}", speed.fps(), speed.recordframe());
            // Filed under the level now playing; a later message for the same level replaces the
            // earlier one.
            fpses[currLevel] = {speed.fps(), speed.recordframe()};
            break;
        }
        default:
            break;
    }
}

void LevelChecker::OnDecision(const EngineMessages::PzInput& asked) {
    haveInput = true;
    // Values missing at the end of the list read as 0.
    const auto part = [&](int index) { return index < asked.vec_size() ? asked.vec(index) : 0.f; };
    const rt::Vec3 ball{part(0), part(1), part(2)}, way{part(3), part(4), part(5)};   // in the engine's axes
    if (!profile) {
        // Only the first decision of a level is dumped; exchange holds back any that arrive before
        // the loop in CheckLevel sees the flag.
        if (!std::exchange(finished, true))
            levelsInfo +=
                rt::Format("{0} {1} {2} {3} {4} {5} {6} {7} {8} {9} {10} {11} {12} {13} {14}\n", currLevel,
                           asked.framecount(), asked.angle(), asked.playerid(), asked.targetid(),
                           asked.sequenceid(), asked.feint(), asked.forceshoot(),
                           InputFunction_Name(asked.func()), ball.x, ball.z, ball.y, way.x, way.z, way.y);
        return;
    }
    // A shot aims at a fixed x and z, on the side of the ball: y = 4 gives 3.5, while 0 or less
    // gives -3.5. Other decisions go where the engine proposed: ball (10, 2, 0) and way (3, 4, 0)
    // give (13, 6, 0).
    const rt::Vec3 target =
        asked.func() == EngineMessages::SHOT ? rt::Vec3{55, ball.y > 0 ? 3.5f : -3.5f, 2.2f} : ball + way;
    EngineMessages::PzInput kick;
    kick.set_func(asked.func());
    kick.set_targetid(asked.targetid());
    // Sends six numbers, first the target and then the unit direction from the ball, in the
    // example above (0.6, 0.8, 0).
    for (const rt::Vec3 vector : {target, Normalized(target - ball)})
        for (const float value : {vector.x, vector.y, vector.z}) kick.add_vec(value);
    Common::Connection::Instance().WriteMessage(OpCode::CsPzInput, kick);
}

void LevelChecker::ReportSpeeds() {
    std::vector<float> all, longEnough;
    float sum = 0;
    for (const auto& [level, speed] : fpses) {
        all.push_back(speed.fps);
        // Only levels with at least 200 recorded frames count for the fps figures: 60 fps over 250
        // frames and 30 fps over 100 give an average of 60.
        if (speed.recordFrame > 199) sum += longEnough.emplace_back(speed.fps);
    }
    // Without such a level the average would divide by zero and max and min would get an empty
    // range, so nothing is told.
    if (longEnough.empty()) return;
    Tell(rt::Format("average fps: {0}\nmax fps: {1}\nmin fps: {2}\n",
                    sum / static_cast<float>(longEnough.size()), std::ranges::max(longEnough),
                    std::ranges::min(longEnough)));
    Tell(rt::Format("max frame: {0}\nmin frame: {1}\n", std::ranges::max(all), std::ranges::min(all)));
}

void LevelChecker::Tell(const std::string& line) {
    // The text only grows, and the whole of it is shown again with each line.
    output += line;
    displayText->SetText(output);
}
