/*
 * Sets up a game with a career on top of TestGame. Open() creates the game, loads the save from
 * the temporary folder and chooses the tables; the constructor then writes the player into that
 * save, whereas Restart() keeps what is there, and both finish with Init(). Games share one built
 * set of tables until one asks for its own copy.
 */
#include "tests/game/gamedata/CareerGame.h"

#include <filesystem>

#include "game/gamedata/GameData.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Files.h"
#include "tools/contentc/frame/Build.h"

namespace fs = std::filesystem;

namespace {

/// The tables that ship, made from their sources once for all tests.
const std::string& ShippedTables() {
    // Built on first use and kept for the whole process. If the build throws, the next call tries
    // again.
    static const std::string folder = [] {
        content::BuildOptions options{
            .source = SOURCE_DIR, .output = BUILD_DIR "/tables_of_tests", .only = "tables"};
        if (!content::Build(options).Run()) throw std::runtime_error("The tables cannot be built");
        return options.output;
    }();
    return folder;
}

}   // namespace

CareerGame::CareerGame(const Player& player) {
    Open();
    PlayerSetting::SetNationality(player.nationality);
    GameProgress::SetProgress(player.progress);
    GameProgress::SetSeasonID(player.season);
    EasySave::SetString("season_club", player.club);
    // Comes last, because it works on the nation, progress, season and club just saved.
    PZ::GameData::Init();
}

void CareerGame::Open() {
    game = std::make_unique<TestGame>();
    rt::Folders::SupplySave(save.path);
    if (!PlayerSetting::Load()) throw std::runtime_error("No save");
    PZ::ABTest::UsingDefaults();
    rt::Folders::SetData(ownTables ? ownTables->path : ShippedTables());
}

void CareerGame::Restart() {
    PlayerSetting::SaveBeforeLeaving();
    // The old game has to end before Open(), since the assignment there would create the new one
    // while the old still lived.
    game.reset();
    Open();
    PZ::GameData::Init();
}

std::string CareerGame::OwnTables() {
    // The copy is made once, so changes to it survive further calls and a Restart().
    if (!ownTables) {
        fs::copy(ShippedTables(), ownTables.emplace().path, fs::copy_options::recursive);
        rt::Folders::SetData(ownTables->path);
    }
    return ownTables->path + "/Assets/GameData/excels/";
}
