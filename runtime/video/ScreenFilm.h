#pragma once

#include <array>
#include <condition_variable>
#include <deque>
#include <optional>
#include <string>
#include <thread>

#include "runtime/core/Locked.h"
#include "runtime/draw/gpu/GpuObject.h"
#include "runtime/video/Film.h"

namespace rt {

/// Films the screen at the speed of game time, without what is below a `UiUnfilmed`. Main thread; another one
/// encodes.
///
/// The main thread never waits: the driver copies a picture into one of a few buffers, and that thread reads
/// it there. With all of them taken the picture is left out.
class ScreenFilm {
public:
    enum class State { Opening, Ready, Filming, Finishing, Done, Failed };

    ScreenFilm(std::string path, const FilmShape& shape);
    /// A film that is not done leaves no file.
    ~ScreenFilm();
    ScreenFilm(const ScreenFilm&) = delete;

    State Now() { return work.Lock()->state; }
    const std::string& Path() const { return path; }
    /// Once it has failed.
    std::string Reason() { return work.Lock()->reason; }
    bool HadNoRoom() { return work.Lock()->hadNoRoom; }

    void Begin();   // once it is ready
    void End();     // takes no further picture, and finishes the file
    /// Until the other thread has nothing to do.
    void Settle();

    /// Of a film that a killed game has left in this folder.
    static void DeleteUnfinished(const std::string& folder);

private:
    struct Picture {
        int buffer = 0;
        const uint8_t* pixels = nullptr;
        int width = 0, height = 0;
        double seconds = 0;
    };
    /// A picture on its way from the driver to the other thread.
    struct Buffer {
        GpuObject memory;
        size_t size = 0;
        void* filled = nullptr;   // the driver's sign; none: free, or already handed over
        bool isHandedOver = false;
        Picture picture;
    };
    struct Work {
        State state = State::Opening;
        std::deque<Picture> pictures;   // to be encoded
        std::deque<int> emptied;        // buffers that are no longer read
        bool isBusy = true, isGivenUp = false;
        std::string reason;
        bool hadNoRoom = false;
    };

    void TakePicture();
    void ReadScreen(Buffer& buffer);
    void HandOver(bool waits);
    void TakeBack();
    void Encode();
    void WriteFilm();
    std::optional<Picture> NextPicture();

    const std::string path, unfinished;
    const FilmShape shape;
    std::array<Buffer, 4> buffers;
    double began = 0;    // game time
    int64_t last = -1;   // the picture that was taken last, counted by the frame rate

    Locked<Work> work;
    std::condition_variable changed;
    std::jthread thread;   // last: ends before what it uses
};

}   // namespace rt
