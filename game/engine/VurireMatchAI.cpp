/*
 * Runs the match engine on its own thread and passes messages between it and the game through
 * Connection. StartEngine checks the data files on helper threads, which hand their results to the
 * main thread; there the engine is started once `until` agrees. The engine's port notice then
 * attaches the listeners and makes the state ready. Commands are packed into protobuf messages and
 * written to the Connection, and the engine's own messages enter it through ReadMessage.
 * ShutDownEngine stops the engine with an ordinary input message and raises the run number, by
 * which late file answers are recognised and dropped.
 */
#include "game/engine/VurireMatchAI.h"

#include <atomic>
#include <chrono>
#include <future>
#include <thread>
#include <vector>

#include "game/engine/Connection.h"
#include "game/foundation/MonoHelper.h"
#include "game/foundation/loading/WebPLoader.h"
#include "game/foundation/log/EventLog.h"
#include "game/protocol/game.pb.h"
#include "runtime/assets/Files.h"
#include "runtime/core/LockStep.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"

namespace Common {

namespace {

constexpr auto quitPatience = std::chrono::seconds(3);

const EngineLibrary* library = nullptr;

// Null stands for the built-in engine, so ForgetRun only has to clear the pointer to return to it.
const EngineLibrary& Library() {
    return library ? *library : EngineLibrary::Football();
}

/// The engine runs here from `match_init` until it returns.
struct EngineThread {
    std::thread thread;
    // Ready once `match_init` has returned. A thread can't be joined with a time limit, but a
    // future can be waited for with one, and ShutDownEngine needs that.
    std::future<void> ended;
    std::atomic<bool> isStarting = false;   // until it takes messages, or has given up

