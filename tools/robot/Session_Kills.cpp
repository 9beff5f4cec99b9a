// The books of the save, and kills.

#include <cstdio>
#include <filesystem>
#include <map>

#include "game/foundation/AppState.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "game/ui/dialogs/StandInSheet.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "runtime/scene/Frame.h"
#include "tools/common/wire/TestWire.h"
#include "tools/robot/Session.h"

namespace robot {

void Session::KeepBooks() {
    const int entries = books.Entries();
    if (StandInSheet::Shown()) sheetSeenAt = Seconds();
    const bool isReady = PZ::AppState::Instance().GameReady;
    if (isReady) {
        const Balance now = Balance::Of(PlayerSetting::setting());
        if (options.tellsLog && now != told)
            std::printf("%8.2f  robot books %s\n", Seconds(),
                        std::exchange(told, now).ChangesTo(now).c_str());
        Bear([&] { books.Enter(now, Seconds(), Seconds() < sheetSeenAt + 1); });
    }
    if (isReady && kills < killsAllowed && killer.Strikes(books.Entries() > entries, SightSeconds() == 0))
        Kill();
}

/// Nobody hears of the end, and whatever the game still writes as its objects go is undone. Its server dies
/// with it.
void Session::Kill() {
    namespace fs = std::filesystem;
    if (options.tellsLog) std::printf("%8.2f  robot kills: %s\n", Seconds(), standing.c_str());
    Bear([&] { books.Reopen(Balance::OnDisk(PlayerSetting::Paths()), Seconds()); });
    std::map<std::string, std::optional<std::string>> files;
    const SaveFile::Paths paths = PlayerSetting::Paths();
    for (const std::string& file : {paths.Main(), paths.Backup(), rt::Folders::Config() + "/settings.json"})
        files[file] = rt::Files::Read(file);
    const int64_t now = rt::Clock::UtcMilliseconds();

    rt::Frame::End();
    for (const auto& [file, content] : files)
        if (!content)
            fs::remove(file);
        else if (!rt::Files::Write(file, *content))
            throw rt::Error("cannot put back " + file);
    log.Clear();
    wire->Restart();
    ++kills;
    Open(now + 5000);
    movedOnAt = Seconds();
    throw Killed{};
}

}   // namespace robot
