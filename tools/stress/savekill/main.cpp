// Kills the game again and again while it saves, and looks at what the next start finds:
//
//     savekill [rounds = 300] [seed]
//
// Every start must find the career, with no more lost than the change that was being written. In some rounds
// a file is lost or cut after the kill, in some the disk is full.

#include <fcntl.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <optional>
#include <random>
#include <string>

#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveFile.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Files.h"
#include "runtime/assets/TemporaryFolder.h"

namespace {

namespace fs = std::filesystem;

constexpr int career = 57;

void FillDisk() {
    signal(SIGXFSZ, SIG_IGN);
    const rlimit small{1000, 1000};   // less than a save
    setrlimit(RLIMIT_FSIZE, &small);
}

/// The victim: earns medals and saves for ever. Tells on `out` what it found and what reached the disk; both
/// are safe from then on.
int Play(const std::string& folder, int out, bool isDiskFull) {
    rt::Folders::UseRoot(folder);
    rt::Folders::SupplySave(folder + "/save");
    if (!PlayerSetting::Load()) return 1;
    dprintf(out, "found %d %d\n", GameProgress::RawProgress(), GameProgress::Medal());
    if (isDiskFull) FillDisk();
    PZ::ABTest::UsingDefaults();   // a save of the usual size
    GameProgress::SetProgress(career);
    while (true) {
        const int medals = GameProgress::Medal() + 1;
        GameProgress::SetMedal(medals);
        if (PlayerSetting::SaveBeforeLeaving()) dprintf(out, "saved %d\n", medals);
    }
}

struct Game {
    int progress = 0;
    int found = -1;   // medals; -1: the start failed
    int saved = 0;    // last medals that are certainly on the disk
};

/// Plays until `milliseconds` after the start, without them until the first save, then kills.
Game PlayAndKill(const std::string& folder, std::optional<int> milliseconds, bool isDiskFull) {
    int ends[2];
    if (pipe(ends) != 0) std::abort();
    const pid_t victim = fork();
    if (victim == 0) {
        close(ends[0]);
        const std::string out = std::to_string(ends[1]);
        execl("/proc/self/exe", "savekill", "--play", folder.c_str(), out.c_str(), isDiskFull ? "full" : "",
              nullptr);
        _exit(127);
    }
    close(ends[1]);
    std::FILE* told = fdopen(ends[0], "r");
    Game game;
    // The clock runs from the moment the save is loaded: before that there is nothing to kill
    const bool isLoaded = std::fscanf(told, "found %d %d", &game.progress, &game.found) == 2;
    const auto hearOfSave = [&] { return std::fscanf(told, " saved %d", &game.saved) == 1; };
    if (isLoaded && milliseconds)
        usleep(*milliseconds * 1000);
    else if (isLoaded)
        hearOfSave();
    kill(victim, SIGKILL);
    waitpid(victim, nullptr, 0);
    while (hearOfSave()) {
    }
    std::fclose(told);
    return game;
}

/// What else may happen to a save: one of its two files is lost, or cut in the middle. Only while both are
/// whole, since nobody survives everything. True when it happened.
bool Damage(const SaveFile::Paths& paths, std::mt19937& chance) {
    for (const std::string& file : {paths.Main(), paths.Backup()}) {
        std::string image;
        std::string_view payload;
        if (!SaveFile::LoadHashedFile(file, image, payload)) return false;
    }
    const fs::path file = chance() % 2 ? paths.Main() : paths.Backup();
    switch (chance() % 6) {
        case 0:
            return fs::remove(file);
        case 1:
            return fs::resize_file(file, fs::file_size(file) / 2), true;
        default:
            return false;
    }
}

int Torture(int rounds, unsigned seed) {
    const rt::TemporaryFolder folder;
    std::mt19937 chance(seed);
    int safe = 0;   // medals that must be there: all but the one that was being saved
    int kills = 0, damaged = 0, full = 0, failures = 0;
    for (int round = 0; round < rounds; ++round) {
        const bool isDiskFull = round > 0 && chance() % 5 == 0;
        const auto milliseconds = round == 0 ? std::nullopt : std::optional(static_cast<int>(chance() % 40));
        const Game game = PlayAndKill(folder.path, milliseconds, isDiskFull);
        const bool isCareer = round == 0 || (game.progress == career && game.found >= safe);
        if (game.found < 0 || !isCareer) {
            std::printf("round %d: found scene %d and %d medals, expected scene %d and at least %d\n", round,
                        game.progress, game.found, career, safe);
            ++failures;
        }
        safe = std::max({safe, game.saved, game.found});
        ++kills;
        full += isDiskFull;
        damaged += Damage({.folder = folder.path + "/save"}, chance);
    }
    std::printf("%d kills, %d damaged files, %d full disks, %d medals earned: %d failures\n", kills, damaged,
                full, safe, failures);
    return failures == 0 ? 0 : 1;
}

}   // namespace

int main(int count, char** arguments) {
    if (count == 5 && std::strcmp(arguments[1], "--play") == 0)
        return Play(arguments[2], std::atoi(arguments[3]), *arguments[4] != '\0');
    return Torture(count > 1 ? std::atoi(arguments[1]) : 300,
                   count > 2 ? static_cast<unsigned>(std::atoi(arguments[2])) : 1);
}