    void SetStarted() {
        // The value has to change before the notice: a waiter that wakes and still sees true goes
        // back to sleep.
        isStarting = false;
        isStarting.notify_all();
    }
};
EngineThread engine;
std::atomic<int> run = 0;   // what one game has begun must not reach the next

/// Files on their way. The end of the game waits for them, or their answers would reach the next one.
rt::Static<std::vector<std::jthread>> copies;

// Clearing the copies joins their threads, so their tasks for the main thread have been handed
// over by then. Without an engine thread there is nothing more to wait for. Otherwise the start
// has to be through before the engine can be asked to become idle.
void WaitForEngine() {
    copies->clear();
    if (!engine.thread.joinable()) return;
    engine.isStarting.wait(true);
    Library().wait_until_idle();
}

void Send(OpCode opCode, const google::protobuf::MessageLite& message) {
    Connection::Instance().WriteMessage(opCode, message);
}

}   // namespace

VurireMatchAI::State VurireMatchAI::state;

/// The end of a game in a test: the next one starts an engine of its own.
void VurireMatchAI::ForgetRun() {
    // Comes first, while `library` still names the engine that is running. This function is
    // registered at two places and may run twice: the second time ShutDownEngine finds no thread
    // to end, and the rest only resets.
    ShutDownEngine();
    // Also forgets that the path was set, so the next run's engine gets its folder and logger
    // again.
    state = {};
    ClearEvents();
    library = nullptr;
}

void VurireMatchAI::UseLibrary(const EngineLibrary& other) {
    // Only the address is kept, so the library has to live until the engine has ended.
    library = &other;
}

// The engine's body and clips are a file beside the game. On a phone it comes out of the app's package; here
// it only has to be there and whole. The answer comes from another thread all the same.
void VurireMatchAI::CopyFile(const std::string& name, std::function<void(bool, const std::string&)> done) {
    // Asked for here, on the caller's thread, and copied into the helper. `done` runs on the
    // helper thread, so it must pass on to the main thread whatever touches the game's state.
    const std::string folder = rt::Folders::Data();
    copies->emplace_back([folder, name, done = std::move(done)] {
        const auto content = rt::Files::Read(folder + "/" + name);
        done(content && !content->empty(), folder);
    });
}

void VurireMatchAI::StartEngine(Start start) {
    MonoHelper::Instance();   // the copies hand their results to it
    // Registered before any engine thread exists, so that a run which ends while the files are
    // still being read is cleared up too.
    rt::Statics::AtEnd(ForgetRun);
    rt::LockStep::AddWorker(WaitForEngine);
    // Each callback keeps this number. If `run` has moved on when a file has been read, the answer
    // belongs to an ended run and is dropped.
    const int own = ++run;
    if (!start.fileCopy.empty())
        CopyFile(start.fileCopy,
                 [own, call = std::move(start.onFileCopy)](bool succeed, const std::string& path) {
                     if (own != run) return;
                     MonoHelper::AddTaskToMainThread([=] {
                         rt::Log::Info(" OnCopySplashfileCallback onSuccess: {0}{1}", succeed, path);
                         SetupNativePath(path);
                         if (!succeed) EventLog::LogEvent("copyfail");
                         if (call) call();
                     });
                 });
    // Posts up to two tasks. The first logs the result and, on failure, reports it through
    // OnStartFailed; the second exists only after success and starts the engine.
    CopyFile("data/res.dat", [own, until = std::move(start.until), parameters = std::move(start.parameters)](
                                 bool succeed, const std::string& path) {
        if (own != run) return;
        MonoHelper::AddTaskToMainThread([=] {
            rt::Log::Info(" OnCopyfileCallback onSuccess: {0}{1}", succeed, path);
            if (succeed) return;
            EventLog::LogEvent("copyfail");
            OnStartFailed.Invoke("data/res.dat is missing or empty in " + path);
        });
        if (!succeed) return;
        MonoHelper::AddTaskToMainThread([=] {
            // Checked again, because the run may have ended between the handing over and now, or
            // while `until` still refused. The task answers true when it is finished and false as
            // long as it has to wait.
            if (own != run) return true;
            if (until && !until()) return false;
            // Asked for only after `until` has agreed, so the text can use what was being waited
            // for.
            const std::string startText = parameters ? parameters() : "";
            rt::Log::Info(" StartEngineCode : {0}", startText);
            // Does nothing if the second file's answer has already set the path.
            SetupNativePath(path);
            StartEngineCode(startText);
            return true;
        });
    });
    rt::Folders::SupplySave(rt::Folders::Persistent());
}

// Acts once per run, whichever file answers first. It must come before the engine starts, which
// needs the folder to find its data.
void VurireMatchAI::SetupNativePath(const std::string& folder) {
    if (state.isPathSet) return;
    state.isPathSet = true;
    const std::string data = folder + "/data/";
    Library().set_logger(LogMessage);
    Library().set_assets_path(data.c_str(), static_cast<int>(data.size()));
    WebPLoader::SetAssetsPath(data);
}

void VurireMatchAI::StartEngineCode(const std::string& parameters) {
    rt::Log::Info("StartEngineCode with parameters: {0}", parameters);
    // Both callbacks are set before the thread exists, since the engine may use them as soon as
    // `match_init` runs.
    Library().set_notify_port(OnNotifyPort);
    Library().set_message_reader(ReadMessage);
    StartEnginThread(parameters);
}

void VurireMatchAI::StartEnginThread(const std::string& matchconfig) {
    // Brings the connection up before ForgetRun is registered, because the stop message at the end
    // still goes through it.
    Connection::Instance();
    rt::Statics::AtEnd(ForgetRun);   // before the connection goes
    std::promise<void> end;
    engine.ended = end.get_future();
    // Set before the thread starts. Otherwise WaitForEngine could find a joinable thread that
    // doesn't count as starting yet, and ask it too early whether it is idle.
    engine.isStarting = true;
    // The library is looked up here on the main thread and captured by reference, so the engine's
    // thread doesn't read the pointer that ForgetRun clears. The lambda is mutable because
    // fulfilling the promise changes it.
    engine.thread = std::thread([matchconfig, end = std::move(end), &library = Library()]() mutable {
        if (library.match_init(matchconfig.c_str(), static_cast<int>(matchconfig.size())) != 0)
            MonoHelper::AddTaskToMainThread([] { OnStartFailed.Invoke("data/res.dat is damaged"); });
        // Matters when `match_init` gave up without naming a port: WaitForEngine would hang for
        // ever. After a normal run it changes nothing.
        engine.SetStarted();
        end.set_value();
    });
}

void VurireMatchAI::OnNotifyPort(uint16_t port) {
    rt::Log::Info("port:{0}", port);
    // This runs on the engine's thread, while `state` and the listeners belong to the main thread.
    // The first notice of a run sets up the network, a later one only connects again.
    MonoHelper::AddTaskToMainThread([] {
        if (state.isReady)
            Connection::Instance().Connect();   // an engine that began anew: nothing old counts
        else
            StartNetWork();
    });
    // Comes after the task has been handed over, so whoever this releases can count on the task
    // being queued.
    engine.SetStarted();
}

void VurireMatchAI::StartNetWork() {
    Connection::Instance().AddListener(&ReceiveEngineMessage);
    MonoHelper::AddUpdateListener(&UpdateNet);
    // Set last: whoever sees the engine ready can rely on the listeners being in place.
    state.isReady = true;
}

void VurireMatchAI::UpdateNet() {
    Connection::Instance().OnUpdate();
}

// Can be called again without harm: both ways out below leave the thread no longer joinable, and
// the next call returns early. `state` is left alone, so IsReady stays true until ForgetRun.
void VurireMatchAI::ShutDownEngine() {
    MonoHelper::RemoveUpdateListener(&UpdateNet);
    ++run;   // an engine that has not started yet never will
    if (!engine.thread.joinable()) return;
    EngineMessages::InputData stop;
    EngineMessages::InputEvent& event = *stop.add_events();
    event.set_type(EngineMessages::KEY_DOWN);
    event.set_func(EngineMessages::STOP);
    // One that has ended by itself would leave the word lying for the next.
    if (engine.ended.wait_for(std::chrono::seconds(0)) != std::future_status::ready) DoStep(&stop);
    rt::Log::Info("shutdown");
    // Fulfilling the promise is the last thing the thread does, so the join after it is short.
    if (engine.ended.wait_for(quitPatience) == std::future_status::ready) {
        engine.thread.join();
        rt::Log::Info("join");
    } else {
        // A thread object that is still joinable when it is destroyed or assigned to ends the
        // whole program, so one that doesn't stop in time is let go.
        engine.thread.detach();
        rt::Log::Error("the match engine did not end in time");
    }
}

void VurireMatchAI::SendMessage(OpCode opCode, std::string_view body) {
    // An empty message is sent like none at all.
    Library().send_message(static_cast<uint16_t>(opCode), body.empty() ? nullptr : body.data(),
                           static_cast<int>(body.size()));
}

void VurireMatchAI::ReadMessage(uint16_t opCode, const void* body, int size) {
    Connection::Instance().Receive(opCode, body, size);
}

void VurireMatchAI::LogMessage(const char*) {}   // the engine talks too much

// ---- Commands ----

void VurireMatchAI::StartMatch(const EngineMessages::MatchConfig& matchConfig) {
    // Cleared before the message goes out, so that nobody takes the last match's number for the
    // new one's.
    state.engineMatchId = 0;
    Send(OpCode::StartMatch, matchConfig);
    Connection::Instance().IgnoreUntilNewMatch();
}

void VurireMatchAI::DoStep(const EngineMessages::InputData* inputData) {
    // Built once and reused. Input given by the caller is sent exactly as it is, without a frame
    // count being added.
    static const EngineMessages::InputData oneFrame = [] {
        EngineMessages::InputData input;
        input.set_need_framecount(1);
        return input;
    }();
    Send(OpCode::RequestData, inputData ? *inputData : oneFrame);
}

void VurireMatchAI::StopMatch() {
    Connection::Instance().WriteMessage(OpCode::StopMatch);
}

void VurireMatchAI::SetRuningState(bool play) {
    EngineMessages::MatchRuning running;
    running.set_runing(play);
    Send(OpCode::MatchIsRuning, running);
}

void VurireMatchAI::RequestSwitchPlayer(int teamId, int quitPlayerDatabaseId, int enterPlayerDatabaseId) {
    EngineMessages::SwtichPlayer change;
    change.set_teamid(teamId);
    change.set_quitplayerdatabaseid(quitPlayerDatabaseId);
    change.set_enterplayerdatabseid(enterPlayerDatabaseId);
    Send(OpCode::SwitchPlayer, change);
}

void VurireMatchAI::ChangeFormation(int teamId, std::string_view formationXml) {
    EngineMessages::FormationInfo formation;
    formation.set_teamid(teamId);
    formation.set_formationxml(std::string(formationXml));
    Send(OpCode::ChangeFormation, formation);
}

namespace {
// The numbers carry no names; the receiver knows them by their position, so their order is part of
// the message.
void SendNumbers(OpCode opCode, std::initializer_list<float> numbers) {
    EngineMessages::FloatValues message;
    for (const float number : numbers) message.add_values(number);
    Send(opCode, message);
}
}   // namespace

void VurireMatchAI::RestoreStamina(float value) {
    // Sends the value alone, without a player.
    SendNumbers(OpCode::CsRelaxFatigue, {value});
}

void VurireMatchAI::RestoreStamina(int playerId, float value) {
    // Same message as above, told apart by its second number. The id travels as a float, which is
    // exact up to 16777216.
    SendNumbers(OpCode::CsRelaxFatigue, {value, static_cast<float>(playerId)});
}

void VurireMatchAI::SetBallPosition(rt::Vec3 ballPos) {
    // A ball at x 1, y 2, z 3 in the scene is sent as 1, 3, 2.
    SendNumbers(OpCode::SetBallPosition, {ballPos.x, ballPos.z, ballPos.y});   // the engine has z up
}

void VurireMatchAI::RequestStatistics() {
    Connection::Instance().WriteMessage(OpCode::CRequestStatistics);
}

void VurireMatchAI::QueryFatigue() {
    Connection::Instance().WriteMessage(OpCode::CsQueryFatigue);
}

void VurireMatchAI::ChangeRestartBallTaker(const EngineMessages::RestartBallTaker& taker) {
    Send(OpCode::CsChangeRestartBallTaker, taker);
}

void VurireMatchAI::ChangeTactics(int teamId, std::string_view tacticsXml) {
    EngineMessages::TacticsInfo tactics;
    tactics.set_teamid(teamId);
    tactics.set_tacticsxml(std::string(tacticsXml));
    Send(OpCode::CsChangeTactics, tactics);
}

// Writes the fields as a row of elements with nothing around them and sends them through the
// overload for text. A field left at its default goes out as 0 and isn't skipped, so fill in all
// of them, even to change one.
void VurireMatchAI::ChangeTactics(int teamId, const TacticsData& tactics) {
    std::string text;
    const auto add = [&](const char* name, float value) {
        text += rt::Format("<{0}>{1}</{0}>", name, value);
    };
    add("dribble_centermagnet", tactics.Dribble_Centermagnet);
    add("dribble_offensiveness", tactics.Dribble_Offensiveness);
    add("position_defense_depth_factor", tactics.Position_Defense_Depth_Factor);
    add("position_defense_microfocus_strength", tactics.Position_Defense_Microfocus_Strength);
    add("position_defense_midfieldfocus", tactics.Position_Defense_Midfieldfocus);
    add("position_defense_sidefocus_strength", tactics.Position_Defense_Sidefocus_Strength);
    add("position_defense_width_factor", tactics.Position_Defense_Width_Factor);
    add("position_offense_depth_factor", tactics.Position_Offense_Depth_Factor);
    add("position_offense_microfocus_strength", tactics.Position_Offense_Microfocus_Strength);
    add("position_offense_midfieldfocus", tactics.Position_Offense_Midfieldfocus);
    add("position_offense_sidefocus_strength", tactics.Position_Offense_Sidefocus_Strength);
    add("position_offense_width_factor", tactics.Position_Offense_Width_Factor);
    ChangeTactics(teamId, text);
}

// All pairs travel in one message and in the given order. Keys aren't compared, so one that is
// given twice is sent twice.
void VurireMatchAI::ChangeConfigs(const std::vector<std::pair<std::string, std::string>>& configs) {
    EngineMessages::StringMapList list;
    for (const auto& [key, value] : configs) {
        EngineMessages::StringMap& entry = *list.add_keyvalues();
        entry.set_key(key);
        entry.set_value(value);
    }
    Send(OpCode::CsUpdateFootballConfigList, list);
}

// Team 0 is the home side; every other number counts as away.
void VurireMatchAI::ChangeGoalKickTacticConfig(int id, int teamId) {
    ChangeConfigs({{teamId == 0 ? "goal_kick_tactic_home" : "goal_kick_tactic_away", std::to_string(id)}});
}

// Chooses the side as for goal kicks: team 1 with id 3 sets "corner_tactic_away" to "3".
void VurireMatchAI::ChangeCornerKickTacticConfig(int id, int teamId) {
    ChangeConfigs({{teamId == 0 ? "corner_tactic_home" : "corner_tactic_away", std::to_string(id)}});
}

}   // namespace Common
