/*
 * Follows a career through its copies: the one a player uploads to his account, the automatic one
 * on the server, and the one set aside on the disk when a copy replaces the career. TestWire
 * stands in for the server and can refuse, fall silent or give a prepared answer, while its store
 * shows what was really sent. The tests go through the windows or call SaveOnServer directly, then
 * start the game again on the same folder to see what has lasted. Throughout, no career may be
 * overwritten before the player has chosen.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <nlohmann/json.hpp>

#include "game/career/WindowID.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameData.h"
#include "game/match/WindowID.h"
#include "game/net/copies/SaveDumps.h"
#include "game/net/copies/SaveOnServer.h"
#include "game/net/link/ServerAddress.h"
#include "game/net/link/ServerLink.h"
#include "game/net/save/ABTestSave.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/web/Lookups.h"
#include "game/net/web/WebServices.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Files.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/core/LockStep.h"
#include "runtime/device/AppLife.h"
#include "runtime/device/Profile.h"
#include "runtime/scene/Frame.h"
#include "runtime/services/Phone.h"
#include "tests/game/OpenedGame.h"
#include "tests/game/net/SaveOnDisk.h"
#include "tools/common/wire/TestWire.h"

namespace {

namespace WindowID = Common::WindowID;
using testing::HasSubstr;

class Cloud : public testing::Test {
protected:
    // The start page is reached before the wire is set up. The name given here is what later tests
    // look for to see whether the career is still his.
    Cloud() {
        game.ReachStartPage();
        wire.emplace();
        PZ::GameData::SetHeroName("Ada Vell");
        PlayerSetting::SetNationality("Spain");
    }

    static Common::WindowBase* Newest() { return Common::ViewManager::Instance().GetCurrentWindow(); }
    void Open(const char* id, std::any parameter = {}) {
        ASSERT_TRUE(Common::ViewManager::Instance().OpenWindow(id, std::move(parameter)));
        game.Step(3, 0.25);
    }
    void Press(const std::string& button) {
        game.Click(Newest()->Name() + "/Sheet/" + button);
        // Gives the answer up to a second to arrive, but stops as soon as the game has ended,
        // since a restore closes it.
        for (int frame = 0; frame < 10 && !rt::AppLife::HasEnded(); ++frame) game.Step(1, 0.1);
    }
    std::string Words(const std::string& label = "Words") {
        return game.TextOf(Newest()->Name() + "/Sheet/" + label);
    }
    void SignIn() {
        Open(WindowID::Win_LoginSimple);
        Press("SignIn");
    }

    /// An earlier career, as a file.
    static std::string OlderCareer() {
        // Begins as a copy of the present save, so only what is set below differs: progress,
        // medals, name, date and flags. The flag "old_x" is there to see whether a foreign flag
        // gets through.
        Srv::AllSettings copy = PlayerSetting::setting();
        copy.mutable_syncdata()->set_progress(58);
        copy.mutable_syncdata()->set_medal(777);
        copy.mutable_syncdata()->set_hero_name("Bo Marsh");
        (*copy.mutable_localdata()->mutable_easyint())["last_login_date"] = 20251231;
        (*copy.mutable_localdata()->mutable_abtestnextstart())["max_scene_id"] = "5680";
        auto& flags = *copy.mutable_localdata()->mutable_abtest();
        flags = {};
        flags["max_scene_id"] = "5680";
        flags["old_x"] = "1";
        return SaveFile::Image(Record::Encode(copy));
    }
    /// Of the automatic copy.
    int ProgressOnServer() {
        // The record begins after the first 16 bytes of the stored content. Without a row the
        // expectation fails and the progress returned is 0.
        Srv::AllSettings copy;
        const auto row = wire->store.One("SELECT content FROM copies WHERE slot = 1");
        EXPECT_TRUE(row && Record::Parse(std::string_view(row->Text(0)).substr(16), copy));
        return copy.syncdata().progress();
    }
    static Srv::AllSettings OnDisk() {
        // Waits for the writing to end, so the file read is the newest save.
        PlayerSetting::FinishWriting();
        return SaveOnDisk();
    }
    // Damages both the main file and its backup, each with the last 11 characters of its own path,
    // such as "player2.dat". The content is known, so a test can recognise the damaged file
    // elsewhere.
    void LoseSave() {
        // Saving stops first, or the running game could write a sound save over the damage.
        PlayerSetting::StopSaving();
        rt::Settings::Flush();
        for (const std::string& path : {PlayerSetting::Paths().Main(), PlayerSetting::Paths().Backup()})
            ASSERT_TRUE(rt::Files::Write(path, path.substr(path.size() - 11)));
        StartAgain();
    }
    /// Until the game has looked at the server's copy, and sent what was due.
    void Upload() {
        SaveOnServer::SaveToExternal();
        game.Step(9);
    }
    // Begins the game anew on the same folder without a new process. The wire keeps its store, so
    // the server remembers what it was sent.
    void StartAgain() {
        rt::Frame::End();
        rt::LockStep::SetOn(true);
        rt::Folders::UseRoot(game.Folder());
        rt::Folders::SupplySave(rt::Folders::Persistent());
        wire->PlugIn();
        // Has to be added before Load(), which is where a save that can't be read makes the player
        // a new one.
        PlayerSetting::NewPlayer().Add(&SaveOnServer::SeekLostCareer);
        ASSERT_TRUE(PlayerSetting::Load());
    }

    OpenedGame game;
    // Declared after the game and therefore destroyed before it.
    std::optional<TestWire> wire;
};

// Takes the account through no copy, a failed upload, a good one and signing out and in again,
// then looks for secrets in the log and in the save.
TEST_F(Cloud, ACopyIsMadeOfTheSaveAsItIsNowAndOutlivesSigningOut) {
    Open(WindowID::Win_LoginSimple);
    game.Picture("cloud_signed_out");
    Press("SignIn");
    EXPECT_THAT(Words("Account/Date"), HasSubstr("----/--/--"));
    Press("Restore");
    EXPECT_THAT(Words(), HasSubstr("no copy"));
    Press("Yes");

    Press("Upload");
    game.Picture("cloud_first_upload");
    // The first attempt meets a server that refuses; the same window must then allow a second.
    wire->Refuse();
    Press("Yes");
    EXPECT_THAT(Words(), HasSubstr("could not be saved"));
    Press("Yes");
    wire->Refuse(false);
    // A plain Click(), as Press() would step the game and could finish the upload before the
    // medals change. The copy must hold the 4321 set on the next line.
    game.Click(Newest()->Name() + "/Sheet/Yes");
    GameProgress::SetMedal(4321);   // not on the disk yet
    game.Step(10);
    EXPECT_THAT(Words(), HasSubstr("copy is saved"));
    Press("Yes");
    EXPECT_THAT(Words("Account/Date"), HasSubstr("2026/06/01"));
    game.Picture("cloud_signed_in");

    // Read while signed in, to be looked for in the log and the save afterwards.
    const std::string token = rt::SocialLogin::Token();
    Press("Account/SignOut");
    EXPECT_FALSE(SaveOnServer::LoadFromOL());
    Press("SignIn");
    ASSERT_TRUE(SaveOnServer::LoadFromOL());
    EXPECT_EQ(PlayerSetting::settingOL().syncdata().medal(), 4321);
    for (const std::string& secret : {token, rt::Profile::DeviceId()}) {
        EXPECT_EQ(game.Log().Count(secret), 0);
        EXPECT_THAT(Record::Encode(OnDisk()), testing::Not(HasSubstr(secret)));
    }
}

// The career comes from the copy, but the experiments stay those of this device. Between the
// restore and the end of the game nothing may be written over the restored file.
TEST_F(Cloud, ARestoredCopyGetsThisDevicesFlagsAndNothingIsSavedOverIt) {
    ABTestSave::SetString("max_scene_id", "59");
    ABTestSave::SetString("ball_avatar", "false");
    // Waits for the next start, so it must not yet replace the "false" in the restored save.
    ABTestSave::SetABForNextStart("ball_avatar", "true");
    rt::Settings::SetInt("music", 0);
    rt::Settings::SetInt("last_chest_level", 3);
    wire->Override("/cloud/load", server::WebAnswer{200, OlderCareer()});
    SignIn();
    Press("Restore");
    game.Picture("cloud_restore");
    EXPECT_EQ(Words("Backup/Date"), "2025/12/31");
    // Leaving the question is no consent, so the game goes on.
    Press("Close");
    ASSERT_FALSE(rt::AppLife::HasEnded()) << "not confirmed";

    Press("Restore");
    Press("Yes");
    game.Picture("cloud_restored");
    // A change made after the file was restored. If it were saved on the way out, the medals below
    // would be 5 and not 777.
    GameProgress::SetMedal(5);
    Press("Yes");

    ASSERT_TRUE(rt::AppLife::HasEnded());
    const Srv::AllSettings restored = OnDisk();
    const auto& flags = restored.localdata().abtest();
    EXPECT_EQ(flags.at("max_scene_id"), "59");
    EXPECT_EQ(flags.at("ball_avatar"), "false");
    EXPECT_EQ(flags.size(), PZ::ABTest::abItems.size() + 1);
    EXPECT_EQ(restored.syncdata().medal(), 777);
    StartAgain();
    // Settings that belong to a career go with it, and those of the device, such as the music,
    // stay.
    EXPECT_FALSE(rt::Settings::Has("last_chest_level")) << "the other career's";
    EXPECT_TRUE(rt::Settings::Has("music"));
    EXPECT_EQ(GameProgress::RawProgress(), 58);
    EXPECT_FALSE(ABTestSave::HasKey("old_x"));
    EXPECT_EQ(ABTestSave::GetString("max_scene_id"), "59");
}

// Lets the restore fail at either of its two files, the career set aside and the main save. Each
// time the game must say so, lose no settings and go on saving.
TEST_F(Cloud, ACopyThatCannotBeWrittenLeavesTheCareerAndTheGameRunning) {
    rt::Settings::SetInt("music", 0);
    wire->Override("/cloud/load", server::WebAnswer{200, OlderCareer()});
    SignIn();
    game.ExpectError("SafeWriteFile failed");
    for (const std::string& file : {PlayerSetting::Paths().ReplacedCareer(), PlayerSetting::Paths().Main()}) {
        SCOPED_TRACE(file);
        Press("Restore");
        Press("Yes");
        // Whatever is still to be written is written now, so the obstacle below meets the restore
        // and not an ordinary save.
        PlayerSetting::Save();
        PlayerSetting::FinishWriting();
        // A folder with something in it takes the place of the unfinished file, so that file can't
        // be created.
        const std::string obstacle = rt::Files::Unfinished(file);
        std::filesystem::create_directories(obstacle + "/full");
        Press("Yes");

        EXPECT_THAT(Words(), HasSubstr("could not be restored"));
        EXPECT_FALSE(rt::AppLife::HasEnded());
        EXPECT_TRUE(rt::Settings::Has("music"));
        std::filesystem::remove_all(obstacle);
        Press("Yes");
        // Changes the medals by 9 and finds them on the disk, which shows that saving has resumed
        // after the failure.
        GameProgress::SetMedal(GameProgress::Medal() + 9);
        game.Step(3, 0.5);
        EXPECT_EQ(OnDisk().syncdata().medal(), GameProgress::Medal());
    }
    rt::AppLife::Quit();
    game.Step();
    EXPECT_EQ(OnDisk().syncdata().hero_name(), "Ada Vell");
}

// At the last page the copy is chosen but not yet taken. Each of the four ways out must lead back
// to the account window, and the final quit must save the old career.
TEST_F(Cloud, WhoLeavesTheLastPageOfARestoreKeepsHisCareer) {
    wire->Override("/cloud/load", server::WebAnswer{200, OlderCareer()});
    SignIn();
    const rt::Vec2 besideThePage{540, 20};
    const std::function<void()> waysOut[] = {
        [&] { Press("Close"); }, [&] { game.PressBack(); }, [&] { game.Tap(besideThePage); },
        [&] { game.Click(Newest()->Name() + "/Sheet/Close"); }};   // the last still moves away
    for (const auto& leave : waysOut) {
        // Lets the page that is moving away settle before the next round begins.
        game.Step(5, 0.2);
        Press("Restore");
        Press("Yes");
        ASSERT_THAT(Words(), HasSubstr("Close the game"));
        leave();
        EXPECT_EQ(Newest()->WindowId, WindowID::Win_LoginSimple);
    }
    rt::AppLife::Quit();
    game.Step();
    EXPECT_EQ(OnDisk().syncdata().hero_name(), "Ada Vell");
}

// After a restore the old career waits on the disk for an answer. The first pass takes it back and
// must find it complete; the second keeps the copy and must lose the old one for good.
TEST_F(Cloud, WhoHasRestoredACopyGetsHisCareerBackWholeOrGoesOnWithTheCopy) {
    // Parsed, so that two careers are compared by their values and not by the layout of the text.
    const auto career = [] {
        return nlohmann::json::parse(SaveDumps::DumpToString(SaveDumps::DumpType::DumpSyncData));
    };
    const auto restore = [&] {
        ASSERT_TRUE(SaveOnServer::LoadFromOL() && SaveOnServer::SaveOLToFile());
        StartAgain();
        ASSERT_EQ(PlayerSetting::HeroName(), "Bo Marsh");
    };
    GameProgress::SetProgress(40);
    Upload();
    ASSERT_TRUE(rt::Files::Write(PlayerSetting::pathbackupOL(), OlderCareer()));
    // Changed after the upload, so the server doesn't have these medals or hits. Only the career
    // set aside on the disk can bring them back.
    GameProgress::SetMedal(4321);
    EasySave::SetInt("crossbar_hits", 3);
    const nlohmann::json played = career();
    for (const bool goesBack : {true, false}) {
        restore();
        // As long as he has not answered, the upload must not replace the 40 on the server with
        // the 58 of the copy.
        Upload();
        EXPECT_EQ(ProgressOnServer(), 40);
        ASSERT_TRUE(SaveOnServer::LoadFromOL());
        EXPECT_FALSE(SaveOnServer::SaveOLToFile()) << "he has not answered yet";
        ASSERT_TRUE(SaveOnServer::HasOlderCopyToOffer());

        // The two answers: take back the career set aside, or drop it and go on with the copy.
        if (goesBack)
            ASSERT_TRUE(SaveOnServer::SaveExternalToFile());
        else
            SaveOnServer::SettleOlderCopy();
        game.Step(9);
        EXPECT_EQ(ProgressOnServer(), goesBack ? 40 : 58) << "the server hears of his answer at once";
        PlayerSetting::SaveBeforeLeaving();
        if (goesBack) {   // the main file is damaged before the next start has read it
            const std::string main = PlayerSetting::Paths().Main();
            const std::string career = rt::Files::Read(main).value();
            ASSERT_TRUE(rt::Files::Write(main, "damaged"));
            StartAgain();
            EXPECT_TRUE(SaveOnServer::HasOlderCopyToOffer());
            // The game just started must not save over the file that is put back on the next line.
            PlayerSetting::StopSaving();
            ASSERT_TRUE(rt::Files::Write(main, career));
        }
        StartAgain();
        EXPECT_FALSE(SaveOnServer::HasOlderCopyToOffer());
        // Only after going back is the career the same as before. The hits are checked apart, as
        // they are kept outside the dump compared here.
        EXPECT_EQ(career() == played, goesBack) << career();
        EXPECT_EQ(EasySave::GetInt("crossbar_hits", 0), goesBack ? 3 : 0);
    }
}

// Three careers exist: 40 on the server, 58 as the copy in use and 42 set aside. With the save and
// its backup gone, the one set aside goes on without a question.
TEST_F(Cloud, WhenBothSavesAreDamagedTheCareerThatACopyHasReplacedGoesOn) {
    GameProgress::SetProgress(40);
    SaveOnServer::SaveToExternal();
    game.Step(5);
    GameProgress::SetProgress(42);
    ASSERT_TRUE(rt::Files::Write(PlayerSetting::pathbackupOL(), OlderCareer()));
    ASSERT_TRUE(SaveOnServer::LoadFromOL() && SaveOnServer::SaveOLToFile());
    StartAgain();
    // The career set aside serves once: the first loss brings back 42, the second finds nothing
    // and begins at 1.
    for (int start = 0; start < 2; ++start) {
        LoseSave();
        EXPECT_EQ(GameProgress::Progress(), start == 0 ? 42 : 1);
        EXPECT_FALSE(SaveOnServer::HasOlderCopyToOffer());
    }
}

TEST_F(Cloud, ARestoreThatFailsAsksNothingLater) {
    // The mark says that a career waits, though none was set aside. A failed restore must not
    // leave it to raise a question at the next start.
    EasySave::SetInt("replaced_career", 1);   // killed between an answer's two steps
    PlayerSetting::SaveBeforeLeaving();
    StartAgain();
    ASSERT_TRUE(rt::Files::Write(PlayerSetting::pathbackupOL(), OlderCareer()));
    const std::string obstacle = rt::Files::Unfinished(PlayerSetting::Paths().Main());
    std::filesystem::create_directories(obstacle + "/full");
    game.ExpectError("SafeWriteFile failed");
    ASSERT_TRUE(SaveOnServer::LoadFromOL());
    EXPECT_FALSE(SaveOnServer::SaveOLToFile());
    std::filesystem::remove_all(obstacle);
    StartAgain();
    EXPECT_FALSE(SaveOnServer::HasOlderCopyToOffer());
}

// Two careers can lie beside the save without a mark in it. They are offered one after the other,
// and no restore may push out one that is still waiting.
TEST_F(Cloud, ACareerThatNoSaveAsksAboutIsOfferedToWhoHasLostOneAfterWhatWaitsAlready) {
    const SaveFile::Paths paths = PlayerSetting::Paths();
    Upload();
    // Both files hold the very career being played, so there is nothing to offer.
    for (const std::string& file : {paths.ReplacedCareer(), paths.AutomaticCopy()})
        ASSERT_TRUE(rt::Files::Write(file, SaveFile::Image(Record::Encode(PlayerSetting::setting()))));
    StartAgain();
    EXPECT_FALSE(SaveOnServer::HasOlderCopyToOffer()) << "it is his own";

    // Puts 30 into the automatic copy and 40 into the career set aside.
    for (const int match : {30, 40}) {
        GameProgress::SetProgress(match);
        ASSERT_TRUE(rt::Files::Write(match == 30 ? paths.AutomaticCopy() : paths.ReplacedCareer(),
                                     SaveFile::Image(Record::Encode(PlayerSetting::setting()))));
    }
    GameProgress::SetProgress(1);   // an earlier build began anew beside them
    for (const int match : {30, 40}) {
        PlayerSetting::SaveBeforeLeaving();
        StartAgain();
        Upload();   // the server's copy doesn't take its place: it lies nowhere else
        ASSERT_TRUE(SaveOnServer::HasOlderCopyToOffer());
        EXPECT_EQ(PlayerSetting::settingExternal().syncdata().progress(), match);
        SaveOnServer::SettleOlderCopy();
        ASSERT_TRUE(rt::Files::Write(PlayerSetting::pathbackupOL(), OlderCareer()));
        // After the first answer the 40 still waits, so a restore is refused; after the second
        // nothing waits and it goes through.
        EXPECT_EQ(SaveOnServer::LoadFromOL() && SaveOnServer::SaveOLToFile(), match == 40);
    }
}

TEST_F(Cloud, TheQuestionAfterARestoreTellsTheDayOfTheCopyNotOfTheStart) {
    for (const std::string& file : {PlayerSetting::pathbackupOL(), PlayerSetting::Paths().ReplacedCareer()})
        ASSERT_TRUE(rt::Files::Write(file, OlderCareer()));
    EasySave::SetInt("replaced_career", 1);
    // The login date in the running save is today's. The window must take the day from the file
    // set aside, where it is 20251231.
    EasySave::SetInt("last_login_date", PlayerSetting::GetCurrentDate());
    Open(WindowID::Win_AutoSaveFile);
    EXPECT_EQ(Words("Current/Date"), "2025/12/31");
}

TEST_F(Cloud, TheAccountHasTheNewestCopyOrTheLastThatCame) {
    // Opens the window afresh each time, as that is when the account's copy is looked up.
    const auto dateAfterOpening = [&] {
        Open(WindowID::Win_LoginSimple);
        const std::string date = Words("Account/Date");
        Press("Close");
        return date;
    };
    SignIn();
    Press("Close");
    wire->Override("/cloud/load", server::WebAnswer{200, OlderCareer()});   // from another machine
    EXPECT_THAT(dateAfterOpening(), HasSubstr("2025/12/31"));
    // With the server off, the date of the copy that came last stays in place.
    wire->Refuse();
    EXPECT_THAT(dateAfterOpening(), HasSubstr("2025/12/31"));

    Open(WindowID::Win_LoginSimple);
    Press("Account/SignOut");
    EXPECT_FALSE(SaveOnServer::LoadFromOL());
}

TEST_F(Cloud, ACutOrForeignCopyIsNone) {
    SignIn();
    const std::string sound = OlderCareer();
    // In turn: a copy short of its last byte, a page from a network's login, a file with nothing
    // in it, and a well-formed file whose content is no record.
    for (const std::string& file :
         {sound.substr(0, sound.size() - 1), std::string("<html>Log in to this network</html>"),
          SaveFile::Image(""), SaveFile::Image("\xff\xff")}) {
        wire->Override("/cloud/load", server::WebAnswer{200, file});
        // Signs out and in again so that the next file is fetched.
        Press("Account/SignOut");
        Press("SignIn");
        Press("Restore");
        EXPECT_THAT(Words(), HasSubstr("no copy"));
        Press("Yes");
    }
}

TEST_F(Cloud, EveryFailedSignInEndsItsWaitAndTheNextOneWorks) {
    // The window is closed while the download still hangs. The answer that comes late must not
    // disturb the rounds that follow.
    wire->Silence(5);
    SignIn();
    Press("Close");   // in the middle of the download
    game.Step(5, 1);
    // The first two names are also the paths that are overridden, so the loop can lift the fault
    // by its name.
    const std::pair<const char*, std::function<void()>> faults[] = {
        {"/cloud/load", [&] { wire->Override("/cloud/load", server::WebAnswer{503}); }},
        {"/cloud/profile",
         [&] {
             wire->Override("/cloud/profile", server::WebAnswer{200, "[1, {"});
         }},
        {"down", [&] { wire->Refuse(); }},
        {"silent", [&] { wire->Silence(32); }},
    };
    for (const auto& [what, begin] : faults) {
        SCOPED_TRACE(what);
        // Forgets the profile and the finished download, or the next round would have no reason to
        // ask the server.
        Lookups::Profile() = {};
        SaveOnServer::DownloadedBackup() = false;
        begin();
        Open(WindowID::Win_LoginSimple);
        // Lasts 33 seconds, longer than the silence of 32, so the wait has to have ended by then
        // in each case.
        game.Step(33, 1);
        EXPECT_THAT(Words(), HasSubstr("did not work"));
        Press("Yes");

        wire->Override(what, std::nullopt);
        wire->Refuse(false);
        Press("SignIn");
        EXPECT_EQ(Words("Account/Name"), "This computer");
        Press("Close");
    }
}

// The kept token is tried when the window opens. A refusal leaves him signed out but must keep the
// token, as the second opening signs in with it.
TEST_F(Cloud, ARefreshTokenSignsInByItselfAndItsCopyCanBeDeleted) {
    const auto isSignedIn = [&] { return Newest()->Owner().Find("Sheet/Account")->IsActive(); };
    const auto serversCopies = [&] { return wire->store.All("SELECT 1 FROM copies").size(); };
    const std::string token(32, 'e');
    rt::ProtectedStore::Set(Common::Util::RefreshTokenKey, token);
    wire->Override("/cloud/refresh-ios", server::WebAnswer{200, R"({"msg":"expired"})"});
    Open(WindowID::Win_LoginSimple);
    EXPECT_FALSE(isSignedIn());
    Press("Close");

    wire->Override("/cloud/refresh-ios", std::nullopt);
    Open(WindowID::Win_LoginSimple);
    game.Step(3);
    ASSERT_TRUE(isSignedIn());
    // Uploads and confirms, then asks to delete and declines, so one copy is left.
    for (const char* button : {"Upload", "Yes", "Yes", "Delete", "No"}) Press(button);
    EXPECT_EQ(serversCopies(), 1u);
    EXPECT_THAT(Record::Encode(OnDisk()), testing::Not(HasSubstr(token)));

    for (const char* button : {"Delete", "Yes"}) Press(button);
    EXPECT_EQ(serversCopies(), 0u);
    EXPECT_THAT(Words("Account/Date"), HasSubstr("----/--/--"));
    Press("Account/SignOut");
    // Signing out also removes the token, so the next opening can't sign in by itself.
    EXPECT_EQ(rt::ProtectedStore::Get(Common::Util::RefreshTokenKey), "");
}

// At 40 the older career is given up, at 41 it is restored. The second must be offered although
// the first was declined, because it has come further.
TEST_F(Cloud, WhatHeGivesUpIsNotOfferedAgainButMoreOfItIs) {
    for (const int match : {40, 41}) {
        const bool restores = match == 41;
        GameProgress::SetProgress(match);
        Upload();
        // Falls back to match 2, so that the copy just uploaded is the one that is further on.
        GameProgress::SetProgress(2);
        SaveOnServer::SeekOlderCopy();
        game.Step(2);
        ASSERT_TRUE(SaveOnServer::HasOlderCopyToOffer());
        Open(WindowID::Win_AutoSaveFile);
        game.Picture("cloud_automatic");
        game.PressBack();
        game.Tap({540, 20});   // beside it
        ASSERT_EQ(Newest()->WindowId, WindowID::Win_AutoSaveFile) << "it cannot be left without a choice";
        // Begins with the answer he doesn't want, takes it back at the second question and then
        // chooses the other. Only the final "Yes" may count.
        Press(restores ? "No" : "Yes");
        Press("No");   // he thinks again
        Press(restores ? "Yes" : "No");
        game.Picture("cloud_automatic_sure");
        Press("Yes");
        EXPECT_EQ(SaveOnServer::HasOlderCopyToOffer(), restores);   // a game killed now offers it again
        if (restores) Press("Yes");

        EXPECT_EQ(rt::AppLife::HasEnded(), restores);
        // The window is asked for only if the game still runs; after giving up, none may be left.
        EXPECT_EQ(restores ? nullptr : Newest(), nullptr);
        EXPECT_EQ(OnDisk().syncdata().progress(), restores ? 41 : 2);
        EXPECT_EQ(ProgressOnServer(), restores ? 41 : 2) << "also below the first match that is sent";
    }
    StartAgain();
    EXPECT_FALSE(SaveOnServer::LoadFromExternal());
}

// The choice has to be on the disk before the last button, since he may close the game in some
// other way. A full disk is tried first and must leave the question open for a second attempt.
TEST_F(Cloud, WhoClosesTheGameHimselfFindsTheCareerThatHeHasChosen) {
    GameProgress::SetProgress(40);
    Upload();
    GameProgress::SetProgress(2);
    SaveOnServer::SeekOlderCopy();
    game.Step(2);
    ASSERT_TRUE(SaveOnServer::HasOlderCopyToOffer());
    Open(WindowID::Win_AutoSaveFile);
    const std::string obstacle = rt::Files::Unfinished(PlayerSetting::Paths().Main());
    for (const bool isDiskFull : {true, false}) {
        // One "Yes" for the choice and one for being sure.
        for (int question = 0; question < 2; ++question) Press("Yes");
        EXPECT_THAT(Words(), HasSubstr("closes now"));
        if (!isDiskFull) break;
        std::filesystem::create_directories(obstacle + "/full");
        game.ExpectError("SafeWriteFile failed");
        Press("Yes");
        EXPECT_THAT(Words(), HasSubstr("could not be restored"));
        std::filesystem::remove_all(obstacle);
        Press("Yes");
    }

    rt::AppLife::Quit();
    game.Step();
    EXPECT_EQ(OnDisk().syncdata().progress(), 40);
}

// A new career grown from a damaged save must not replace the copy of the lost one on the server
// until the player has answered.
TEST_F(Cloud, ALostCareersCopyIsReplacedOnlyWhenThePlayerHasChosen) {
    GameProgress::SetProgress(40);
    Upload();
    // One setting that belongs to the career and two that belong to the device, to see which
    // outlast the loss.
    rt::Settings::SetInt("popped_match_info", 40);
    rt::Settings::SetInt("music", 0);
    rt::Settings::SetString("web_host", "https://club.invalid");
    LoseSave();

    EXPECT_FALSE(rt::Settings::Has("popped_match_info"));   // or the map would take him for an old player
    EXPECT_EQ(rt::Settings::GetInt("music", 1), 0);
    EXPECT_EQ(rt::Settings::GetString("web_host"), "https://club.invalid");
    // The damaged file is kept under a name of its own, and the save remembers it.
    EXPECT_THAT(EasySave::GetString(PlayerSetting::DamagedSaveKey, ""), testing::EndsWith("player2.dat.bad"));
    // A failed look tells nothing about what the server has, so nothing may be sent on the
    // strength of it.
    wire->Override("/auto/load", server::WebAnswer{429});   // it would take what comes after the look
    Upload();
    EXPECT_EQ(ProgressOnServer(), 40);
    wire->Override("/auto/load", std::nullopt);
    GameProgress::SetProgress(5);
    Upload();
    EXPECT_EQ(ProgressOnServer(), 40);
    wire->Override("/auto/load", server::WebAnswer{404});
    Upload();
    wire->Override("/auto/load", std::nullopt);
    ASSERT_TRUE(SaveOnServer::HasOlderCopyToOffer()) << "it is here, whatever the server has lost";

    // He answers while the server is off. The answer must be remembered, so that the next upload
    // replaces the 40 with 5.
    wire->Refuse();
    SaveOnServer::SettleOlderCopy();
    game.Step(9);
    wire->Refuse(false);
    Upload();
    EXPECT_EQ(ProgressOnServer(), 5);
}

TEST_F(Cloud, EachServerAndEachIdHaveACopyOfTheirOwn) {
    // Plays a match as a given device on one of two servers, uploads, and tells whether an older
    // career is then offered.
    const auto playOn = [&](char who, bool isOnAFriends, int match) {
        rt::ProtectedStore::Set("device_id", std::string(32, who));
        ServerAddress::Use({.host = "wire.invalid", .pin = isOnAFriends ? "f" : "", .isNamed = isOnAFriends});
        GameProgress::SetProgress(match);
        Upload();
        return SaveOnServer::HasOlderCopyToOffer();
    };
    EXPECT_FALSE(playOn('a', true, 40));
    LoseSave();
    // The career of 40 lies with the friend's server under the id 'a'. Another server or another
    // id doesn't find it; only both together do, at match 7.
    EXPECT_FALSE(playOn('a', false, 5));
    EXPECT_FALSE(playOn('b', true, 6)) << "on the new machine he is somebody else";
    EXPECT_TRUE(playOn('a', true, 7)) << "until he has brought his id along";
    EXPECT_EQ(PlayerSetting::settingExternal().syncdata().progress(), 40);
    SaveOnServer::SettleOlderCopy();
    EXPECT_FALSE(playOn('a', true, 8));
}

TEST_F(Cloud, OnlyAnotherCareerOrMoreOfHisOwnIsOffered) {
    // The day the career was begun tells one career from another; the match tells how far it has
    // come.
    const auto isOffered = [this](int match, int begun) {
        GameProgress::SetProgress(match);
        EasySave::SetInt("install_date", begun);
        Upload();
        return SaveOnServer::HasOlderCopyToOffer();
    };
    EXPECT_FALSE(isOffered(26, 20260601));
    PlayerSetting::SetHeroName("Bo Marsh");
    EXPECT_FALSE(isOffered(26, 20260601)) << "one may change his name";
    EXPECT_FALSE(isOffered(27, 20260601));
    // Another first day means another career, so it is offered even though 28 is further than the
    // 27 on the server, and the 27 stays there.
    EXPECT_TRUE(isOffered(28, 20260602));
    // The same career again, but the server's 27 is more than 26.
    EXPECT_TRUE(isOffered(26, 20260601)) << "another machine has played on";

    // At 201 on both sides the match can't decide, and the days of login do: the server has 90 and
    // this save only 30.
    EasySave::SetInt("daily_login_count", 90);
    EXPECT_FALSE(isOffered(201, 20260601));
    EasySave::SetInt("daily_login_count", 30);
    EXPECT_TRUE(isOffered(201, 20260601)) << "behind the last match he has played for months";
}

TEST_F(Cloud, AServerLearnsTheCareerWithEachLogin) {
    // Forces a new login and gives it 3 seconds, then reads the level the server has stored.
    const auto levelThere = [this] {
        ServerLink::ForceReconnect();
        game.Step(30, 0.1);
        return wire->store.One("SELECT level FROM accounts")->Int(0);
    };
    PZ::ABTest::SetRemoteValue("save_upload", "5;1");
    GameProgress::SetProgress(2);
    EXPECT_EQ(levelThere(), 1);
    GameProgress::SetProgress(33);
    EXPECT_EQ(levelThere(), 33);
    GameProgress::SetProgress(34);   // the server was off when he won
    EXPECT_EQ(levelThere(), 34);
}

TEST_F(Cloud, TheMapsMarkIsNeverAheadOfTheSave) {
    // A mark of 12 is ahead of a save at 9 and is set back to 8, one before the saved match. A
    // mark of 9 agrees with the save and stays.
    for (const int mark : {12, 9}) {
        GameProgress::SetProgress(9);
        PlayerSetting::Save();
        rt::Settings::SetInt("popped_match_info", mark);
        rt::Settings::Flush();
        StartAgain();
        EXPECT_EQ(rt::Settings::GetInt("popped_match_info"), mark == 9 ? 9 : 8);
    }
}

TEST_F(Cloud, ADamagedSaveReachesTheServer) {
    PlayerSetting::Save();
    LoseSave();
    game.Step(12, 1);
    // The content is what LoseSave() wrote into the file, so the damaged bytes were sent as they
    // are.
    EXPECT_EQ(wire->store.One("SELECT content FROM copies").value().Text(0), "player2.dat");
}

TEST_F(Cloud, TimeComesFromTheServerOrTheDeviceAndThePlaceFromTheServerAlone) {
    const int64_t here = rt::Clock::UtcSeconds();
    const auto time = [&] {
        // Collects each answer, so ElementsAre also fails if the callback comes twice or not at
        // all.
        std::vector<int64_t> told;
        Common::Util::TryGetTime({nullptr, [&](std::chrono::sys_seconds second) {
                                      told.push_back(second.time_since_epoch().count());
                                  }});
        game.Step(3);
        return told;
    };
    // Only the first reply is a usable time. Nothing, a word, a negative number and one far too
    // large fall back to the time of the device.
    const std::pair<std::string, int64_t> times[] = {
        {"1780000000", 1780000000}, {"", here}, {"soon", here}, {"-5", here}, {"99999999999999", here}};
    for (const auto& [reply, expected] : times) {
        wire->Override("/time", server::WebAnswer{200, reply});
        EXPECT_THAT(time(), testing::ElementsAre(expected)) << reply;
    }
    wire->Refuse();   // a friend's server that is off
    EXPECT_THAT(time(), testing::ElementsAre(here));
    wire->Refuse(false);

    const auto askAt = [&](int progress, bool isEndOfMatch, const std::string& place) {
        GameProgress::SetProgress(progress);
        wire->Override("/geoip", server::WebAnswer{200, place});
        Lookups::RequestCityInfo(isEndOfMatch);
        game.Step(3);
        return Lookups::cityInfo();
    };
    // The latitude is a number and the longitude a string; both forms are accepted, and both come
    // back as text.
    const std::string whole = R"({"country":"Spain","city":"Nowhere","latitude":40.5,"longitude":"-3"})";
    // Not the end of a match, so nothing is asked although a complete answer is ready. The next
    // two are asked for but lack the latitude or are no object, and no part of them is kept.
    EXPECT_THAT(askAt(35, false, whole), testing::IsEmpty());
    EXPECT_THAT(askAt(35, true, R"({"country":"Spain","city":"Nowhere","longitude":1})"), testing::IsEmpty());
    EXPECT_THAT(askAt(35, true, "[\"country\"]"), testing::IsEmpty());
    EXPECT_THAT(askAt(35, true, whole), testing::ElementsAre("Spain", "Nowhere", "40.5", "-3"));
    EXPECT_TRUE(EasySave::HasString("ip_club"));
}

TEST(NetworkTime, IsAskedForUntilThereIsANetwork) {
    OpenedGame game;
    rt::Profile::Current().network = rt::Profile::Network::None;
    // Two minutes of game time without a network, then 62 seconds with one, in which the time has
    // to be asked for again without any call from here.
    game.Step(600, 0.2);
    EXPECT_EQ(PZ::Utils::NetworkTime(), PZ::Utils::sys_seconds());
    rt::Profile::Current().network = rt::Profile::Network::Local;
    game.Step(310, 0.2);
    EXPECT_NE(PZ::Utils::NetworkTime(), PZ::Utils::sys_seconds());
}

TEST_F(Cloud, ADumpMovesTheCareer) {
    using Type = SaveDumps::DumpType;
    const std::string before = SaveDumps::DumpToString(Type::DumpAll);
    // The first scene of season 3. Loaded alone as progress, it still leaves the career in season
    // 2, as no transfer has been made.
    const int opener = PZ::GameData::GetScenesBySeason(3).front()->Id;
    game.ExpectError("the dump cannot be read");

    EXPECT_FALSE(SaveDumps::LoadDump("{}", Type::DumpABtest));
    // Text that breaks off in the middle must leave the career at match 2.
    EXPECT_TRUE(SaveDumps::LoadDump("{\"progress\": ", Type::DumpSyncData));
    EXPECT_EQ(GameProgress::Progress(), 2);
    SaveDumps::LoadDump(rt::Format("{{\"progress\": {0}}}", opener), Type::DumpSyncData);
    EXPECT_EQ(OnDisk().syncdata().season_id(), 2);
    // The dump taken at the start brings the whole career back, with the name.
    SaveDumps::LoadDump(before, Type::DumpAll);
    EXPECT_EQ(OnDisk().syncdata().hero_name(), "Ada Vell");
}

}   // namespace
