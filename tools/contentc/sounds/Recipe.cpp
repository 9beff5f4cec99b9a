/*
 * Turns the text of a sound recipe into layers to be played. ReadLayers cuts the text at " + " and
 * gives each piece to a LayerReader of its own, where the first word picks the source and later
 * ones fill in the layer or its newest stage. WordReader works inside a single word and rejects
 * what is left over. ReadInstruments builds its table row by row, so that a row sees just the
 * names above it, and adds file and row to errors that otherwise carry only a message.
 */
#include "tools/contentc/sounds/Recipe.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>
#include <utility>

#include "runtime/core/Error.h"
#include "runtime/core/Text.h"

namespace content {

namespace {

[[noreturn]] void Fail(std::string_view word) {
    throw rt::Error("what does \"" + std::string(word) + "\" mean?");
}

/// Walks through one word: `200>84/45`.
class WordReader {
public:
    explicit WordReader(std::string_view word) : word(word), rest(word) {}

    bool Take(char sign) {
        if (!rest.starts_with(sign)) return false;
        rest.remove_prefix(1);
        return true;
    }
    // Takes the longest number at the front and leaves the rest for the next `Take`. A minus is
    // accepted, a plus is not.
    double Number() {
        double value = 0;
        // from_chars does not know ".5"
        const std::string text = (rest.starts_with('.') ? "0" : "") + std::string(rest);
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
        if (error != std::errc()) Fail(word);
        // The added zero was not in the word and must not count: `.26/4` is read as `0.26/4`, four
        // characters are used, three are removed.
        const size_t length = static_cast<size_t>(end - text.data()) - (rest.starts_with('.') ? 1 : 0);
        rest.remove_prefix(length);
        return value;
    }
    void End() const {
        if (!rest.empty()) Fail(word);
    }

private:
    std::string_view word, rest;
};

// Looks at the first two characters only, so `A4,B4/90` passes too; NoteFrequency checks the whole
// name. The capital keeps notes apart from words such as `a5` or `d200`.
bool IsNote(std::string_view word) {
    return word.size() >= 2 && word[0] >= 'A' && word[0] <= 'G' && (std::isdigit(word[1]) || word[1] == '#');
}

Pitch ReadPitch(std::string_view word) {
    Pitch pitch;
    if (IsNote(word)) {
        pitch.from = pitch.to = NoteFrequency(word);
        return pitch;
    }
    WordReader reader(word);
    // The signs have a fixed order. `200>84/45` goes from 200 to 84 Hz within 45 ms, `*2` is twice
    // the note asked for.
    pitch.isOfNote = reader.Take('*');
    pitch.from = pitch.to = reader.Number();
    if (reader.Take('>')) pitch.to = reader.Number();
    if (reader.Take('/')) pitch.glide = reader.Number();
    reader.End();
    return pitch;
}

/// `A4,B4,.,D5--/90`
Tune ReadTune(std::string_view word) {
    Tune tune;
    const size_t slash = word.find('/');
    if (slash == std::string_view::npos) Fail(word);
    WordReader step(word.substr(slash + 1));
    tune.step = step.Number();
    step.End();
    for (const std::string& part : rt::Split(word.substr(0, slash), ',')) {
        // Dashes lengthen a note: `D5--` has four characters, two of them the name, so it lasts 1
        // + 4 - 2 = 3 steps. Without a dash, `find` gives npos and the whole part is the name.
        const std::string_view name = std::string_view(part).substr(0, part.find('-'));
        tune.notes.push_back({name == "." ? 0 : NoteFrequency(name), int(1 + part.size() - name.size())});
    }
    return tune;
}

// The index is stored in Mouth and later picks a row of `mouths` in Shape.cpp, so both lists must
// keep the same order. -1 means no such mouth.
int MouthOf(std::string_view name) {
    constexpr std::string_view mouths[] = {"ah", "eh", "oh", "oo"};
    const auto found = std::find(std::begin(mouths), std::end(mouths), name);
    return found == std::end(mouths) ? -1 : int(found - std::begin(mouths));
}

Mouth ReadMouth(std::string_view word) {
    Mouth mouth;
    const size_t change = word.find('>');
    mouth.from = mouth.to = MouthOf(word.substr(0, change));
    if (change != std::string_view::npos) {
        const size_t slash = word.find('/');
        mouth.to = MouthOf(word.substr(change + 1, slash - change - 1));
        // A change needs its time: without a slash the reader gets the whole word, meets a letter
        // where a number is due and fails with that word in the message.
        WordReader glide(slash == std::string_view::npos ? word : word.substr(slash + 1));
        mouth.glide = glide.Number();
        glide.End();
    }
    if (mouth.from < 0 || mouth.to < 0) Fail(word);
    return mouth;
}

// Serves for one layer, because Read moves the result out. The constructor adds the first stage,
// so that `Last()` has one to return before any repeat was read.
class LayerReader {
public:
    explicit LayerReader(const Instruments& instruments) : instruments(instruments) {
        layer.stages.emplace_back();
    }

