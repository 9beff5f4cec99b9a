/*
 * Turns a text of keyed movements into sampled clips, packs them into bytes and back, and holds
 * the set in use. CompileMotions feeds the lines of one clip to a Draft, which draws curves
 * through the keys and samples them at a fixed step; AddClip then stores the clip, followed by its
 * mirror image if it is two-sided. PackMotions and UnpackMotions must handle the same fields in
 * the same order. UseMotions installs a set that CurrentMotions hands out, and Clip::At reads a
 * posture between two samples.
 */
#include "football/bodies/Motions.h"

#include <array>
#include <cstring>
#include <map>
#include <memory>
#include <sstream>
#include <stdexcept>

namespace football {
namespace {

constexpr char Magic[8] = {'m', 'o', 't', 'i', 'o', 'n', 's', '1'};
// The number of clips includes mirror images and is checked when unpacking. The length bounds a
// key's frame on either side of 0 when compiling.
constexpr int MostClips = 1000, LongestClip = 3000;

/// A named group of a posture's numbers. The first `metres` of them are lengths, the others degrees.
struct Track {
    const char* name;
    int first, count, metres;
};
// `first` is an index into the posture's floats, so this table must follow the order of Posture's
// members. For "rfoot", numbers 25 to 27 are metres, 28 and 29 angles.
constexpr Track Tracks[] = {
    {"place", 0, 3, 3}, {"hips", 3, 3, 0},  {"chest", 6, 3, 0},  {"head", 9, 3, 0},
    {"larm", 12, 4, 0}, {"rarm", 16, 4, 0}, {"lfoot", 20, 5, 3}, {"rfoot", 25, 5, 3},
};

struct Key {
    float frame;
    std::array<float, 5> value;
};

/// A smooth curve through the keys that mention a track; level at both ends.
float Curve(const std::vector<Key>& keys, int number, float frame) {
    // Outside its keys a track holds its first or last value. There must be at least one key;
    // these two lines also make sure that the search below ends.
    if (frame <= keys.front().frame) return keys.front().value[number];
    if (frame >= keys.back().frame) return keys.back().value[number];
    std::size_t i = 1;
    while (keys[i].frame < frame) ++i;
    const auto slope = [&](std::size_t k) {
        if (k == 0 || k + 1 == keys.size()) return 0.0f;
        const float before =
            (keys[k].value[number] - keys[k - 1].value[number]) / (keys[k].frame - keys[k - 1].frame);
        const float after =
            (keys[k + 1].value[number] - keys[k].value[number]) / (keys[k + 1].frame - keys[k].frame);
        if (before * after <= 0) return 0.0f;   // a turning point is a key: nothing shoots past it
        // The harmonic mean stays near the flatter side: slopes of 1 and 3 give 1.5. That keeps
        // the curve from overshooting between keys.
        return 2 * before * after / (before + after);
    };
    const Key &a = keys[i - 1], &b = keys[i];
    const float length = b.frame - a.frame, t = (frame - a.frame) / length, t2 = t * t, t3 = t2 * t;
    return a.value[number] * (2 * t3 - 3 * t2 + 1) + slope(i - 1) * length * (t3 - 2 * t2 + t) +
           b.value[number] * (3 * t2 - 2 * t3) + slope(i) * length * (t3 - t2);
}

/// One clip's text on its way to samples.
class Draft {
public:
    explicit Draft(Clip clip) : clip(std::move(clip)) {}

    void ReadKey(float frame, std::istream& words) {
        std::string name;
        // Just the front and the back matter: they are the lowest and the highest frame so far. A
        // line with a frame but no parts still lengthens the clip.
        if (frames.empty() || frame < frames.front()) frames.insert(frames.begin(), frame);
        if (frame > frames.back()) frames.push_back(frame);
        while (words >> name) {
            const Track* track = nullptr;
            for (const Track& known : Tracks)
                if (name == known.name) track = &known;
            if (!track) throw std::runtime_error("unknown part \"" + name + "\"");
            Key key{frame, {}};
            for (int i = 0; i < track->count; ++i) {
                if (!(words >> key.value[i]))
                    throw std::runtime_error("too few numbers for \"" + name + "\"");
                if (i >= track->metres) key.value[i] = Radians(key.value[i]);
            }
            auto& keys = tracks[track];
            // Frames must rise strictly within a track, since Curve divides by their distance.
            // Different tracks may have keys at different frames.
            if (!keys.empty() && keys.back().frame >= frame)
                throw std::runtime_error("keys must follow each other");
            keys.push_back(key);
        }
    }

