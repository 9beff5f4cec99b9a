#include "game/app/Seat.h"

#include <fcntl.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstdio>
#include <thread>
#include <utility>

#include "runtime/assets/Files.h"
#include "runtime/core/FileLock.h"
#include "runtime/device/AppLife.h"

namespace {

using namespace std::chrono_literals;

/// Of a game that saves to a slow disk, or was killed on a busy machine: the last of its threads to go is the
/// graphics driver's, which has the lowest priority. Half a minute is possible then.
constexpr auto longestEnd = 60s;

/// The folder's own path may be longer than a socket's can be.
sockaddr_un DoorIn(int folder) {
    sockaddr_un door{.sun_family = AF_UNIX, .sun_path = {}};
    std::snprintf(door.sun_path, sizeof door.sun_path, "/proc/self/fd/%d/running", folder);
    return door;
}

int OpenSocket(int options = 0) {
    return socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC | options, 0);
}

void Close(int& descriptor) {
    if (descriptor >= 0) close(std::exchange(descriptor, -1));
}

}   // namespace

Seat::Seat() : folder(open(rt::Folders::State().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
    Look();
}

Seat::~Seat() {
    for (int& other : asking) Close(other);
    Close(door);
    Close(guest);
    Close(folder);
}

Seat::Owner Seat::Look() {
    if (owner != Owner::Ending) return owner;
    if (folder < 0 || rt::LockFile(folder, 0s)) {
        owner = Owner::Own;
        if (folder >= 0) OpenDoor();
    } else if (SomebodyAnswers() || std::chrono::steady_clock::now() > begun + longestEnd) {
        owner = Owner::Other;
    }
    if (owner != Owner::Ending) Close(guest);
    return owner;
}

/// A lock alone could be waited for without asking again and again. But of two who wait, one must hear that
/// the other plays now.
Seat::Owner Seat::Wait() {
    while (Look() == Owner::Ending) std::this_thread::sleep_for(10ms);
    return owner;
}

/// By now. A game that dies takes the question, but never answers.
bool Seat::SomebodyAnswers() {
    if (guest < 0) {
        const sockaddr_un door = DoorIn(folder);
        guest = OpenSocket(SOCK_NONBLOCK);
        (void)connect(guest, reinterpret_cast<const sockaddr*>(&door), sizeof door);
    }
    char answer = 0;
    const ssize_t length = recv(guest, &answer, 1, 0);
    if (length <= 0 && !(length < 0 && errno == EAGAIN)) Close(guest);   // nobody is there, or he has gone
    return length == 1;
}

void Seat::OpenDoor() {
    const sockaddr_un address = DoorIn(folder);
    unlink(address.sun_path);   // a killed game's
    door = OpenSocket(SOCK_NONBLOCK);
    if (bind(door, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0 || listen(door, 8) != 0)
        Close(door);
}

void Seat::AnswerOthers() {
    if (door < 0 || rt::AppLife::HasEnded()) return;
    for (int& other : asking) {
        (void)send(other, "", 1, MSG_NOSIGNAL);
        Close(other);
    }
    asking.clear();
    for (int other; (other = accept4(door, nullptr, nullptr, SOCK_CLOEXEC)) >= 0;) asking.push_back(other);
}
