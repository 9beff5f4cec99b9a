#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace content {

// One line of a sound recipe, understood. docs/sound.md explains the words.

/// A pitch, of filters too; glides when `to` differs.
struct Pitch {
    double from = 0, to = 0;   // Hz, or times the note asked for
    double glide = 0;          // ms
    bool isOfNote = false;
};

struct Filter {
    enum class Kind { Low, High, Band, Wah };
    Kind kind = Kind::Low;
    Pitch pitch;
    double sharpness = 0;   // 0 = the kind's own
};
struct Mouth {
    int from = 0, to = 0;   // ah, eh, oh, oo
    double glide = 0;       // ms
};
struct Envelope {
    double rise = 1, hold = 0, fade = 10;   // ms; fades by 60 dB
    bool holdsNote = false;
};
struct Trembling {
    double speed = 0, depth = 0;   // Hz, share
};
struct Room {
    double fade = 0, level = 0;   // ms, dB
};
using Shaping = std::variant<Filter, Mouth, Envelope, Trembling, Room>;

struct Repeat {
    int count = 1;
    double first = 0, last = 0;   // ms between two
    double strewn = 0;            // ms over which they are strewn instead
};

/// What happens between one repeat and the next: the words from left to right.
struct Stage {
    std::optional<Repeat> repeat;   // of everything before it
    std::vector<Shaping> shapings;
    double spread = 0;   // each time up to this share higher or lower
};

struct Note {
    double frequency = 0;   // 0 = rest
    int steps = 1;
};
struct Tune {
    std::vector<Note> notes;
    double step = 0;   // ms
};

struct Layer {
    enum class Source { Sine, Saw, Noise, Bar, Throat, Instrument };
    Source source = Source::Noise;
    std::string instrument;
    Pitch pitch;
    double vibratoSpeed = 0, vibratoCents = 0;
    Tune tune;                   // empty = one note
    std::vector<Stage> stages;   // the first has no repeat
    double start = 0;            // ms
    double level = 0;            // dB

    /// Brings it to the common loudness; measured once, so that repeats keep their own differences.
    mutable std::optional<float> balance;
};
using Layers = std::vector<Layer>;

/// Names that stand for layers.
struct Instruments {
    std::map<std::string, std::string, std::less<>> texts;
    std::map<std::string, Layers, std::less<>> layers;
    std::string kit;   // instruments that a letter stands for

    /// Their texts, and those of the instruments within: what a sound depends on.
    std::string TextsUsedBy(std::string_view text) const;
};

/// Throws `rt::Error` with the word that makes no sense.
Layers ReadLayers(std::string_view text, const Instruments& instruments);
/// One `name = layers` a line; each may use those above it. Throws `rt::DataError`.
Instruments ReadInstruments(std::string_view text, std::string_view file = "instruments.txt");
double NoteFrequency(std::string_view name);   // "F#5"

}   // namespace content