    Layer Read(std::string_view text) {
        bool isFirst = true;
        for (const std::string& word : rt::Split(rt::Trim(text), ' ')) {
            if (word.empty()) continue;
            if (std::exchange(isFirst, false))
                ReadSource(word);
            else
                ReadWord(word);
        }
        if (isFirst) throw rt::Error("a layer is empty");
        return std::move(layer);
    }

private:
    Stage& Last() { return layer.stages.back(); }

    void ReadSource(std::string_view word) {
        constexpr std::string_view sources[] = {"sine", "saw", "noise", "bar", "throat"};
        const auto found = std::find(std::begin(sources), std::end(sources), word);
        // Relies on Layer::Source naming the same five in the same order, with Instrument next: a
        // word not found gives index 5, which is Instrument, and is then looked up by name.
        layer.source = static_cast<Layer::Source>(found - std::begin(sources));
        if (found != std::end(sources)) return;
        if (!instruments.texts.contains(word)) Fail(word);
        layer.instrument = word;
        // Plays the asked note times 1, unless a later word sets another pitch.
        layer.pitch = {1, 1, 0, true};
    }

    void ReadWord(std::string_view word) {
        const std::string_view rest = word.substr(1);
        const char next = rest.empty() ? ' ' : rest[0];
        // Tells short words from long ones with the same first letter: `r5` from `room400/-13`,
        // `h40` from `hp300`, `a5` from `ah`.
        const bool isNumberNext = std::isdigit(next) || next == '.';
        if (IsNote(word)) {
            // `A4/90` is therefore a tune of one note; a note name cannot glide as a number in Hz
            // can.
            if (word.find_first_of(",/") != std::string_view::npos)
                layer.tune = ReadTune(word);
            else
                layer.pitch = ReadPitch(word);
        } else if (std::isdigit(word[0]) || word[0] == '*')
            layer.pitch = ReadPitch(word);
        else if (word[0] == '@')
            layer.start = Number(rest);
        else if (word[0] == '-')
            layer.level = Number(word);
        else if (word[0] == 'x' && isNumberNext)
            ReadRepeat(rest);
        else if (word[0] == 'r' && isNumberNext)
            Last().spread = Number(rest) / 100;
        else if (word[0] == 'q' && isNumberNext)
            SetSharpness(word, Number(rest));
        else if (std::string_view("ahd").find(word[0]) != std::string_view::npos &&
                 (isNumberNext || word == "h*"))
            ReadEnvelope(word[0], rest);
        else
            ReadLongWord(word);
    }

    void ReadLongWord(std::string_view word) {
        if (word.starts_with("wah")) return AddFilter(Filter::Kind::Wah, word.substr(3));
        if (word.starts_with("lp")) return AddFilter(Filter::Kind::Low, word.substr(2));
        if (word.starts_with("hp")) return AddFilter(Filter::Kind::High, word.substr(2));
        if (word.starts_with("bp")) return AddFilter(Filter::Kind::Band, word.substr(2));
        if (MouthOf(word.substr(0, 2)) >= 0) return Last().shapings.push_back(ReadMouth(word));
        if (word.starts_with("vib")) return ReadPair(word, 3, layer.vibratoSpeed, layer.vibratoCents);
        if (word.starts_with("trem")) {
            Trembling trembling;
            ReadPair(word, 4, trembling.speed, trembling.depth);
            // Written in percent: `trem6/40` becomes 6 Hz and a depth of 0.4.
            trembling.depth /= 100;
            return Last().shapings.push_back(trembling);
        }
        if (word.starts_with("room")) {
            Room room;
            ReadPair(word, 4, room.fade, room.level);
            return Last().shapings.push_back(room);
        }
        Fail(word);
    }

    static double Number(std::string_view text) {
        WordReader reader(text);
        const double value = reader.Number();
        reader.End();
        return value;
    }

    static void ReadPair(std::string_view word, size_t skipped, double& first, double& second) {
        WordReader reader(word.substr(skipped));
        first = reader.Number();
        if (!reader.Take('/')) Fail(word);
        second = reader.Number();
        reader.End();
    }

    void AddFilter(Filter::Kind kind, std::string_view pitch) {
        Last().shapings.push_back(Filter{kind, ReadPitch(pitch), 0});
    }

