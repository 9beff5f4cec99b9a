/*
 * Passes each frame to the watchers, which write to one set of notes, and later turns such a file
 * into figures that are printed and judged. The constructor notes the window first, because Tell
 * needs its size to give heights in pixels and to choose between the upright and the wide bounds.
 */
#include "tools/robot/measures/Measures.h"

#include "runtime/core/Error.h"
#include "tools/robot/measures/Figures.h"
#include "tools/robot/measures/Prizes.h"

namespace robot {

Measures::Measures(const std::string& file, NotedWindow window) : notes(file) {
    notes.Add(window);
}

std::string Measures::Watch() {
    views.Watch();
    rewinds.Watch();
    std::string picture;
    // The list calls each Watch, in this order, before the loop begins, so a name from one doesn't
    // keep the others from seeing the frame. If several give a name, the last in the list wins.
    for (std::string name :
         {flights.Watch(), runUps.Watch(), cheers.Watch(), covers.Watch(), misses.Watch(), climaxes.Watch()})
        if (!name.empty()) picture = std::move(name);
    return picture;
}

bool Measures::Tell(const std::string& file) {
    const auto windows = Notes::Read<NotedWindow>(file);
    if (windows.empty()) throw rt::Error("there are no notes in " + file);
    // With more than one window in the file the last one counts. A square window is judged by the
    // upright bounds.
    Figures figures(static_cast<float>(windows.back().height), windows.back().width > windows.back().height);
    Views::Tell(file, figures);
    Running::Tell(file, figures);
    Covers::Tell(file, figures);
    Flights::Tell(file, figures);
    RunUps::Tell(file, figures);
    Cheers::Tell(file, figures);
    Climaxes::Tell(file, figures);
    Misses::Tell(file, figures);
    Lessons::Tell(file, figures);
    Rewinds::Tell(file, figures);
    // Figures has to be complete here: what is added after the judgement is neither printed nor
    // held against a limit.
    TellPrizes(file, figures);
    figures.Print();
    return figures.AreWithinLimits();
}

}   // namespace robot
