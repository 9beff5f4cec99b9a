/*
 * Joins the game's C calls to the engine's conversation through one queue of bytes. `send_message`
 * appends from the caller's thread; the thread inside `match_init` takes whole batches and hands
 * each message to a `Conversation`, whose answers go straight out through the callbacks. The
 * queue's mutex guards only the queue, and the callbacks have no lock, so they must be set before
 * `match_init`. A stop message ends the loop and closes the queue.
 */
#include "football/football.h"

#include <condition_variable>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <iterator>
#include <mutex>
#include <string>
#include <vector>

#include "football/bodies/Motions.h"
#include "football/link/Conversation.h"

namespace {

constexpr std::size_t UsualRoom = 256 * 1024;   // of the queue; a burst of messages fits without allocation

struct Callbacks {
    std::string assets;
    void (*logger)(const char*) = nullptr;
    void (*reader)(uint16_t, const void*, int) = nullptr;
    void (*notify)(uint16_t) = nullptr;
};
Callbacks callbacks;   // set before the engine starts

/// Messages on their way to the engine, one behind the other: op, size, body.
class Queue {
public:
    void Open() {
        const std::scoped_lock lock(mutex);
        bytes.reserve(UsualRoom);
        isOpen = true;
    }

    /// Drops what is left. A stop message that came before `Open` is used up.
    void Close() {
        // Waiters are woken as well, since a closed queue counts as idle even if the last batch
        // was left half done.
        const std::scoped_lock lock(mutex);
        bytes.clear();
        isOpen = false;
        drained.notify_all();
    }

    void Put(uint16_t op, std::span<const std::byte> body) {
        const std::scoped_lock lock(mutex);
        // While closed, only a stop is kept; the next `Take` then finds it at once, so a stop that
        // overtakes the start is not lost.
        if (!isOpen && !football::IsStop(op, body)) return;
        const uint32_t size = static_cast<uint32_t>(body.size());
        // Two bytes of op, four of size, then the body, without padding: a body of 12 bytes takes
        // 18. `Converse` reads the same layout.
        Append(&op, sizeof op);
        Append(&size, sizeof size);
        Append(body.data(), body.size());
        filled.notify_one();
    }

    /// Waits until there is something, then takes it all; `batch` keeps its memory for the next time.
    void Take(std::vector<std::byte>& batch) {
        batch.clear();
        std::unique_lock lock(mutex);
        // Coming back for more means that the last batch is done, so this is where `WaitUntilIdle`
        // learns of it.
        isWorking = false;
        drained.notify_all();
        filled.wait(lock, [&] { return !bytes.empty(); });
        isWorking = true;
        // The emptied batch becomes the new queue, so two buffers take turns. The lock ends here,
        // and senders need not wait while messages are carried out.
        std::swap(bytes, batch);
    }

    // Must not be called from a callback: the engine's thread would wait for itself, as
    // `isWorking` stays true until its next `Take`.
    void WaitUntilIdle() {
        std::unique_lock lock(mutex);
        drained.wait(lock, [&] { return !isOpen || (bytes.empty() && !isWorking); });
    }

private:
    void Append(const void* data, std::size_t size) {
        const auto* first = static_cast<const std::byte*>(data);
        bytes.insert(bytes.end(), first, first + size);
    }

    std::mutex mutex;
    std::condition_variable filled, drained;
    std::vector<std::byte> bytes;
    bool isOpen = false;
    bool isWorking = false;   // on what it has taken
};

// Made on first use, so `send_message` may come before `match_init`.
Queue& Incoming() {
    static Queue queue;
    return queue;
}

void Log(const char* line) {
    if (callbacks.logger) callbacks.logger(line);
}

bool LoadMotions() {
    std::ifstream file(callbacks.assets + "res.dat", std::ios::binary);
    // If the file cannot be opened, the data is empty and `UnpackMotions` has to refuse it.
    const std::string data{std::istreambuf_iterator<char>(file), {}};
    football::Motions motions;
    if (!football::UnpackMotions(data, motions)) return false;
    football::UseMotions(std::move(motions));
    return true;
}

/// Hears messages until one says stop.
void Converse() {
    football::Conversation conversation(
        [](uint16_t op, std::span<const std::byte> body) {
            if (callbacks.reader) callbacks.reader(op, body.data(), static_cast<int>(body.size()));
        },
        Log);
    std::vector<std::byte> batch;
    batch.reserve(UsualRoom);
    while (true) {
        Incoming().Take(batch);
        for (std::span<const std::byte> rest = batch; !rest.empty();) {
            uint16_t op;
            uint32_t size;
            // Copied out, because messages lie behind each other at any address, aligned or not.
            std::memcpy(&op, rest.data(), sizeof op);
            std::memcpy(&size, rest.data() + sizeof op, sizeof size);
            rest = rest.subspan(sizeof op + sizeof size);
            // What follows a stop in the batch is not heard.
            if (!conversation.Hear(op, rest.first(size))) return;
            rest = rest.subspan(size);
        }
    }
}

}   // namespace

void set_assets_path(const char* text, int length) {
    callbacks.assets.assign(text, static_cast<std::size_t>(std::max(length, 0)));
}
void set_logger(void (*logger)(const char*)) {
    callbacks.logger = logger;
}
void set_message_reader(void (*reader)(uint16_t, const void*, int)) {
    callbacks.reader = reader;
}
void set_notify_port(void (*notify)(uint16_t)) {
    callbacks.notify = notify;
}

int match_init(const char*, int) {
    if (!LoadMotions()) {
        Log("res.dat is missing or damaged");
        return -1;
    }
    // The queue opens before the game is notified; messages sent on that signal would otherwise be
    // dropped.
    Incoming().Open();
    if (callbacks.notify) callbacks.notify(1);
    Converse();
    Incoming().Close();
    return 0;
}

void send_message(uint16_t op, const void* body, int size) {
    // A null body or a size of 0 or less is sent as an empty body.
    const std::size_t length = body && size > 0 ? static_cast<std::size_t>(size) : 0;
    Incoming().Put(op, {static_cast<const std::byte*>(body), length});
}

void wait_until_idle() {
    Incoming().WaitUntilIdle();
}

int get_cpu_freq(int core) {
    if (core < 0) return 0;
    const std::string folder = "/sys/devices/system/cpu/cpu" + std::to_string(core);
    long kilohertz = 0;
    if (std::ifstream(folder + "/cpufreq/scaling_cur_freq") >> kilohertz)
        return static_cast<int>(kilohertz / 1000);
    // without frequency control the list of processors still tells
    std::ifstream list("/proc/cpuinfo");
    int processor = -1;
    for (std::string line; std::getline(list, line);) {
        // Lines that do not match leave `processor` alone, so it still names the block when its
        // "cpu MHz" line comes. `atoi` drops the fraction: 2400.5 gives 2400.
        std::sscanf(line.c_str(), "processor : %d", &processor);
        const std::size_t colon = line.find(':');
        if (processor == core && line.starts_with("cpu MHz") && colon != line.npos)
            return std::atoi(&line[colon + 1]);
    }
    return 0;
}
