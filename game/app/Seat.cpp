#include "game/app/Seat.h"

#include <fcntl.h>
#include <unistd.h>

#include <utility>

#include "runtime/assets/Files.h"
#include "runtime/core/FileLock.h"

static int OpenFolder(const std::string& path) {
    return open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
}

Seat::Seat() : folder(OpenFolder(rt::Folders::Config())) {
    using namespace std::chrono_literals;
    if (folder < 0 || !rt::LockFile(folder, 0s)) return;   // the save tells the player of him
    const int logs = OpenFolder(rt::Folders::State());     // locked until the process ends
    if (logs < 0) return;
    (void)rt::LockFile(logs, 30s);
    close(logs);
}

Seat::~Seat() {
    Leave();
}

void Seat::Leave() {
    if (folder >= 0) close(std::exchange(folder, -1));
}
