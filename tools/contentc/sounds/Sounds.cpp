/*
 * Declares one build job per clip and renders the clip when that job runs. DeclareSounds reads the
 * instruments and clips and describes each clip in a text of everything its sound is made from.
 * Make then plays a plain recipe or a song, fits it to its length, sets the loudness and writes
 * the file.
 */
#include "runtime/core/Error.h"
#include "tools/contentc/frame/Build.h"
#include "tools/contentc/sounds/Clips.h"
#include "tools/contentc/sounds/Song.h"

// Sounds and music from the recipes in assets/sounds. docs/sound.md explains their words.

namespace content {

namespace {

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
            // A looped song takes its length from its bars, not from `seconds`.
            if (clip.isLoop) length = written;   // exactly on the beat
        }
        if (clip.isLoop)
            CloseLoop(wave, length);
        else
            EndSoftly(wave, length);
        Master(wave, clip.loudness);
        job.Write(clip.Path(), WriteWav(wave, clip.marks));
    } catch (const rt::Error& error) {
        throw rt::DataError(clip.file, clip.row, "", error.what());
    }
}

}   // namespace

void DeclareSounds(Build& build) {
    const std::string file = "assets/sounds/instruments.txt";
    const std::string instrumentFile = build.Sources().Read(file);
    const Instruments instruments = ReadInstruments(instrumentFile, file);
    for (const Clip& clip : ReadClips(build.Sources())) {
        // A new field of Clip that changes the sound belongs in this text as well.
        std::string recipe = std::to_string(clip.seconds) + ' ' + std::to_string(clip.loudness) + clip.marks +
                             (clip.isLoop ? " loop " : " ") + clip.recipe;
        for (const std::string& line : clip.song) recipe += '\n' + line;
        // Comes after the song lines, so that their instruments are found too.
        recipe += instruments.TextsUsedBy(recipe);
        // Captured by value: `clip` is gone after this round of the loop.
        build.Add(clip.name, recipe, [clip, instrumentFile](Job& job) { Make(clip, instrumentFile, job); });
    }
}

}   // namespace content
