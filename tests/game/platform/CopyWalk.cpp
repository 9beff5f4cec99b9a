// Whoever has played a career gets it back, unless he has read that it goes for good, and said yes. Each
// order of wins, copies, restores, answers and accidents that once lost one was met by chance, so chance
// plays here.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <random>

#include "game/foundation/loading/ScenePath.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/net/copies/SaveOnServer.h"
#include "game/net/link/ServerLink.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveCopies.h"
#include "game/protocol/message.pb.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "runtime/device/AppLife.h"
#include "runtime/scene/Scene.h"
#include "runtime/services/Phone.h"
#include "runtime/services/RemoteConfig.h"
#include "tests/game/OpenedGame.h"
#include "tools/common/wire/TestWire.h"

namespace {

/// Careers and their matches. They are told apart by the day on which they began.
using Careers = std::map<int, int>;

// A career without an entry counts as match 0, and asking for it adds none, as operator[] would.
int Match(const Careers& careers, int begun) {
    const auto found = careers.find(begun);
    return found == careers.end() ? 0 : found->second;
}

/// One player with two machines, who is the same on both, and one server.
class Walk {
public:
    explicit Walk(unsigned seed) : chance(seed) { Open(); }

    void Play(int steps) {
        for (int step = 0; step < steps; ++step) {
            // The tickets add up to 27, the number drawn from below, so a changed weight needs a
            // changed draw. Ticket 12 goes to 4 after Win, to 1 after LogIn and to -1 at Copy,
            // which is the act taken.
            const std::pair<int, void (Walk::*)()> all[] = {
                {8, &Walk::Win},         {3, &Walk::LogIn},      {2, &Walk::Copy},
                {4, &Walk::Restore},     {3, &Walk::TurnServer}, {2, &Walk::Restart},
                {1, &Walk::SpoilMain},   {1, &Walk::SpoilBoth},  {1, &Walk::LoseComputer},
                {2, &Walk::SitElsewhere}};
            int ticket = Draw(27);
            for (const auto& [tickets, act] : all)
                if ((ticket -= tickets) < 0) {
                    (this->*act)();
                    break;
                }
            ComeToMap();
        }
    }

    /// The careers that he still has, but is shown nowhere.
    std::string Lost() {
        if (!isServerOn) TurnServer();
        // Copied before the visits below, because the answers given there can strike careers from
        // the records. Those still count as shown, since ComeToMap notes both careers before it
        // answers.
        Careers owed = onServer;
        for (const Careers& machine : onMachine)
            for (const auto& [begun, match] : machine) owed[begun] = std::max(owed[begun], match);
        shown.clear();
        for (int machine = 0; machine < 2; ++machine) {
            // Two moves visit both machines and end at the one he started from. Each answer is
            // followed by a new login, as the server may have another career to offer; the loop
            // ends when nothing is offered or he puts it off.
            SitElsewhere();
            while (ComeToMap()) LogIn();
        }
        OpenCloud();
        if (SaveOnServer::LoadFromOL()) Show(EasySaveOL::GetInt("install_date", 0), OLData::Progress());
        // A career shown at too low a match is lost as well: owed at 9 and shown at 7 is reported,
        // shown at 9 or later is not.
        std::string lost;
        for (const auto& [begun, match] : owed)
            if (Match(shown, begun) < match)
                lost += rt::Format("{0} at match {1}, shown at {2}\n", begun, match, Match(shown, begun));
        return lost;
    }

    std::string story;

private:
    // Both ends of the distribution are included, hence the minus one: Draw(3) gives 0, 1 or 2.
    int Draw(int kinds) { return std::uniform_int_distribution(0, kinds - 1)(chance); }
    void Tell(const char* what) {
        story += rt::Format("{0}: {1} at {2}, {3}\n", machine, Begun(), GameProgress::Progress(), what);
    }
    static int Begun() { return EasySave::GetInt("install_date", 0); }
    Careers& Here() { return onMachine[machine]; }
    void Show(int begun, int match) { shown[begun] = std::max(shown[begun], match); }

    // --- The game

    std::string Folder() const { return rt::Format("{0}/{1}", folders.path, machine); }

