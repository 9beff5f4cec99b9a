/*
 * Films the screen into a file, with the reading on the main thread and the encoding on another.
 * TakePicture starts a copy into a free buffer, HandOver maps the buffers that the driver has
 * filled and queues them, and WriteFilm encodes them and returns their numbers through emptied,
 * for TakeBack to unmap. The threads meet in work, under its lock, and wake each other through
 * changed. Begin has an effect only once the encoder has opened its file, and End lets it finish
 * what is queued.
 */
#include "runtime/video/ScreenFilm.h"

#include <GLES3/gl31.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cmath>
#include <filesystem>
#include <system_error>
#include <utility>

#include "runtime/core/Clock.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/ui/Canvas.h"

namespace rt {

namespace {

constexpr const char* unfinishedEnding = ".part";

}   // namespace

ScreenFilm::ScreenFilm(std::string path, const FilmShape& shape)
    : path(std::move(path)), unfinished(this->path + unfinishedEnding), shape(shape) {
    thread = std::jthread([this] { Encode(); });
}

ScreenFilm::~ScreenFilm() {
    // First of all, so that no further picture is taken while the object goes. Giving up then
    // wakes the encoder if it waits for pictures.
    Ui::Filming().Remove(this, &ScreenFilm::TakePicture);
    work.Lock()->isGivenUp = true;
    changed.notify_all();
    thread.join();   // it reads the buffers
    for (const Buffer& buffer : buffers)
        if (buffer.filled && buffer.memory) glDeleteSync(static_cast<GLsync>(buffer.filled));
}

void ScreenFilm::DeleteUnfinished(const std::string& folder) {
    namespace fs = std::filesystem;
    using namespace std::chrono_literals;
    std::error_code failed;   // another game may film at this moment
    // A file written to within the last minute may belong to a film still being made, so it stays.
    for (fs::directory_iterator entry(folder, failed), end; !failed && entry != end; entry.increment(failed))
        if (entry->path().extension() == unfinishedEnding &&
            fs::file_time_type::clock::now() - entry->last_write_time(failed) > 1min && !failed)
            fs::remove(entry->path(), failed);
}

void ScreenFilm::Begin() {
    auto access = work.Lock();
    if (access->state != State::Ready) return;
    access->state = State::Filming;
    began = Clock::GameTime();
    Ui::Filming().Add(this, &ScreenFilm::TakePicture);
}

void ScreenFilm::End() {
    Ui::Filming().Remove(this, &ScreenFilm::TakePicture);
    // Must come before Finishing: the encoder stops once it sees that state with an empty queue,
    // and later pictures would be lost.
    HandOver(true);
    // An encoder that has already ended keeps its result; with Finishing written over it, Settle
    // would wait for good.
    if (auto access = work.Lock(); access->state < State::Finishing) access->state = State::Finishing;
    changed.notify_all();
}

void ScreenFilm::Settle() {
    auto access = work.Lock();
    access.Wait(changed, [&] {
        return !access->isBusy && access->pictures.empty() && access->state != State::Finishing;
    });
}

// ---- The main thread ----

void ScreenFilm::TakePicture() {
    HandOver(false);
    TakeBack();
    const double rate = shape.frameRate;
    // The quarter lets a frame come slightly early: at 30 a second, 0.032 s gives 0.96 + 0.25 and
    // counts as picture 1. Without it that frame would fall to picture 0 and be skipped as already
    // taken.
    const auto due = static_cast<int64_t>(std::floor((Clock::GameTime() - began) * rate + 0.25));
    const Gpu* gpu = Gpu::Current();
    if (due <= last || !gpu || !gpu->isWatched) return;
    const auto free = std::ranges::find_if(
        buffers, [](const Buffer& buffer) { return !buffer.filled && !buffer.isHandedOver; });
    // With all buffers in use the picture is left out, so the game doesn't wait for the encoder.
    // As last is still unchanged, the next frame may try for the same picture.
    if (free == buffers.end()) return;
    last = due;
    free->picture = {.buffer = int(free - buffers.begin()), .seconds = double(due) / rate};
    ReadScreen(*free);
}

void ScreenFilm::ReadScreen(Buffer& buffer) {
    const RenderTarget& screen = Gpu::Current()->Screen();
    // Clears the lowest bit to keep the sizes even: 1367 becomes 1366.
    buffer.picture.width = screen.Width() & ~1;
    buffer.picture.height = screen.Height() & ~1;
    const size_t size = size_t(buffer.picture.width) * buffer.picture.height * 4 + FilmWriter::RoomBehind;
    if (!buffer.memory) buffer.memory = GpuObject::Create(GpuObject::Kind::Buffer);
    glBindBuffer(GL_PIXEL_PACK_BUFFER, buffer.memory.Name());
    if (std::exchange(buffer.size, size) != size)
        glBufferData(GL_PIXEL_PACK_BUFFER, GLsizeiptr(size), nullptr, GL_STREAM_READ);
    {
        const RenderTarget::Use use(screen);
        // While a pack buffer is bound, the null pointer means offset 0 in it. The copy can go on
        // after the call returns, and the fence below tells when it is complete.
        glReadPixels(0, 0, buffer.picture.width, buffer.picture.height, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    }
    glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
    buffer.filled = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
}

/// What the driver has filled.
void ScreenFilm::HandOver(bool waits) {
    for (Buffer& buffer : buffers) {
        if (!buffer.filled || !buffer.memory) continue;
        const auto sign = static_cast<GLsync>(buffer.filled);
        constexpr GLuint64 longest = 1'000'000'000;   // ns
        // With a timeout of 0 this only asks. The flush makes sure that the fence reaches the GPU;
        // otherwise it might never be signalled.
        const GLenum result = glClientWaitSync(sign, GL_SYNC_FLUSH_COMMANDS_BIT, waits ? longest : 0);
        if (result == GL_TIMEOUT_EXPIRED) continue;
        glDeleteSync(sign);
        buffer.filled = nullptr;
        glBindBuffer(GL_PIXEL_PACK_BUFFER, buffer.memory.Name());
        buffer.picture.pixels = static_cast<const uint8_t*>(
            glMapBufferRange(GL_PIXEL_PACK_BUFFER, 0, GLsizeiptr(buffer.size), GL_MAP_READ_BIT));
        glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
        // If mapping fails, the buffer counts as free again and only this picture is lost.
        if (!buffer.picture.pixels) continue;
        buffer.isHandedOver = true;
        work.Lock()->pictures.push_back(buffer.picture);
        changed.notify_all();
    }
}

void ScreenFilm::TakeBack() {
    for (const int emptied : std::exchange(work.Lock()->emptied, {})) {
        // The buffer must be unmapped before glReadPixels may write to it again.
        buffers[emptied].isHandedOver = false;
        glBindBuffer(GL_PIXEL_PACK_BUFFER, buffers[emptied].memory.Name());
        glUnmapBuffer(GL_PIXEL_PACK_BUFFER);
        glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
    }
}

// ---- The other thread ----

void ScreenFilm::Encode() {
    State end = State::Failed;
    std::string reason;
    bool hadNoRoom = false;
    try {
        WriteFilm();
        end = State::Done;
    } catch (const std::system_error& error) {
        reason = error.what();
        // A used-up disk quota and a file above the size limit count as lack of room, just like a
        // full disk.
        hadNoRoom = error.code() == std::errc::no_space_on_device || error.code().value() == EDQUOT ||
                    error.code() == std::errc::file_too_large;
    } catch (const std::exception& error) {
        reason = error.what();
    }
    if (end == State::Failed) unlink(unfinished.c_str());
    auto access = work.Lock();
    access->state = end;
    access->reason = reason;
    access->hadNoRoom = hadNoRoom;
    // Nobody will take these pictures any more, and Settle waits until the queue is empty and
    // isBusy is off.
    access->pictures.clear();
    access->isBusy = false;
    changed.notify_all();
}

void ScreenFilm::WriteFilm() {
    auto writer = Films::Write(unfinished, shape);
    // End may have come while the file was being opened; Finishing must not be turned back into
    // Ready.
    if (auto access = work.Lock(); access->state == State::Opening) access->state = State::Ready;
    while (const auto picture = NextPicture()) {
        writer->Add(picture->pixels, picture->width, picture->height, picture->seconds);
        work.Lock()->emptied.push_back(picture->buffer);
    }
    // NextPicture returns nothing both at the end and on giving up. Throwing here makes Encode
    // delete the unfinished file.
    if (work.Lock()->isGivenUp) throw std::runtime_error("given up");
    writer->Finish();
    writer.reset();
    // The film gets its real name only when it is complete, so a broken one never stands at path.
    std::filesystem::rename(unfinished, path);
}

std::optional<ScreenFilm::Picture> ScreenFilm::NextPicture() {
    auto access = work.Lock();
    // Asking for the next picture means that the previous one is written, which Settle may be
    // waiting for.
    access->isBusy = false;
    changed.notify_all();
    access.Wait(changed, [&] {
        return access->isGivenUp || !access->pictures.empty() || access->state == State::Finishing;
    });
    access->isBusy = true;
    // Finishing alone doesn't end the film: queued pictures are still returned one by one. Giving
    // up drops them.
    if (access->isGivenUp || access->pictures.empty()) return std::nullopt;
    const Picture picture = access->pictures.front();
    access->pictures.pop_front();
    return picture;
}

}   // namespace rt
