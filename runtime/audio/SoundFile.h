#pragma once

#include <sndfile.h>

#include <cstdint>
#include <istream>
#include <memory>
#include <span>
#include <string>

namespace rt {

/// The samples of a sound file, read from the start piece by piece.
class SoundFile {
public:
    /// Throws `DataError`. `name` is for the message.
    SoundFile(std::unique_ptr<std::istream> bytes, const std::string& name);

    size_t Frames() const { return static_cast<size_t>(info.frames); }
    int Channels() const { return info.channels; }
    int Rate() const { return info.samplerate; }
    std::string Comment() const;

    /// Returns how many came: fewer at the end.
    size_t Read(std::span<int16_t> samples);
    void GoTo(size_t frame);

private:
    std::unique_ptr<std::istream> bytes;
    SF_INFO info{};
    std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> sound{nullptr, sf_close};
};

}   // namespace rt
