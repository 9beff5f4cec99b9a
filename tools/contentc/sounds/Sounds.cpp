#include <array>
#include <memory>

#include "runtime/core/Error.h"
#include "runtime/core/Text.h"
#include "tools/contentc/frame/Build.h"
#include "tools/contentc/sounds/Song.h"

// Sounds and music from the recipes in assets/sounds. docs/sound.md explains their words.

namespace content {

namespace {

/// One clip as written: `sfx_shoot .26 -18~: ball`, for a song with its lines below.
struct Clip {
    std::string file;
    size_t row = 0;
    std::string name;
    double seconds = 0;
    double loudness = 0;
    std::string marks;   // "!" lowers the music, "~" varies the pitch
    bool isLoop = false;
    std::string recipe;
    std::vector<std::string> song;   // empty for a plain sound
};

std::string FolderOf(const std::string& name) {
    if (name.starts_with("ui_card")) return "Assets/UI/CardCollection/Sound/";
    if (name == "mus_build" || name == "ui_build_done" || name == "ui_build_card_click_done")
        return "Assets/UI/OuterBuild/Sound/";
    return "Assets/GameData/Sound/Simple/";
}

/// `{a|b}` gives each variant its own text.
std::string Variant(std::string text, size_t variant, size_t& variants) {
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
    const size_t colon = line.find(": ");
    const auto words = rt::Split(line.substr(0, colon), ' ');
    if (colon == std::string::npos || words.size() < 3)
        throw rt::Error("expected NAME SECONDS LOUDNESS: RECIPE");
    clip.name = words[0];
    std::string loudness = words[2];
    while (loudness.ends_with('~') || loudness.ends_with('!')) {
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

void Make(const Clip& clip, const std::string& instrumentFile, Job& job) {
    try {
        // A copy of its own: layers remember their balance
        const Instruments instruments = ReadInstruments(instrumentFile);
        size_t length = size_t(clip.seconds * sampleRate);
        Wave wave;
        if (clip.song.empty()) {
            wave = Synth(instruments, clip.name).Play(ReadLayers(clip.recipe, instruments), {});
        } else {
            size_t written = 0;
            wave = PlaySong(clip.recipe, clip.song, instruments, clip.name, written);
            if (clip.isLoop) length = written;   // exactly on the beat
        }
        if (clip.isLoop)
            CloseLoop(wave, length);
        else
            EndSoftly(wave, length);
        Master(wave, clip.loudness);
        job.Write(FolderOf(clip.name) + clip.name + ".wav", WriteWav(wave, clip.marks));
    } catch (const rt::Error& error) {
        throw rt::DataError(clip.file, clip.row, "", error.what());
    }
}

}   // namespace

void DeclareSounds(Build& build) {
    const std::string instrumentFile = build.Sources().Read("assets/sounds/instruments.txt");
    const Instruments instruments = ReadInstruments(instrumentFile);
    std::vector<Clip> clips;
    for (const std::string& file : build.Sources().List("assets/sounds", ".txt"))
        if (!file.ends_with("/instruments.txt")) ReadFile(file, build.Sources().Read(file), clips);

    for (const Clip& clip : clips) {
        std::string recipe = std::to_string(clip.seconds) + ' ' + std::to_string(clip.loudness) + clip.marks +
                             (clip.isLoop ? " loop " : " ") + clip.recipe;
        for (const std::string& line : clip.song) recipe += '\n' + line;
        recipe += instruments.TextsUsedBy(recipe);
        build.Add(clip.name, recipe, [clip, instrumentFile](Job& job) { Make(clip, instrumentFile, job); });
    }
}

}   // namespace content
