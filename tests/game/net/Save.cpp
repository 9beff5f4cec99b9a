/*
 * Starts the game several times over one folder and checks what each start makes of the files it
 * finds there. Only the disk carries anything from one start to the next: a test changes values
 * through `GameProgress` and its neighbours, has `PlayerSetting` write them, damages or replaces
 * the files by hand, and calls `Start()` again. The main file is `player2.dat` and its backup
 * `player.dat`. Further tests cover writes that fail or hang, saves of earlier versions, and a
 * copy that comes from the server.
 */
#include <gtest/gtest.h>

#include <sys/stat.h>

#include <filesystem>
#include <fstream>
#include <semaphore>
#include <thread>

#include "game/net/copies/SaveOnServer.h"
#include "game/net/link/ServerLink.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/Record.h"
#include "game/protocol/message.pb.h"
#include "runtime/assets/Files.h"
#include "runtime/assets/TemporaryFolder.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Text.h"
#include "runtime/device/Profile.h"
#include "runtime/scene/Frame.h"
#include "tests/TestGame.h"
#include "tests/game/net/FullDisk.h"
#include "tests/game/net/SaveOnDisk.h"

namespace {

namespace fs = std::filesystem;

/// One player over several starts of the game.
class Save : public testing::Test {
protected:
    // The old game goes before the new one is made, so that two never live at once. Version,
    // folder and the handler for new players are set before `Load()`, which already uses them. The
    // result is that of `Load()`: false if the save cannot be opened or another copy holds the
    // folder.
    bool Start(const std::string& version = "2.6.0") {
        game.reset();
        game = std::make_unique<TestGame>();
        rt::Profile::Current().appVersion = version;
        rt::Folders::SupplySave(folder);
        PlayerSetting::NewPlayer().Add(&SaveOnServer::SeekLostCareer);
        return PlayerSetting::Load();
    }
    std::string Path(const std::string& name) const { return folder + "/" + name; }
    // A missing file reads as "none" and an empty one as "", so that tests can tell the two apart
    // in a plain comparison.
    std::string Content(const std::string& name) const {
        return rt::Files::Read(Path(name)).value_or("none");
    }
    // The stream is a temporary and closes at the end of the statement, so a `Start()` right after
    // it reads the whole content.
    void Write(const std::string& name, const std::string& content) const {
        std::ofstream(Path(name), std::ios::binary) << content;
    }
    /// A save made by hand, as if by an earlier version.
    void WriteSave(const Srv::AllSettings& save) const {
        // `Image()` puts the digest before the record. Without it the file would count as damaged
        // and the test would see a new player.
        Write("player2.dat", SaveFile::Image(Record::Encode(save)));
    }