    Clip Finish() {
        // A gait clip has no samples, and At answers with a default posture for it.
        if (clip.kind == Clip::Gait) return std::move(clip);
        if (frames.empty()) throw std::runtime_error("clip \"" + clip.name + "\" has no keys");
        clip.first = static_cast<int>(frames.front());
        clip.last = static_cast<int>(frames.back());
        // Runs on until a sample lies at or beyond the last key. With a step of 2 and keys from 0
        // to 5, the samples are at 0, 2, 4 and 6, the last one holding the values of frame 5.
        for (int frame = clip.first; frame < clip.last + Clip::Step; frame += Clip::Step) {
            Posture posture;
            for (const auto& [track, keys] : tracks)
                for (int i = 0; i < track->count; ++i)
                    posture.begin()[track->first + i] = Curve(keys, i, static_cast<float>(frame));
            clip.samples.push_back(posture);
        }
        return std::move(clip);
    }

private:
    Clip clip;
    std::vector<float> frames;
    std::map<const Track*, std::vector<Key>> tracks;
};

void AddClip(Motions& motions, Clip clip, bool twoSided) {
    if (motions.Find(clip.name) >= 0) throw std::runtime_error("second clip \"" + clip.name + "\"");
    const int number = static_cast<int>(motions.clips.size());
    // The mirror image goes directly behind its clip, so both numbers are known beforehand: clip 4
    // points to 5, and 5 back to 4.
    if (twoSided) clip.mirror = number + 1;
    motions.clips.push_back(clip);
    if (!twoSided) return;
    clip.name += "_mirror";
    clip.mirror = number;
    clip.isMirror = true;
    for (Posture& posture : clip.samples) posture = Mirrored(posture);
    motions.clips.push_back(std::move(clip));
}

/// Plain numbers and texts, one after the other.
class Writer {
public:
    template <typename T>
    void Put(const T& value) {
        // Copies the bytes as they lie in memory, so it suits plain values without pointers, and
        // the reader must use the same types and byte order.
        data.append(reinterpret_cast<const char*>(&value), sizeof value);
    }
    void Put(std::string_view text) {
        Put(static_cast<uint16_t>(text.size()));
        data.append(text);
    }
    std::string data;
};

class Reader {
public:
    explicit Reader(std::span<const char> data) : data(data) {}

    template <typename T>
    T Get() {
        T value{};
        Copy(&value, sizeof value);
        return value;
    }
    std::string Text() {
        std::string text(Get<uint16_t>(), '\0');
        Copy(text.data(), text.size());
        return text;
    }
    void Copy(void* to, std::size_t size) {
        // After one failure nothing more is read and Get returns zeros, so callers can read
        // several fields and look at `ok` afterwards.
        if (!ok || size > data.size()) {
            ok = false;
            return;
        }
        if (size == 0) return;   // there may be no memory at all
        std::memcpy(to, data.data(), size);
        data = data.subspan(size);
    }
    bool ok = true;
    std::span<const char> data;
};

Motions& Current() {
    static Motions motions;
    return motions;
}

}   // namespace

Posture Clip::At(float frame) const {
    if (samples.empty()) return {};
    // Frames before or after the clip give its first or last sample. With `first` 10 and a step of
    // 2, frame 13 becomes 1.5: half way between samples 1 and 2.
    const float at = std::clamp((frame - first) / Step, 0.0f, static_cast<float>(samples.size() - 1));
    const std::size_t i = static_cast<std::size_t>(at);
    Posture posture = samples[i];
    if (i + 1 == samples.size()) return posture;
    const float share = at - static_cast<float>(i);
    const float* next = samples[i + 1].begin();
    for (float& value : posture) value += (*next++ - value) * share;
    return posture;
}

int Motions::Find(std::string_view name) const {
    for (std::size_t i = 0; i < clips.size(); ++i)
        if (clips[i].name == name) return static_cast<int>(i);
    return -1;
}

// Null for a number outside the list, such as the -1 of Find. The pointer leads into the vector
// and dies when clips are added or the set is replaced.
const Clip* Motions::Get(int number) const {
    return number >= 0 && number < static_cast<int>(clips.size()) ? &clips[number] : nullptr;
}

std::string Motions::Names() const {
    std::string names;
    for (const Clip& clip : clips) names += clip.name + "\n";
    return names;
}

Motions CompileMotions(std::string_view text) {
    Motions motions;
    std::unique_ptr<Draft> draft;
    bool twoSided = false;
    const auto finish = [&] {
        if (draft) AddClip(motions, draft->Finish(), twoSided);
        draft.reset();
    };
    std::istringstream lines{std::string(text)};
    lines.imbue(std::locale::classic());
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        ++number;
        std::istringstream words(line.substr(0, line.find('#')));
        words.imbue(std::locale::classic());
        std::string first;
        if (!(words >> first)) continue;
        try {
            if (first != "clip") {
                std::size_t read = 0;
                // std::stof throws if there is no number at all, and the handler below adds the
                // line to its message. `read` catches leftovers, as in "12x".
                const float frame = std::stof(first, &read);
                if (!draft || read != first.size()) throw std::runtime_error("expected a frame's number");
                if (std::fabs(frame) > LongestClip) throw std::runtime_error("clip too long");
                draft->ReadKey(frame, words);
                continue;
            }
            // The previous clip must be finished before `twoSided` is overwritten for the new one.
            finish();
            static const std::map<std::string, Clip::Kind> kinds{
                {"gait", Clip::Gait}, {"upper", Clip::Upper}, {"foot", Clip::Foot}, {"whole", Clip::Whole}};
            Clip clip;
            std::string kind, sides;
            words >> clip.name >> kind;
            twoSided = (words >> sides) && sides == "sided";
            if (!kinds.contains(kind)) throw std::runtime_error("unknown kind \"" + kind + "\"");
            clip.kind = kinds.at(kind);
            draft = std::make_unique<Draft>(std::move(clip));
        } catch (const std::exception& error) {
            throw std::runtime_error("motions, line " + std::to_string(number) + ": " + error.what());
        }
    }
    // No further "clip" line follows the last clip, so it is finished here.
    finish();
    return motions;
}