    void SetSharpness(std::string_view word, double sharpness) {
        // `q` belongs to the shaping read last, which must be a filter: `lp800 q2` works, `lp800
        // a5 q2` fails because an envelope now stands there. A repeat begins an empty list, so it
        // cannot reach back across one either.
        auto* filter = Last().shapings.empty() ? nullptr : std::get_if<Filter>(&Last().shapings.back());
        if (!filter) Fail(word);
        filter->sharpness = sharpness;
    }

    void ReadEnvelope(char part, std::string_view value) {
        auto& shapings = Last().shapings;
        auto place = std::find_if(shapings.begin(), shapings.end(),
                                  [](const Shaping& s) { return std::holds_alternative<Envelope>(s); });
        // `a`, `h` and `d` share one envelope per stage, which runs where the first of them stood:
        // in `a5 lp800 d200` both times shape the sound before the filter. Parts not given keep
        // the defaults of Envelope.
        if (place == shapings.end()) place = shapings.insert(place, Envelope{});
        Envelope& envelope = std::get<Envelope>(*place);
        if (value == "*")
            envelope.holdsNote = true;
        else
            (part == 'a' ? envelope.rise : part == 'h' ? envelope.hold : envelope.fade) = Number(value);
    }

    /// `5/75`, `64/8>5`, `900~4200`
    void ReadRepeat(std::string_view text) {
        WordReader reader(text);
        Repeat repeat;
        repeat.count = int(reader.Number());
        if (reader.Take('~'))
            repeat.strewn = reader.Number();
        else if (reader.Take('/'))
            repeat.first = repeat.last = reader.Number();
        if (reader.Take('>')) repeat.last = reader.Number();
        reader.End();
        // Later words land in this new stage and so work on the repeats as a whole. `64/8>5` gives
        // 64 times with gaps from 8 to 5 ms, `5/75` keeps 75 throughout, `900~4200` sets only
        // `strewn`.
        layer.stages.push_back({repeat, {}, 0});
    }

    const Instruments& instruments;
    Layer layer;
};

}   // namespace

double NoteFrequency(std::string_view name) {
    constexpr int places[] = {9, 11, 0, 2, 4, 5, 7};   // A to G, from C
    const bool isSharp = name.size() == 3 && name[1] == '#';
    // The last character is checked as well, since `A#` has a valid length but no octave.
    if (!IsNote(name) || name.size() != (isSharp ? 3u : 2u) || !std::isdigit(name.back())) Fail(name);
    // Octaves begin at C, hence the table. `F#5` is 5 + 1 + 12 - 9 = 9 half tones above A4, about
    // 740 Hz.
    const int halfTones = places[name[0] - 'A'] + isSharp + 12 * (name.back() - '4') - 9;   // from A4
    return 440 * std::pow(2, halfTones / 12.0);
}

Layers ReadLayers(std::string_view text, const Instruments& instruments) {
    Layers layers;
    // `<=` lets an empty text, or one ending in " + ", reach the reader, which throws. What
    // returns thus has at least one layer, and callers use `front()` on the strength of that.
    for (size_t begin = 0; begin <= text.size();) {
        const size_t end = std::min(text.find(" + ", begin), text.size());
        layers.push_back(LayerReader(instruments).Read(text.substr(begin, end - begin)));
        begin = end + 3;
    }
    return layers;
}

Instruments ReadInstruments(std::string_view text, std::string_view file) {
    Instruments instruments;
    size_t row = 0;
    for (const std::string& line : rt::Split(text, '\n')) {
        // Counted before rows are skipped, so that messages give the true row of the file.
        ++row;
        const size_t sign = line.find(" = ");
        if (line.starts_with('#') || sign == std::string::npos) continue;
        const std::string name = line.substr(0, sign), recipe = line.substr(sign + 3);
        if (name == "kit") {
            instruments.kit = recipe;
            continue;
        }
        try {
            if (instruments.texts.contains(name)) throw rt::Error("two instruments are called " + name);
            instruments.layers[name] = ReadLayers(recipe, instruments);   // of those above
            // Set after the layers are read, so a row cannot use its own name as a source.
            instruments.texts[name] = recipe;
        } catch (const rt::Error& error) {
            throw rt::DataError(file, row, "", error.what());
        }
    }
    return instruments;
}

std::string Instruments::TextsUsedBy(std::string_view text) const {
    std::string used;
    // Line breaks become spaces so that the lines of a song are searched too. A name used twice is
    // added twice, which does no harm to a text that is only compared or stored.
    for (const std::string& word : rt::Split(rt::Replace(text, "\n", " "), ' ')) {
        if (word == "kit")
            used += kit + '\n' + TextsUsedBy(kit);
        else if (const auto found = texts.find(word); found != texts.end())
            used += found->second + '\n' + TextsUsedBy(found->second);
    }
    return used;
}

}   // namespace content