    void Open() {
        game = std::make_unique<OpenedGame>();
        // Each opening is a day (86400000 ms) after the last, on whichever machine, so careers
        // begun at different openings do not share a key in Careers.
        rt::ClockDriver::UseManualTime(1780315200000 + ++day * 86400000ll);
        rt::Folders::UseRoot(Folder());
        rt::RemoteConfig::SetValues({{"save_upload", "5;1"}});
        // Set alike for both machines, which makes him the same player on each. Only the folder
        // differs.
        for (const char* secret : {"device_id", "cloud_token"})
            rt::ProtectedStore::Set(secret, std::string(32, secret[0]));
        // The wire is made at the first opening and outlives each game; later openings plug the
        // same one in again.
        wire ? wire->PlugIn() : void(wire.emplace());
        while (!rt::Scenes::Find(ScenePath::Start)) game->Step();
        GameProgress::SetProgress(std::max(GameProgress::Progress(), 2));   // his first match is won
        SyncIntData::SetInt(Srv::select_role, 1);
        while (!rt::Object::FindInScenes("StartPage")) {
            game->Step();
            Press("Yes");   // he has read that his save was damaged
        }
        SaveOnServer::SeekOlderCopy();   // a new player chooses his nation
        game->Step(10);
        // The record is never lowered here. If a save recorded at 9 comes back at 7, then 9 stays
        // owed and has to turn up elsewhere.
        Here()[Begun()] = std::max(Match(Here(), Begun()), GameProgress::Progress());
        Show(Begun(), GameProgress::Progress());
        Tell("starts");
    }
    void Quit() {
        if (!rt::AppLife::HasEnded()) {
            rt::AppLife::Quit();
            game->Step();
        }
        // Dropped before Open makes the next one, since make_unique would build the new game while
        // the old one still lived.
        game.reset();
    }
    // Does nothing when the current window has no such button or the game has ended, so callers
    // may press buttons that are only sometimes there.
    void Press(const std::string& button) {
        if (rt::AppLife::HasEnded()) return;
        const Common::WindowBase* window = Common::ViewManager::Instance().GetCurrentWindow();
        const std::string path = window ? window->Name() + "/Sheet/" + button : "";
        if (!rt::Object::FindInScenes(path)) return;
        game->Click(path);
        for (int frame = 0; frame < 10 && !rt::AppLife::HasEnded(); ++frame) game->Step(1, 0.1);
    }
    void CloseAll() {
        if (rt::AppLife::HasEnded()) return;
        Common::ViewManager::Instance().CloseAllWindow();
        game->Step(10, 0.1);
    }

    // --- What he does

    /// The server has what he sees here, if it could be reached and nothing waits for an answer. Now and then
    /// he is gone before.
    void HasSent(bool isDue) {
        // One time in three he stays only 0 to 11 frames. The save may have arrived by then, but
        // the record takes only what is sure, so onServer is left as it was.
        constexpr int enough = 30;
        const int frames = Draw(3) == 0 ? Draw(12) : enough;
        game->Step(frames);
        if (isDue && isServerOn && frames == enough && !SaveOnServer::HasOlderCopyToOffer())
            onServer[Begun()] = GameProgress::Progress();
    }
    void Win() {
        // One to four matches further: from 3 he gets to between 4 and 7. At 4 nothing is sent,
        // and HasSent only lets frames pass.
        const int match = GameProgress::Progress() + 1 + Draw(4);
        GameProgress::SetProgress(match);
        Here()[Begun()] = match;
        if (match >= 5) SaveOnServer::SaveToExternal();
        HasSent(match >= 5);
        Tell("has won");
    }
    void LogIn() {
        ServerLink::ForceReconnect();
        HasSent(GameProgress::Progress() >= 5);
        Tell("logs in");
    }
    void OpenCloud() {
        Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_LoginSimple);
        game->Step(10, 0.1);
        Press("SignIn");
    }
    // The copy is not entered in onServer, so Lost does not ask for it on its own account.
    void Copy() {
        OpenCloud();
        for (const char* button : {"Upload", "Yes", "Yes"}) Press(button);
        Tell("has made a copy");
        CloseAll();
    }
    void Restore() {
        OpenCloud();
        Press("Restore");
        if (const auto* window = Common::ViewManager::Instance().GetCurrentWindow();
            window && window->WindowId == "UI/Windows/SaveFile") {
            for (const char* button : {"Yes", "Yes"}) Press(button);
            // A restore that succeeds ends the game, which is how it is told from one that fails.
            // The match is kept for ComeToMap, which weighs it when another career is taken.
            if (rt::AppLife::HasEnded()) restoredAt[machine] = OLData::Progress();
            Tell(rt::AppLife::HasEnded() ? "restores a copy" : "cannot restore");
        }
        CloseAll();
    }
    void TurnServer() {
        isServerOn = !isServerOn;
        wire->Refuse(!isServerOn);
        Tell(isServerOn ? "has the server on" : "has the server off");
    }
    void Restart() {
        Quit();
        Open();
    }
    void SitElsewhere() {
        // Quit comes before the change, because Open takes its folder from machine.
        Quit();
        machine = 1 - machine;
        Open();
    }

    // --- What happens to him

