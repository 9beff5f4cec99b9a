#include "game/app/Seat.h"

#include <fcntl.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstdio>
#include <utility>

#include "runtime/assets/Files.h"
#include "runtime/core/FileLock.h"

namespace {

using namespace std::chrono_literals;

/// Of a game that saves to a slow disk, or was killed on a busy machine: the last of its threads to go is the
/// graphics driver's, which has the lowest priority. Ten seconds are nothing unusual then.
constexpr auto longestEnd = 30s;

/// The folder's own path may be longer than a socket's can be.
sockaddr_un DoorIn(int folder) {
    sockaddr_un door{.sun_family = AF_UNIX, .sun_path = {}};
    std::snprintf(door.sun_path, sizeof door.sun_path, "/proc/self/fd/%d/running", folder);
    return door;
}

int OpenSocket() {
    return socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
}

/// Ends early when the other one does.
bool SomebodyAnswers(int folder) {
    const int guest = OpenSocket();
    const timeval longest{.tv_sec = 1, .tv_usec = 0};
    for (const int way : {SO_RCVTIMEO, SO_SNDTIMEO})
        setsockopt(guest, SOL_SOCKET, way, &longest, sizeof longest);
    const sockaddr_un door = DoorIn(folder);
    char answer = 0;
    const bool isAnswered = connect(guest, reinterpret_cast<const sockaddr*>(&door), sizeof door) == 0 &&
                            recv(guest, &answer, 1, 0) == 1;
    close(guest);
    return isAnswered;
}

}   // namespace

Seat::Seat() : folder(open(rt::Folders::State().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
    if (folder < 0) return;
    const auto end = std::chrono::steady_clock::now() + longestEnd;
    while (!rt::LockFile(folder, 0s)) {
        isTaken = SomebodyAnswers(folder) || std::chrono::steady_clock::now() > end;
        if (isTaken) return;
        std::this_thread::sleep_for(10ms);
    }
    AnswerOthers();
}

Seat::~Seat() {
    Leave();
    if (folder >= 0) close(folder);
}

void Seat::AnswerOthers() {
    const sockaddr_un address = DoorIn(folder);
    unlink(address.sun_path);   // a killed game's
    door = OpenSocket();
    if (bind(door, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0 || listen(door, 8) != 0)
        return;
    answering = std::jthread([door = door] {
        for (;;) {
            const int guest = accept4(door, nullptr, nullptr, SOCK_CLOEXEC);
            if (guest < 0 && errno == EINTR) continue;
            if (guest < 0) return;   // `Leave`
            (void)send(guest, "", 1, MSG_NOSIGNAL);
            close(guest);
        }
    });
}

void Seat::Leave() {
    if (door < 0) return;
    shutdown(door, SHUT_RDWR);
    if (answering.joinable()) answering.join();
    close(std::exchange(door, -1));
}
