/*
 * Packs baked samples into 16-bit numbers, gives the value at any moment and turns a timeline into
 * bytes and back. A channel keeps the lowest value and a step for each component; `Sample` undoes
 * the packing and `Track::At` blends two neighbouring samples, but not across a cut. `Write` and
 * `Read` pass the same fields in the same order, so a change to one needs the same change in the
 * other. Whatever does not fit ends `Read` with a `DataError`.
 */
#include "runtime/motion/Timeline.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "runtime/core/Error.h"

namespace rt {
namespace {

constexpr std::string_view timelineMagic = "timeline1";
// The largest number in 16 bits: the lowest value of a component is stored as 0, the highest as
// 65535.
constexpr float channelSteps = 65535;

// Appends values as they lie in memory, without any conversion. So the format follows the byte
// order and type sizes of the machine, and a type with pointers inside must not be passed to it.
class TimelineWriter {
public:
    template <class T>
    void Plain(const T& value) {
        bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
    }
    template <class List>
    void Row(const List& list) {
        // The count is of elements, not of bytes, and the reader multiplies it by the same element
        // size.
        Plain(static_cast<uint32_t>(list.size()));
        bytes.append(reinterpret_cast<const char*>(list.data()), list.size() * sizeof list[0]);
    }
    std::string bytes{timelineMagic};
};

// Reads what `TimelineWriter` has written. `rest` is the part not yet read, a view of the caller's
// bytes, which must outlive the reader. Each copy is checked against it first.
class TimelineReader {
public:
    TimelineReader(std::string_view bytes, std::string_view file) : rest(bytes), file(file) {
        Need(rest.starts_with(timelineMagic));
        rest.remove_prefix(timelineMagic.size());
    }
    template <class T>
    void Plain(T& value) {
        Take(&value, sizeof value);
    }
    /// Of things that take at least a byte each.
    size_t Count() {
        uint32_t count = 0;
        Plain(count);
        // Stops a broken count before `resize` asks for gigabytes. For larger elements `Take` then
        // checks the exact size.
        Need(count <= rest.size());
        return count;
    }
    template <class List>
    void Row(List& list) {
        list.resize(Count());
        if (!list.empty()) Take(list.data(), list.size() * sizeof list[0]);
    }
    void Need(bool holds) const {
        if (!holds) throw DataError(file, "is no timeline, or is cut short");
    }

private:
    void Take(void* to, size_t size) {
        Need(size <= rest.size());
        std::memcpy(to, rest.data(), size);
        rest.remove_prefix(size);
    }
    std::string_view rest, file;
};

}   // namespace

// The order matters: signs are made alike first, then the range of each component is measured,
// then the numbers are packed. An empty list is not allowed, as it has no lowest or highest value.
Timeline::Channel::Channel(Kind kind, std::string node, std::span<const Value> given)
    : kind(kind), node(std::move(node)) {
    std::vector<Value> values(given.begin(), given.end());
    const int width = Width();
    if (kind == Kind::Rotation) {   // q and -q are one rotation; neighbours must blend the short way
        for (size_t place = 1; place < values.size(); ++place) {
            float dot = 0;
            // The neighbour before has already been turned where needed, so the choice runs on
            // through the whole row. After (0, 0, 0, 1) a sample (0, 0, 0, -1) gives -1 and
            // becomes (0, 0, 0, 1).
            for (int part = 0; part < width; ++part) dot += values[place][part] * values[place - 1][part];
            if (dot >= 0) continue;
            for (float& number : values[place]) number = -number;
        }
    }
    for (int part = 0; part < width; ++part) {
        const auto [low, high] = std::ranges::minmax(values, {}, [&](const Value& v) { return v[part]; });
        least[part] = low[part];
        // For values from 0 to 10 a step is about 0.00015; 2.5 is stored as 16384 and read back as
        // about 2.50004.
        step[part] = (high[part] - low[part]) / channelSteps;
    }
    // Nothing changes in any component, so one sample is enough: `Sample` clamps every place to
    // it.
    if (step == Value{}) values.resize(1);
    for (const Value& value : values)
        for (int part = 0; part < width; ++part)
            numbers.push_back(step[part] > 0 ? uint16_t(std::lround((value[part] - least[part]) / step[part]))
                                             : 0);
}

int Timeline::Channel::Width() const {
    return kind == Kind::Rotation ? 4 : kind == Kind::Position || kind == Kind::Scale ? 3 : 1;
}

Timeline::Channel::Value Timeline::Channel::Sample(int place) const {
    const int width = Width();
    // `numbers` holds the samples one after another, `width` numbers each. At least one whole
    // sample must be there, or the clamp has no valid range.
    const uint16_t* sample = &numbers[std::clamp(place, 0, int(numbers.size()) / width - 1) * width];
    Value value{};
    for (int part = 0; part < width; ++part) value[part] = least[part] + step[part] * sample[part];
    return value;
}

Timeline::Channel::Value Timeline::Track::At(const Channel& channel, float time) const {
    // The small addition catches rounding: 2.9999998 still counts as sample 3, not as 2, which
    // matters where nothing blends.
    const float at = std::max(time, 0.f) * sampleRate + 1e-3f;
    int before = static_cast<int>(at);
    if (channel.kind == Channel::Kind::Active || channel.kind == Channel::Kind::Shape)
        return channel.Sample(before);
    // Up to a cut the motion runs on as it was.
    if (std::ranges::binary_search(cuts, before + 1)) {
        if (std::ranges::binary_search(cuts, before)) return channel.Sample(before);
        --before;
    }
    Channel::Value value = channel.Sample(before);
    const Channel::Value after = channel.Sample(before + 1);
    for (size_t part = 0; part < value.size(); ++part)
        value[part] = Lerp(value[part], after[part], at - float(before));
    return value;
}

// Mutes are not written, so a timeline that is read begins with all tracks audible to the
// director. The argument of each marker must hold a text, otherwise `std::get` throws.
std::string Timeline::Write() const {
    TimelineWriter out;
    out.Plain(duration);
    out.Plain(frameRate);
    out.Plain(static_cast<uint32_t>(tracks.size()));
    for (const Track& track : tracks) {
        for (const std::string* text : {&track.name, &track.group, &track.stream}) out.Row(*text);
        out.Plain(track.offsetPosition);
        out.Plain(track.offsetRotation);
        out.Row(track.cuts);
        out.Plain(static_cast<uint32_t>(track.channels.size()));
        for (const Channel& channel : track.channels) {
            out.Plain(channel.kind);
            out.Row(channel.node);
            out.Plain(channel.least);
            out.Plain(channel.step);
            out.Row(channel.numbers);
        }
        out.Plain(static_cast<uint32_t>(track.markers.size()));
        for (const Clip::Event& marker : track.markers) {
            out.Plain(marker.time);
            out.Row(marker.method);
            out.Row(std::get<std::string>(marker.argument));
        }
    }
    return std::move(out.bytes);
}

std::shared_ptr<Timeline> Timeline::Read(std::string_view bytes, std::string_view file) {
    TimelineReader in(bytes, file);
    auto timeline = std::make_shared<Timeline>();
    in.Plain(timeline->duration);
    in.Plain(timeline->frameRate);
    // Written as conditions that must hold, so a duration or frame rate that is not a number is
    // refused too.
    in.Need(timeline->duration >= 0 && timeline->duration < 3600 && timeline->frameRate >= 1);
    for (size_t left = in.Count(); left > 0; --left) {
        Track& track = timeline->tracks.emplace_back();
        for (std::string* text : {&track.name, &track.group, &track.stream}) in.Row(*text);
        in.Plain(track.offsetPosition);
        in.Plain(track.offsetRotation);
        in.Row(track.cuts);
        for (size_t channels = in.Count(); channels > 0; --channels) {
            Channel& channel = track.channels.emplace_back();
            in.Plain(channel.kind);
            in.Row(channel.node);
            in.Plain(channel.least);
            in.Plain(channel.step);
            in.Row(channel.numbers);
            // `Sample` divides by the width and needs one whole sample, so a rotation with fewer
            // than four numbers is refused here.
            in.Need(channel.kind <= Channel::Kind::Shape && int(channel.numbers.size()) >= channel.Width());
        }
        for (size_t markers = in.Count(); markers > 0; --markers) {
            Clip::Event& marker = track.markers.emplace_back();
            in.Plain(marker.time);
            in.Row(marker.method);
            in.Row(marker.argument.emplace<std::string>());
        }
    }
    return timeline;
}

// An estimate: the packed numbers make up the bulk, while names, cuts and markers are not counted.
size_t Timeline::Bytes() const {
    size_t bytes = sizeof *this;
    for (const Track& track : tracks)
        for (const Channel& channel : track.channels) bytes += sizeof channel + 2 * channel.numbers.size();
    return bytes;
}

}   // namespace rt
