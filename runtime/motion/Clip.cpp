/*
 * Reads clips from JSON, evaluates their tracks and keeps their events in order of time. The text
 * is first read into plain structs and checked, and only then moved into a Clip, so a bad file
 * throws before a clip exists. Track::At does no checks of its own and leans on those made in
 * Read: at least one key, equal key sizes and times that do not fall.
 */
#include "runtime/motion/Clip.h"

#include <algorithm>
#include <cmath>

#include "runtime/core/Error.h"
#include "runtime/core/Json.h"

namespace rt {

namespace {

/// As files write it.
struct EventText {
    float time = 0;
    std::string method;
    std::string text;   // the argument, unless it is empty
    float number = 0;
    static void Describe(Fields<EventText>& saved) {
        saved("time", &EventText::time);
        saved("method", &EventText::method);
        saved("text", &EventText::text);
        saved("number", &EventText::number);
    }
};

struct ClipText {
    float length = 0;
    bool loops = false;
    std::vector<Clip::Track> tracks;
    std::vector<EventText> events;
    static void Describe(Fields<ClipText>& saved) {
        saved("length", &ClipText::length);
        saved("loops", &ClipText::loops);
        saved("tracks", &ClipText::tracks);
        saved("events", &ClipText::events);
    }
};

}   // namespace

void Clip::Track::Describe(Fields<Track>& saved) {
    saved("node", &Track::node);
    saved("property", &Track::property);
    saved("keys", &Track::keys);
    saved("isSmooth", &Track::isSmooth);
}

std::array<float, 4> Clip::Track::At(float time) const {
    std::array<float, 4> value{};
    // Finds the first key later than the time. Before the first key and from the last one on, both
    // ends become the same key, the share is 0 and that key's value holds.
    const auto after = std::find_if(keys.begin(), keys.end(), [&](const auto& key) { return key[0] > time; });
    const auto& to = after == keys.end() ? keys.back() : *after;
    const auto& from = after == keys.begin() ? to : after[-1];
    // Two keys may have the same time, which makes a jump: at that time the later one already
    // counts as `from`.
    float share = to[0] > from[0] ? (time - from[0]) / (to[0] - from[0]) : 0;
    // Eases in and out: a share of 0.25 becomes about 0.156, while 0, 0.5 and 1 stay.
    if (isSmooth) share = share * share * (3 - 2 * share);
    // Place 0 of a key is its time, so values start at 1. Parts the track does not have stay 0.
    for (size_t part = 1; part < from.size(); ++part) value[part - 1] = Lerp(from[part], to[part], share);
    return value;
}

std::shared_ptr<Clip> Clip::Read(std::string_view text, std::string_view file) {
    ClipText read;
    FromJson(text, read, file);
    // Written as a negation so that NaN is refused as well.
    if (!(read.length >= 0)) throw DataError(file, "a clip has no negative length");
    for (const Track& track : read.tracks) {
        const auto where = "track " + track.node + "." + track.property + ": ";
        if (track.keys.empty()) throw DataError(file, where + "no keys");
        for (const auto& key : track.keys)
            if (key.size() < 2 || key.size() > 5 || key.size() != track.keys[0].size())
                throw DataError(file, where + "each key is a time and the same one to four numbers");
        if (!std::is_sorted(track.keys.begin(), track.keys.end(),
                            [](const auto& a, const auto& b) { return a[0] < b[0]; }))
            throw DataError(file, where + "times must rise");
    }
    auto clip = std::make_shared<Clip>();
    clip->length = read.length;
    // A clip of length 0 does not loop, because playing loops divides by the length.
    clip->loops = read.loops && read.length > 0;
    clip->tracks = std::move(read.tracks);
    for (const EventText& event : read.events)
        clip->AddEvent(event.time, event.method,
                       event.text.empty() ? Value(event.number) : Value(event.text));
    return clip;
}

size_t Clip::Bytes() const {
    size_t numbers = 0;
    // The first key stands for all of its track, since Read demands equal sizes. Events and names
    // are not counted.
    for (const Track& track : tracks)
        numbers += track.keys.size() * (track.keys.empty() ? 0 : track.keys[0].size());
    return numbers * sizeof(float);
}

int Clip::AddEvent(float time, std::string_view method, Value argument) {
    const int number = ++lastNumber;
    const auto later =
        std::find_if(events.begin(), events.end(), [&](const Event& event) { return event.time > time; });
    // Inserting before the first later event puts events of equal time in the order they were
    // added.
    events.insert(later, {time, std::string(method), std::move(argument), number});
    return number;
}

void Clip::RemoveEvent(int number) {
    // A number that is not there removes nothing.
    std::erase_if(events, [&](const Event& event) { return event.number == number; });
}

}   // namespace rt