std::string PackMotions(const Motions& motions) {
    Writer writer;
    writer.data.assign(Magic, sizeof Magic);
    writer.Put(static_cast<uint16_t>(motions.clips.size()));
    for (const Clip& clip : motions.clips) {
        // The explicit view selects the overload for texts. A std::string would match the template
        // exactly, and its internal bytes would be written instead of its characters.
        writer.Put(std::string_view(clip.name));
        writer.Put(clip.kind);
        writer.Put(static_cast<int16_t>(clip.mirror));
        writer.Put(static_cast<uint8_t>(clip.isMirror));
        writer.Put(static_cast<int16_t>(clip.first));
        writer.Put(static_cast<int16_t>(clip.last));
        writer.Put(static_cast<uint16_t>(clip.samples.size()));
        for (const Posture& posture : clip.samples) writer.Put(posture);
    }
    return writer.data;
}

bool UnpackMotions(std::span<const char> data, Motions& motions) {
    // The old content is gone even if the data is refused, and a refusal may leave some clips
    // behind: the result counts only when this returns true.
    motions = {};
    if (data.size() < sizeof Magic || std::memcmp(data.data(), Magic, sizeof Magic) != 0) return false;
    Reader reader(data.subspan(sizeof Magic));
    const int count = reader.Get<uint16_t>();
    if (count > MostClips) return false;
    for (int i = 0; i < count && reader.ok; ++i) {
        Clip& clip = motions.clips.emplace_back();
        clip.name = reader.Text();
        clip.kind = reader.Get<Clip::Kind>();
        clip.mirror = reader.Get<int16_t>();
        clip.isMirror = reader.Get<uint8_t>() != 0;
        clip.first = reader.Get<int16_t>();
        clip.last = reader.Get<int16_t>();
        const std::size_t samples = reader.Get<uint16_t>();
        // The size must be compared before the resize, so that a wrong count cannot claim more
        // memory than there is data. A negative mirror passes, as a clip need not have one.
        if (clip.kind > Clip::Whole || clip.mirror >= count || samples * sizeof(Posture) > reader.data.size())
            return false;
        clip.samples.resize(samples);
        reader.Copy(clip.samples.data(), samples * sizeof(Posture));
        // Written as a negation so that NaN is refused too, because it fails any comparison.
        for (const Posture& posture : clip.samples)
            for (const float value : posture)
                if (!(std::fabs(value) < 100)) return false;
    }
    // Leftover bytes count as an error as well as missing ones.
    return reader.ok && reader.data.empty();
}

void UseMotions(Motions motions) {
    // Replaces the content of the one shared set: references from CurrentMotions then show the new
    // clips, but pointers to the old ones are no longer valid.
    Current() = std::move(motions);
}
const Motions& CurrentMotions() {
    return Current();
}

}   // namespace football