    // The order matters: `folder` refers into `own`, and `game`, declared last, is destroyed
    // first, while its folder still exists.
    const rt::TemporaryFolder own;
    const std::string& folder = own.path;
    std::unique_ptr<TestGame> game;
};

TEST_F(Save, ANewPlayerIsThereAgainAfterARestart) {
    ASSERT_TRUE(Start());
    EXPECT_EQ(GameProgress::Medal(), 250);
    EXPECT_EQ(GameProgress::Progress(), 1);
    EXPECT_EQ(LocalIntSave::GetInt(Srv::energy), 1000);
    EXPECT_EQ(VersionData::InstallVersion(), "2.6.0");
    EXPECT_EQ(EasySave::GetInt("install_date", 0), 20260601);

    GameProgress::SetMedal(300);
    PlayerSetting::SaveBeforeLeaving();

    ASSERT_TRUE(Start());
    EXPECT_EQ(GameProgress::Medal(), 300);
    // Leaving brings main file and backup to the same content, on which the damage tests below
    // rely.
    EXPECT_EQ(Content("player2.dat"), Content("player.dat"));
    EXPECT_FALSE(fs::exists(Path("player2.dat.tmp")));
}

TEST_F(Save, TheLastChangeIsOnTheDiskWhenTheGameIsLeftOrEnds) {
    ASSERT_TRUE(Start());
    game->Add<PlayerSetting>();
    int medals = 300;
    // The plus turns the lambda into a function pointer, so that both entries of the list have one
    // type.
    for (const auto leave : {+[] { rt::Frame::Pause(true); }, &rt::Frame::Quit}) {
        // Each way out gets a number of its own, 301 and then 302, so that the file of the first
        // cannot pass for that of the second.
        GameProgress::SetMedal(++medals);
        leave();
        EXPECT_EQ(SaveOnDisk(Path("player2.dat")).syncdata().medal(), medals);
    }
}

TEST_F(Save, TheFirstWholeFileIsLoaded) {
    const auto cut = [](std::string content) { return content.substr(0, content.size() / 2); };
    const auto flip = [](std::string content) { return content.back() ^= 1, content; };
    // The loop below takes this word, which `Content()` gives for a missing file, as the order to
    // delete the file.
    const auto lose = [](const std::string&) { return std::string("none"); };
    const auto keep = [](std::string content) { return content; };
    const auto empty = [](const std::string&) { return std::string(); };
    // A whole digest over something that is no record
    const auto other = [](const std::string&) { return SaveFile::Image("\x08"); };
    // 300 medals mean that the career was found in one of the two files, 250 that a new player
    // began. `isKept` tells whether the damaged main file is expected beside the new one.
    struct Case {
        const char* what;
        std::function<std::string(std::string)> main, backup;
        int medals;
        bool isKept;   // as *.bad
    };
    // A file is set aside only if neither of the two could be used and the main file has content.
    // The 15 bytes are one short of the 16 that stand before the record.
    const Case cases[] = {
        {"main file lost", lose, keep, 300, false},
        {"main file cut", cut, keep, 300, false},
        {"one bit of it wrong", flip, keep, 300, false},
        {"another kind of record", other, keep, 300, false},
        {"main file empty", empty, keep, 300, false},
        {"backup cut", keep, cut, 300, false},
        {"both damaged", flip, cut, 250, true},
        {"15 bytes", [](auto) { return std::string(15, 'x'); }, lose, 250, true},
        {"both empty on purpose", empty, empty, 250, false},
        {"both lost", lose, lose, 250, false},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        // Otherwise a `*.bad` file of the case before would still lie here and be taken for one of
        // this case.
        fs::remove_all(folder);
        ASSERT_TRUE(Start());
        GameProgress::SetMedal(300);
        PlayerSetting::SaveBeforeLeaving();
        const std::string good = Content("player2.dat");
        for (const auto& [name, change] :
             {std::pair{"player2.dat", each.main}, {"player.dat", each.backup}}) {
            // Both changes start from the same good image, since the backup held the same bytes as
            // the main file.
            const std::string content = change(good);
            content == "none" ? void(fs::remove(Path(name))) : Write(name, content);
        }

        ASSERT_TRUE(Start());
        EXPECT_EQ(GameProgress::Medal(), each.medals);
        // Writes once more before looking, to show that the file set aside survives the new
        // player's save.
        PlayerSetting::SaveBeforeLeaving();
        EXPECT_EQ(Content("player2.dat.bad"), each.isKept ? each.main(good) : "none");
    }
}

TEST_F(Save, WhatAnInterruptedWriteLeftIsBetterThanNothing) {
    ASSERT_TRUE(Start());
    GameProgress::SetMedal(300);
    PlayerSetting::SaveBeforeLeaving();
    // As if the game had ended between writing the temporary file and giving it its name. With the
    // backup gone too, that file is the only one left.
    fs::rename(Path("player2.dat"), Path("player2.dat.tmp"));
    fs::remove(Path("player.dat"));

    ASSERT_TRUE(Start());
    EXPECT_EQ(GameProgress::Medal(), 300);
}

TEST_F(Save, ASaveThatCannotBeOpenedEndsTheGameAndStaysAsItIs) {
    ASSERT_TRUE(Start());
    PlayerSetting::SaveBeforeLeaving();
    fs::remove(Path("player2.dat"));
    fs::create_directory(Path("player2.dat"));   // the super-user may open any file, but no folder

    EXPECT_FALSE(Start());
    // Told to the game that `Start()` has just made, because the one before it is gone with its
    // log.
    game->ExpectError("cannot open the save");
    game->ExpectError("Your save cannot be opened");
    game->Add<PlayerSetting>();
    EXPECT_TRUE(rt::Object::FindInScenes("StartError"));   // tells the player, and offers to quit

    fs::remove(Path("player2.dat"));   // from now on a write would succeed
    const std::string backup = Content("player.dat");
    GameProgress::SetMedal(1);
    // Neither way of saving may write now: memory does not hold the player's career, and writing
    // would replace the real one in both files.
    PlayerSetting::Save();
    PlayerSetting::SaveBeforeLeaving();
    EXPECT_EQ(Content("player2.dat"), "none");
    EXPECT_EQ(Content("player.dat"), backup);
}

TEST_F(Save, ASecondCopyOfTheGameSaysSoAndWritesNothing) {
    // Held until the end of the test, so that `Start()` finds the folder taken.
    const SaveFile::Lock firstCopy({folder, folder});
    EXPECT_FALSE(Start());
    game->ExpectError("already running");
    game->Add<PlayerSetting>();
    GameProgress::SetMedal(1);
    PlayerSetting::SaveBeforeLeaving();
    EXPECT_EQ(Content("player2.dat"), "none");
}

TEST_F(Save, EveryDamagedFileIsKept) {
    for (const char* damage : {"first", "second"}) {
        // Ends the old game first, so that nothing of it can still write over the damaged files.
        game.reset();
        Write("player2.dat", damage);
        Write("player.dat", damage);
        ASSERT_TRUE(Start());
    }
    // The second find gets a number instead of replacing the first, so no damaged save is lost to
    // a later one.
    EXPECT_EQ(Content("player2.dat.bad"), "first");
    EXPECT_EQ(Content("player2.dat.2.bad"), "second");
}

TEST_F(Save, GoesOnWhileTimeStandsAndAfterAStop) {
    ASSERT_TRUE(Start());
    game->Add<PlayerSetting>();
    PlayerSetting::Save();
    PlayerSetting::FinishWriting();
    const std::string before = Content("player2.dat");
    EXPECT_NE(before, "none");   // at once

    // Time stays at a standstill to the end of the test. The save after `ResumeSaving()` therefore
    // shows that the wait between saves does not run on the game's scaled time.
    rt::Clock::SetTimeScale(0);
    PlayerSetting::StopSaving();
    GameProgress::SetMedal(7);
    game->Step(60);
    EXPECT_EQ(Content("player2.dat"), before);
    PlayerSetting::ResumeSaving();
    game->Step(60);
    EXPECT_NE(Content("player2.dat"), before);
}

TEST_F(Save, CarriedFieldsSurviveByteForByteAndUnknownOnesGo) {
    ASSERT_TRUE(Start());
    Srv::SyncData& sync = SyncDataBase::Data();
    sync.mutable_weekrankinglocal()->add_scoreids(-7);   // read by nobody
    (*sync.mutable_battlepassrecords())[3] = 1ull << 63;
    PlayerSetting::setting().mutable_serverliveopsconfig()->mutable_guildchallenge()->set_tag("é");
    PlayerSetting::Save();
    PlayerSetting::SaveBeforeLeaving();
    const std::string saved = Content("player2.dat");

    // The first three bytes are a varint: 0x78 + (0x7F << 7) + (0x07 << 14) = 131064 = 16383 * 8 +
    // 0, which is field 16383 of wire type 0. The last byte is its value.
    const std::string unknown = "\xF8\xFF\x07\x01";   // field 16383 = 1
    // Drops the 16 bytes of digest and has `Image()` make new ones over the longer record. With
    // the old ones the file would be refused as damaged, and the unknown field would never be
    // read.
    Write("player2.dat", SaveFile::Image(saved.substr(16) + unknown));
    ASSERT_TRUE(Start());
    PlayerSetting::Save();
    PlayerSetting::SaveBeforeLeaving();
    EXPECT_EQ(Content("player2.dat"), saved);
}

TEST_F(Save, ANameCutInsideAnEmojiCostsOnlyTheEmoji) {
    ASSERT_TRUE(Start());
    const std::string name = "Thirteenchars⚽\U0001F600";
    // Counted in UTF-16 units: 13 letters and 1 for the ball make 14, and the emoji would make it
    // 16. It does not fit into 15, so it goes as a whole instead of leaving half a pair.
    PlayerSetting::SetHeroName(rt::CutText(name, 15));   // the emoji needs two
    EXPECT_EQ(PlayerSetting::HeroName(), "Thirteenchars⚽");
    // The three bytes at the end are one half of a surrogate pair, which is not valid UTF-8. After
    // the restart each of them has become a question mark, and the rest of the save is intact.
    PlayerSetting::setting().mutable_syncdata()->set_hero_name(
        "Thirteenchars\xED\xA0\xBD");   // by other code
    GameProgress::SetMedal(300);
    PlayerSetting::SaveBeforeLeaving();

    ASSERT_TRUE(Start());
    EXPECT_EQ(GameProgress::Medal(), 300);
    EXPECT_EQ(PlayerSetting::HeroName(), "Thirteenchars???");
}

TEST_F(Save, AFullDiskIsTriedAgainAndToldOnce) {
    ASSERT_TRUE(Start());
    game->ExpectError("SafeWriteFile failed");
    PlayerSetting::SaveBeforeLeaving();
    const std::string old = Content("player2.dat");
    int told = 0;
    PlayerSetting::OnTrouble().Add(rt::Delegate<PlayerSetting::Trouble>(nullptr, [&](auto) { ++told; }));

    GameProgress::SetMedal(300);
    {
        const FullDisk full;
        // Five minutes of the game's real time, one second a round. A try in every round would log
        // 300 failures; at 30 s apart there is room for about ten, besides the closer ones at the
        // start.
        for (int second = 0; second < 300; ++second) {
            rt::ClockDriver::AdvanceRealTime(1);
            PlayerSetting::CheckDirtyFlag();
            PlayerSetting::FinishWriting();
        }
    }
    EXPECT_EQ(told, 1);
    EXPECT_LT(game->Log().Count("SafeWriteFile failed"), 20);   // pauses grow to 30 s
    EXPECT_EQ(Content("player2.dat"), old);

    // One second more than the longest pause, so that the next try is certainly due.
    rt::ClockDriver::AdvanceRealTime(31);
    PlayerSetting::CheckDirtyFlag();
    PlayerSetting::FinishWriting();
    PlayerSetting::CheckDirtyFlag();
    EXPECT_FALSE(PlayerSetting::IsDirty());
    EXPECT_NE(Content("player2.dat"), old);
}

TEST_F(Save, NobodyWaitsForASlowDisk) {
    ASSERT_TRUE(Start());
    PlayerSetting::SaveBeforeLeaving();
    game->ExpectError("SafeWriteFile failed");   // a pipe cannot be flushed
    // The pipe takes the name under which a save is written before it is finished, so the writer
    // blocks as soon as it opens it.
    const std::string disk = rt::Files::Unfinished(Path("player2.dat"));
    ASSERT_EQ(mkfifo(disk.c_str(), 0600), 0);   // whoever opens it waits for a reader
    std::binary_semaphore hasReturned(0);
    bool wasPrompt = false;
    std::thread reader([&] {
        // Opens the pipe only once `Save()` has returned, or after 20 s. If `Save()` did wait for
        // the disk, the reader would still free it in the end, and the test would fail instead of
        // hanging.
        wasPrompt = hasReturned.try_acquire_for(std::chrono::seconds(20));
        std::ifstream(disk).ignore(1 << 20);
    });
    GameProgress::SetMedal(300);
    PlayerSetting::Save();
    hasReturned.release();
    // `wasPrompt` is a plain bool written by the other thread, so it may be read only after the
    // join.
    reader.join();
    EXPECT_TRUE(wasPrompt);

    // The write into the pipe has failed, so this one has to bring the medals to a real file.
    EXPECT_TRUE(PlayerSetting::SaveBeforeLeaving());
    ASSERT_TRUE(Start());
    EXPECT_EQ(GameProgress::Medal(), 300);
}

TEST_F(Save, OldSavesAreBroughtUpToDate) {
    Srv::AllSettings old;
    old.mutable_syncdata()->set_progress(57);
    old.mutable_syncdata()->set_nationality("Macedonia");
    Srv::LocalSave& local = *old.mutable_localdata();
    auto& ints = *local.mutable_easyint();
    ints["lastversion"] = 205;
    ints["daily_challenge_coins"] = 100;
    ints["hair"] = 1;
    ints["last_login_date"] = 20260530;
    local.set_legendary_match_scene_id(12);
    (*local.mutable_abtest())["max_scene_id"] = "40";
    (*local.mutable_abtest())["no_such_flag"] = "1";
    (*local.mutable_abtestnextstart())["ball_trail_avatar"] = "3";
    WriteSave(old);

    ASSERT_TRUE(Start());
    EXPECT_EQ(GameProgress::Progress(), 57);
    EXPECT_EQ(PlayerSetting::Nationality(), "NorthMacedonia");
    // The old save does not tell with which version it began, and the current one must not be
    // taken for it.
    EXPECT_EQ(VersionData::InstallVersion(), "Unknown");
    EXPECT_EQ(EasySave::GetInt("daily_challenge_coins", -1), 28);
    EXPECT_EQ(EasySave::GetInt("hair", -1), 0);
    EXPECT_EQ(EasySave::GetInt("daily_login_count", 0), 2);
    EXPECT_EQ(LocalDataBase::LegendaryMatchSceneId(), 0);
    EXPECT_EQ(LocalDataBase::LegendaryMatchIndex(), -1);
    // The flags meet three fates: "40" gives way to the current 5680, the one that waited for the
    // next start moves over and leaves its list empty, and a name the game does not know is
    // dropped.
    const auto& flags = LocalDataBase::Data().abtest();
    EXPECT_EQ(flags.at("max_scene_id"), "5680");
    EXPECT_EQ(flags.at("ball_trail_avatar"), "3");
    EXPECT_FALSE(flags.contains("no_such_flag"));
    EXPECT_TRUE(LocalDataBase::Data().abtestnextstart().empty());

    PlayerSetting::SaveBeforeLeaving();
    ASSERT_TRUE(Start());
    EXPECT_EQ(EasySave::GetInt("daily_login_count", 0), 2) << "one day counts once";
}

TEST_F(Save, TheServersCopyWinsUnlessItIsOlderOrBehind) {
    struct Case {
        const char* what;
        int version, progress, medals;
    };
    // The player stands at progress 10. 999 medals mean that the copy was taken, 250 that his own
    // save stayed.
    for (const auto& [what, version, progress, medals] : {Case{"same version", 1, 20, 999},
                                                          {"newer", 2, 20, 999},
                                                          {"older", 0, 20, 250},
                                                          {"behind", 2, 9, 250}}) {
        SCOPED_TRACE(what);
        fs::remove_all(folder);
        ASSERT_TRUE(Start());
        GameProgress::SetProgress(10);
        Srv::SyncData copy;
        copy.set_verion(version);
        copy.set_progress(progress);
        copy.set_medal(999);
        // Has to live until `ReceiveMessage()` is called, which gets only a pointer to these bytes
        // and their number.
        const std::string body = copy.SerializeAsString();

        ServerLink::ReceiveMessage(
            {Srv::BACKUP_DOWNLOAD, {reinterpret_cast<const uint8_t*>(body.data()), body.size()}});

        EXPECT_EQ(GameProgress::Medal(), medals);
        // The copy brought neither an install version nor a buff, so taking it must keep the one
        // and fill in the other.
        EXPECT_EQ(VersionData::InstallVersion(), "2.6.0");
        EXPECT_TRUE(SyncDataBase::Data().has_buff());
    }
}

/// A sample; `savekill` alone does 300 rounds.
TEST(SaveKill, EveryStartAfterAKillFindsTheCareer) {
    // The shell hands on the exit code, so a program that is not there fails the test as well.
    EXPECT_EQ(std::system(BUILD_DIR "/savekill 12 > /dev/null 2>&1"), 0);
}

}   // namespace
