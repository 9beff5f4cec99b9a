// The books of the save, and kills.

#include <cstdio>
#include <filesystem>
#include <vector>

#include "game/foundation/AppState.h"
#include "game/net/activities/ActivitySave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveWriter.h"
#include "game/protocol/message.pb.h"
#include "game/ui/dialogs/StandInSheet.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "runtime/core/LockStep.h"
#include "runtime/scene/Frame.h"
#include "tools/common/wire/TestWire.h"
#include "tools/robot/Session.h"

namespace robot {

void Session::KeepBooks() {
    const int entries = books.Entries();
    if (StandInSheet::Shown()) sheetSeenAt = Seconds();
    if (!SaveWriter::IsOneBusy()) ++idleDiskFrames;
    const bool isReady = PZ::AppState::Instance().GameReady;
    if (isReady) {
        // A player's game never waits for the disk, and dies while that is at work.
        if (options.isMortal || options.kills > 0) rt::LockStep::LeaveOutWriters();
        if (!std::exchange(isCompared, true)) Bear([this] { CompareWithServer(); });
        if (!books.AreOpen())
            PlayerSetting::SaveBeforeLeaving();   // what `--scene` has set up was not played
        const Balance now = Balance::Of(PlayerSetting::setting());
        if (options.tellsLog && now != told)
            std::printf("%8.2f  robot books %s\n", Seconds(),
                        std::exchange(told, now).ChangesTo(now).c_str());
        Bear([&] { books.Enter(now, IdleDiskSeconds(), Seconds() < sheetSeenAt + 1); });
    }
    if (isReady && kills < killsAllowed && killer.Strikes(books.Entries() > entries, SightSeconds() == 0))
        Kill();
}

/// Whatever the server has settled for good, the save must hold.
void Session::CompareWithServer() const {
    constexpr const char* kinds[] = {"carnival", "legendary_match", "star_tournament", "team_tournament"};
    if (!wire) return;
    for (const server::Store::Row& claimed :
         wire->store.All("SELECT kind, round FROM activity_scores WHERE is_claimed AND NOT debug", {}))
        if (!ActivitySave::IsRankPaid(kinds[claimed.Int(0)], claimed.Int(1)))
            throw rt::Error("a week's rank is claimed at the server, and was never paid");
}

/// Nobody hears of the end, and whatever the game still writes as its objects go is undone. Its server dies
/// with it.
void Session::Kill() {
    namespace fs = std::filesystem;
    if (options.tellsLog) std::printf("%8.2f  robot kills: %s\n", Seconds(), standing.c_str());
    const SaveFile::Paths paths = PlayerSetting::Paths();
    // The backup first: it is written behind the main file, and one of the two may change just now.
    std::vector<std::pair<std::string, std::optional<std::string>>> files;
    for (const std::string& file : {paths.Backup(), paths.Main(), rt::Folders::Config() + "/settings.json"})
        files.emplace_back(file, rt::Files::Read(file));
    const int64_t now = rt::Clock::UtcMilliseconds();

    rt::Frame::End();
    for (const auto& [file, content] : files)
        if (!content)
            fs::remove(file);
        else if (!rt::Files::Write(file, *content))
            throw rt::Error("cannot put back " + file);
    Bear([&] { books.Reopen(Balance::OnDisk(paths), IdleDiskSeconds()); });
    log.Clear();
    wire->Restart();
    ++kills;
    Open(now + 5000);
    movedOnAt = Seconds();
    throw Killed{};
}

}   // namespace robot
