/*
 * Decodes sound files with libsndfile out of a `std::istream`. The static functions are the
 * callbacks through which the decoder seeks, measures and reads, with the stream handed along as
 * `user`. The constructor opens the decoder and refuses unfit files, so reading and seeking start
 * from a valid handle.
 */
#include "runtime/audio/SoundFile.h"

#include "runtime/core/Error.h"

namespace rt {

/// A damaged head could ask for any size.
static constexpr sf_count_t mostSamples = 200'000'000;

static std::istream& Of(void* user) {
    auto& bytes = *static_cast<std::istream*>(user);
    bytes.clear();   // the decoder may look behind the end
    return bytes;
}

static sf_count_t Seek(sf_count_t offset, int from, void* user) {
    const auto base = from == SEEK_SET ? std::ios::beg : from == SEEK_CUR ? std::ios::cur : std::ios::end;
    return Of(user).seekg(offset, base).tellg();
}

// Puts the position back, since the decoder may ask in the middle of its reading.
static sf_count_t Length(void* user) {
    const sf_count_t place = Of(user).tellg(), length = Seek(0, SEEK_END, user);
    Seek(place, SEEK_SET, user);
    return length;
}

static sf_count_t ReadBytes(void* to, sf_count_t count, void* user) {
    return Of(user).read(static_cast<char*>(to), count).gcount();
}

static sf_count_t Tell(void* user) {
    return Of(user).tellg();
}

SoundFile::SoundFile(std::unique_ptr<std::istream> given, const std::string& name) : bytes(std::move(given)) {
    SF_VIRTUAL_IO access{Length, Seek, ReadBytes, nullptr, Tell};
    // The decoder keeps the raw pointer. `bytes` is declared before `sound`, so the stream
    // outlives the decoder that reads it.
    sound.reset(sf_open_virtual(&access, SFM_READ, &info, bytes.get()));
    if (!sound) throw DataError(name, sf_strerror(nullptr));
    if (info.channels < 1 || info.channels > 2 || info.samplerate < 1 || info.frames < 1 ||
        info.frames * info.channels > mostSamples)
        throw DataError(name, "neither mono nor stereo, or far too long");
}

std::string SoundFile::Comment() const {
    const char* comment = sf_get_string(sound.get(), SF_STR_COMMENT);
    return comment ? comment : "";
}

// Counts single values, not frames: half a second of stereo at 48000 Hz is 48000 values. `GoTo`
// counts frames.
size_t SoundFile::Read(std::span<int16_t> samples) {
    return static_cast<size_t>(
        sf_read_short(sound.get(), samples.data(), static_cast<sf_count_t>(samples.size())));
}

void SoundFile::GoTo(size_t frame) {
    sf_seek(sound.get(), static_cast<sf_count_t>(frame), SEEK_SET);
}

}   // namespace rt
