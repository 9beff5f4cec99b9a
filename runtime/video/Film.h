#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "runtime/draw/Image.h"

namespace rt {

struct FilmShape {
    int width = 0, height = 0;   // even numbers
    int bitRate = 0;             // a second
    int frameRate = 0;           // a second
};

/// A film being written: H.264 in an MP4 file, without sound.
class FilmWriter {
public:
    static constexpr int RoomBehind = 64;   // bytes that may be read
    virtual ~FilmWriter() = default;
    /// Four bytes a pixel, the bottom row first, and `RoomBehind` more; of another size it is fitted in.
    /// `seconds` since the film began: a picture stays until the next one, and one that comes too soon is
    /// left out.
    virtual void Add(const uint8_t* pixels, int width, int height, double seconds) = 0;
    /// Only now the file can be played.
    virtual void Finish() = 0;
};

/// A film being watched, picture by picture.
class FilmReader {
public:
    virtual ~FilmReader() = default;
    struct Picture {
        Image image;   // empty at the end
        double seconds = 0;
    };
    virtual Picture Next() = 0;
    virtual void Rewind() = 0;
    virtual double Length() const = 0;   // s
};

/// Any thread. All of this throws `std::runtime_error`; a `std::system_error` tells why a file could not be
/// read or written.
///
/// The codecs bring 130 libraries along, so they lie in a library of their own. The first film loads it,
/// which takes a tenth of a second, and it goes with the last one.
class Films {
public:
    static bool CanPlay();   // whether that library is there
    /// Between a film's writing and its showing: the library stays while this lives.
    static std::shared_ptr<void> Keep();
    static std::shared_ptr<FilmWriter> Write(const std::string& path, const FilmShape& shape);
    static std::shared_ptr<FilmReader> Read(const std::string& path);
};

}   // namespace rt
