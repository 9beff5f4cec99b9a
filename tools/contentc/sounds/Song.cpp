/*
 * Plays a song that is written as text, one line per instrument. ReadHead gives tempo, scale and
 * the order of sections; for each line a Part reads its instrument, shaping words and bars, then
 * renders the whole song for itself. PlaySong adds these waves from time 0 and puts one room over
 * the sum. The parts share a single Synth and keep references to it and to the head, which must
 * outlive them.
 */
#include "tools/contentc/sounds/Song.h"

#include <cctype>
#include <cmath>
#include <map>
#include <set>

#include "runtime/core/Error.h"
#include "runtime/core/Text.h"

namespace content {

namespace {

constexpr size_t barsOfSection = 4;

struct Head {
    double msOfBar = 0;
    bool isMinor = false;
    std::string sections;
};

Head ReadHead(std::string_view text) {
    const auto words = rt::Split(rt::Trim(text), ' ');
    double beats = 0;
    if (words.size() != 3 || !rt::TryParse(words[0], beats) || beats <= 0 ||
        (words[1] != "D" && words[1] != "Dm"))
        throw rt::Error("a song begins with beats, scale and sections, not with \"" + std::string(text) +
                        "\"");
    // A bar has four beats: at 112 beats a minute it lasts 240000 / 112, about 2143 ms.
    return {4 * 60000 / beats, words[1] == "Dm", words[2]};
}

/// Bars by section; fewer than four are repeated.
using Bars = std::map<char, std::vector<std::string>>;

Bars ReadBars(std::string_view text, const std::string& sections) {
    Bars bars;
    // Bars before the first section word go to all sections.
    std::set<char> current(sections.begin(), sections.end());
    for (const std::string& word : rt::Split(rt::Trim(text), ' ')) {
        if (word.empty()) continue;
        // A bar made up solely of letters that name sections would be taken for such a word.
        if (word.find_first_not_of(sections) == std::string::npos) {   // "BC": what follows is for both
            current = {word.begin(), word.end()};
            continue;
        }
        const auto& written = bars[*current.begin()];
        if (word == "%" && written.empty()) throw rt::Error("% needs a bar before it");
        // A copy, since the loop below may move the strings that `written` holds.
        const std::string bar = word == "%" ? written.back() : word;
        for (const char section : current) bars[section].push_back(bar);
    }
    return bars;
}

/// `1` to `7`, `8 9 0` above, `a` to `g` an octave lower.
double Degree(char letter, bool isMinor) {
    constexpr int major[] = {0, 2, 4, 5, 7, 9, 10};   // D E F# G A B C
    // Counts from 0 at `1`: `8` is 7, `0` is 9, `a` is -7 and `g` is -1.
    int place = letter == '0' ? 9 : letter >= 'a' && letter <= 'g' ? letter - 'a' - 7 : letter - '1';
    if (place < -7 || place > 9) throw rt::Error(std::string("no such note: ") + letter);
    const int octave = place < 0 ? -1 : place / 7;
    place -= 7 * octave;
    // Minor lowers just the third. `9` is place 8, so one octave and place 1: 2 + 12 = 14 half
    // tones above the first note.
    const int halfTones = major[place] - (isMinor && place == 2) + 12 * octave;
    return std::pow(2, halfTones / 12.0);
}

/// One line of a song.
class Part {
public:
    Part(Synth& synth, const Instruments& instruments, const Head& head, std::string_view line)
        : synth(synth), head(head) {
        const size_t colon = line.find(':');
        if (colon == std::string_view::npos) throw rt::Error("a line of a song needs a colon");
        const auto words = rt::Split(rt::Trim(line.substr(0, colon)), ' ');
        isKit = words[0] == "kit";
        if (isKit)
            ReadKit(instruments);
        else
            player = ReadLayers(words[0], instruments).front();
        // A kit has no first note, so its shaping words begin one place earlier. For others a
        // missing note becomes "", which NoteFrequency rejects.
        const size_t firstWord = isKit ? 1 : 2;
        if (!isKit) firstNote = NoteFrequency(words.size() > 1 ? words[1] : "");
        std::string rest = "noise";   // the words are those of a layer, whatever its source
        for (size_t place = firstWord; place < words.size(); ++place) rest += ' ' + words[place];
        shaping = ReadLayers(rest, instruments).front();
        bars = ReadBars(line.substr(colon + 1), head.sections);
    }

    Wave Play() {
        Wave wave;
        double start = 0;
        for (const char section : head.sections)
            for (size_t bar = 0; bar < barsOfSection; ++bar, start += head.msOfBar) {
                // A section without bars stays silent for its full time. Otherwise bars go round:
                // three written ones play as 1 2 3 1. ReadBars leaves no empty list, so the
                // remainder is defined.
                const auto written = bars.find(section);
                if (written != bars.end())
                    PlayBar(wave, written->second[bar % written->second.size()], start);
            }
        // The words work on the finished line, not on single notes.
        for (const Shaping& each : shaping.stages[0].shapings) Shape(wave, each, {});
        // Comes after shaping, which alters the loudness. The level of the line is thus relative
        // to the common one.
        wave.Scale(ToGain(commonLoudness + shaping.level - Loudness(wave)));
        return wave;
    }

private:
    void ReadKit(const Instruments& instruments) {
        for (const std::string& name : rt::Split(instruments.kit, ' '))
            kit[name[0]] = ReadLayers(name, instruments).front();
    }

    void PlayBar(Wave& wave, const std::string& bar, double start) {
        // The characters share the bar evenly: `8856` has four steps of a quarter bar.
        const double step = head.msOfBar / double(bar.size());
        for (size_t place = 0; place < bar.size(); ++place) {
            const char letter = bar[place];
            if (letter == '.' || letter == '-') continue;
            // In `8--5` the first note lasts three steps. A hold ends with its bar; a dash at the
            // start of the next one is merely skipped.
            const size_t next = std::min(bar.find_first_not_of('-', place + 1), bar.size());
            const Wave note = isKit ? PlayHit(letter) : PlayNote(letter, double(next - place) * step);
            wave.Add(note, size_t((start + double(place) * step) * samplesOfMs), 1);
        }
    }

    Wave PlayHit(char letter) {
        const auto found = kit.find(char(std::tolower(letter)));
        if (found == kit.end())
            throw rt::Error(std::string("no instrument of the kit begins with ") + letter);
        Wave hit = synth.Play(found->second, {});
        // `K` and `k` are the same instrument, the small letter 6 dB softer.
        if (std::islower(letter)) hit.Scale(ToGain(-6));
        return hit;
    }

    Wave PlayNote(char letter, double length) {
        return synth.Play(player, {.note = firstNote * Degree(letter, head.isMinor), .length = length});
    }

    Synth& synth;
    const Head& head;
    bool isKit = false;
    Layer player;
    std::map<char, Layer> kit;
    double firstNote = 0;
    Layer shaping;
    Bars bars;
};

}   // namespace

Wave PlaySong(std::string_view text, const std::vector<std::string>& lines, const Instruments& instruments,
              std::string_view name, size_t& length) {
    const Head head = ReadHead(text);
    Synth synth(instruments, name);
    Wave song;
    for (const std::string& line : lines) song.Add(Part(synth, instruments, head, line).Play(), 0, 1);
    Shape(song, Room{400, -13}, {});
    // Bars only, without the tail of the room or of late notes: two sections at 112 beats are 8
    // bars, about 17143 ms.
    length = size_t(double(head.sections.size() * barsOfSection) * head.msOfBar * samplesOfMs);
    return song;
}

}   // namespace content
