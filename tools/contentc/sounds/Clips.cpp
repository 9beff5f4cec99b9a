/*
 * Reads the lists of sounds into clips, one line for each clip or family of variants. `ReadFile`
 * lets `Variant` spell out a line once per variant, has `ReadClip` take it apart, and hangs
 * indented song lines on the clips just made. Errors from these steps gain the file and row on
 * their way out.
 */
#include "tools/contentc/sounds/Clips.h"

#include <algorithm>

#include "runtime/core/Error.h"
#include "runtime/core/Text.h"

namespace content {

namespace {

std::string FolderOf(const std::string& name) {
    if (name.starts_with("ui_card")) return "Assets/UI/CardCollection/Sound/";
    if (name == "mus_build" || name == "ui_build_done" || name == "ui_build_card_click_done")
        return "Assets/UI/OuterBuild/Sound/";
    return "Assets/GameData/Sound/Simple/";
}

/// `{a|b}` gives each variant its own text.
std::string Variant(std::string text, size_t variant, size_t& variants) {
    // `variants` is an output: `step {a|b|c}` sets it to 3. A group with fewer choices repeats its
    // last one, and the last group in the line decides the count.
    for (size_t open = text.find('{'); open != std::string::npos; open = text.find('{')) {
        const size_t close = text.find('}', open);
        if (close == std::string::npos) throw rt::Error("a closing } is missing");
        const auto choices = rt::Split(std::string_view(text).substr(open + 1, close - open - 1), '|');
        variants = choices.size();
        text.replace(open, close - open + 1, choices[std::min(variant, variants - 1)]);
    }
    return text;
}

Clip ReadClip(const std::string& line) {
    Clip clip;
    // Only the first colon with a space divides the line, so a recipe may hold more of them.
    const size_t colon = line.find(": ");
    const auto words = rt::Split(line.substr(0, colon), ' ');
    if (colon == std::string::npos || words.size() < 3)
        throw rt::Error("expected NAME SECONDS LOUDNESS: RECIPE");
    clip.name = words[0];
    std::string loudness = words[2];
    // Marks are peeled off from the end and so are stored in reverse: `-14~!` leaves -14 and the
    // marks `!~`.
    while (loudness.find_last_of("~!>") == loudness.size() - 1) {
        clip.marks += loudness.back();
        loudness.pop_back();
    }
    if (!rt::TryParse(words[1], clip.seconds) || !rt::TryParse(loudness, clip.loudness) || clip.seconds <= 0)
        throw rt::Error("seconds or loudness is no number");
    clip.isLoop = words.size() > 3 && words[3] == "loop";
    clip.recipe = line.substr(colon + 2);
    return clip;
}

void ReadFile(const std::string& file, const std::string& text, std::vector<Clip>& clips) {
    // `ofLine` outlives the row: it counts the clips of the latest head, so a song line reaches
    // each of its variants. Blank lines and remarks in between don't reset it.
    size_t row = 0, ofLine = 0;
    for (const std::string& line : rt::Split(text, '\n')) {
        ++row;
        if (line.empty() || line[0] == '#') continue;
        try {
            if (line[0] == ' ') {   // belongs to the song above
                if (ofLine == 0) throw rt::Error("a line of a song without its head");
                for (size_t place = clips.size() - ofLine; place < clips.size(); ++place)
                    clips[place].song.push_back(line);
                continue;
            }
            // Starts at 1 so that the loop runs at all; the first call of `Variant` then raises it
            // if the line has choices. With two, `step#` becomes `step1` and `step2`.
            size_t variants = 1;
            for (ofLine = 0; ofLine < variants; ++ofLine) {
                clips.push_back(ReadClip(Variant(line, ofLine, variants)));
                clips.back().name = rt::Replace(clips.back().name, "#", std::to_string(ofLine + 1));
                clips.back().file = file;
                clips.back().row = row;
            }
        } catch (const rt::Error& error) {
            throw rt::DataError(file, row, "", error.what());
        }
    }
}

}   // namespace

std::string Clip::Path() const {
    return FolderOf(name) + name + ".wav";
}

std::vector<Clip> ReadClips(Job& sources) {
    std::vector<Clip> clips;
    for (const std::string& file : sources.List("assets/sounds", ".txt"))
        if (!file.ends_with("/instruments.txt")) ReadFile(file, sources.Read(file), clips);
    return clips;
}

}   // namespace content
