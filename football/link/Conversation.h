#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>

#include "football/Match.h"
#include "football/link/Frame.h"

namespace football {

/// One game's talk with the engine, without threads: takes the game's messages one by one and answers through
/// a reader. Frames are simulated only when they are asked for, so the same messages always give the same
/// answers. Whatever makes no sense is logged and ignored.
class Conversation {
public:
    using Reader = std::function<void(uint16_t op, std::span<const std::byte> body)>;
    using Logger = std::function<void(const char* line)>;

    Conversation(Reader reader, Logger logger);
    ~Conversation();
    Conversation(const Conversation&) = delete;
    Conversation& operator=(const Conversation&) = delete;

    /// False after a stop message.
    [[nodiscard]] bool Hear(uint16_t op, std::span<const std::byte> body);

    const Match& Playing() const { return match; }

    /// For long runs that look at few frames: posing the men costs twice as much as playing, and changes
    /// nothing.
    void SendEveryNthFrame(int spacing) { frameSpacing = spacing; }

private:
    struct Messages;   // kept, so that reading and writing them does not allocate

    void StartMatch(std::span<const std::byte> body);
    void SendFrames(int count);
    void Foresee();
    void SendReports();
    void SendReport(const Report& report);
    void Answer();
    void SendKeys();
    template <typename Message>
    void Send(uint16_t op, const Message& message);

    Reader reader;
    Logger logger;
    Match match;
    State present;   // while it foresees
    FrameWriter frames;
    std::unique_ptr<Messages> messages;
    int matches = 0;
    bool running = false;       // a level is loaded and may play
    bool hasForeseen = false;   // nothing has been said since that could change it
    int64_t stepped = 0, frameSpacing = 1;
    int64_t started = 0;   // wall clock, ns; only for the speed that the game is told
};

/// Whether these are the contents of a stop message.
bool IsStop(uint16_t op, std::span<const std::byte> body);

}   // namespace football