    void Spoil(std::initializer_list<std::string> files) {
        // The files are cut to 20 bytes only after the game has gone, so that it cannot write them
        // anew on leaving. The callers' paths are worked out before that, while it still runs.
        Quit();
        for (const std::string& file : files) std::filesystem::resize_file(file, 20);
        Open();
    }
    // The record stays as it is: the career is still owed at its full match.
    void SpoilMain() {
        Tell("main file damaged");
        Spoil({PlayerSetting::Paths().Main()});
    }
    void SpoilBoth() {
        Tell("both files damaged");
        // Nothing on this machine can bring the career back now, so it is struck off here. What
        // the server or the other machine holds of it is still owed.
        Here().erase(Begun());
        Spoil({PlayerSetting::Paths().Main(), PlayerSetting::Paths().Backup()});
    }
    void LoseComputer() {
        Tell("computer lost");
        Quit();
        std::filesystem::remove_all(Folder());
        Here().clear();
        Open();
    }

    // --- What he is asked

    /// True when he was asked, and went on.
    bool ComeToMap() {
        if (rt::AppLife::HasEnded()) Restart();
        bool isAsked = false;
        while (SaveOnServer::HasOlderCopyToOffer()) {
            isAsked = true;
            // All of this is read before the window opens, because the answers may change it.
            const int here = Begun(), other = EasySaveExternal::GetInt("install_date", 0);
            const int match = GameProgress::Progress(), otherMatch = ExternalData::Progress();
            const bool hasRestored = EasySave::GetInt("replaced_career", 0) != 0;
            Show(here, match);
            Show(other, otherMatch);
            Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_AutoSaveFile);
            game->Step(10, 0.1);
            // One time in four he tries to close the window, one in four he keeps his career, and
            // otherwise he takes the other.
            const int answer = Draw(4);
            if (answer == 0) {
                Press("Close");   // where there is one
                if (!Common::ViewManager::Instance().GetCurrentWindow()) {
                    Tell("puts it off");
                    return false;
                }
                Tell("is unsure, and ends the game");
                Restart();
                continue;
            }
            Press(answer == 1 ? "No" : "Yes");
            // One time in three he backs out at the next question. Nothing is struck off, and the
            // loop asks him again if the offer still stands.
            if (Draw(3) == 0) {
                Press("No");
                CloseAll();
                continue;
            }
            Press("Yes");
            if (answer == 1) {
                Tell(rt::Format("keeps it, not {0} at {1}", other, otherMatch).c_str());
                // When both are the same career, only the matches beyond the kept one are given
                // up: with 9 here and 12 offered, records of 12 come down to 9.
                GiveUp(other, here == other ? match : 0);
                HasSent(true);
                continue;
            }
            Press("Yes");
            Tell(rt::Format("takes {0} at {1}", other, otherMatch).c_str());
            // After a restore the career here is struck off only up to the match of the restored
            // copy. Restored at 8 and still at 8, it goes; won on to 10, it stays owed.
            if (!hasRestored)
                GiveUp(here, here == other ? otherMatch : 0);
            else if (Match(Here(), here) <= restoredAt[machine])
                Here().erase(here);   // he has read that he can restore that copy again
            // Set after the striking off, which would otherwise remove this entry when both are
            // the same career.
            Here()[other] = otherMatch;
            Restart();
        }
        return isAsked;
    }
    // Brings the career down to butFor in all three records, or removes it when that is 0. With
    // butFor at 9, records of 12, 9 and 4 become 9, 9 and 4.
    void GiveUp(int begun, int butFor) {
        for (Careers* careers : {&onServer, &onMachine[0], &onMachine[1]})
            if (int match = Match(*careers, begun); match > butFor) {
                careers->erase(begun);
                if (butFor > 0) (*careers)[begun] = butFor;
            }
    }

    std::mt19937 chance;
    const rt::TemporaryFolder folders;
    std::unique_ptr<OpenedGame> game;
    std::optional<TestWire> wire;
    int machine = 0, day = 0, restoredAt[2] = {};
    bool isServerOn = true;
    // What the walk itself expects of each machine and of the server, and what he has been shown.
    // Lost compares the two sides.
    Careers onMachine[2], onServer, shown;
};

TEST(CopyWalk, NoCareerGivesWayUnseen) {
    // With the flag at 0 the seed is 21; another --gtest_random_seed takes another walk.
    Walk walk(21 + unsigned(GTEST_FLAG_GET(random_seed)));
    // Six parts of twelve steps go on from one another, and the first failure stops them, so the
    // story printed ends where the career was lost.
    for (int part = 0; part < 6 && !HasFailure(); ++part) {
        walk.Play(12);
        EXPECT_EQ(walk.Lost(), "") << walk.story;
    }
}

}   // namespace
