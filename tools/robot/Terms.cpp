/*
 * Counts, evening by evening, how much of the running island and jigsaw events has been earned,
 * and tells it in one line for each. NoteEvening measures both, the island through the two helpers
 * and the jigsaw through its ladder, and keeps the result in terms, which Told reads. An event
 * that is not on at the moment of the call gets no evening.
 */
#include "tools/robot/Terms.h"

#include <algorithm>

#include "game/avatar/collection/JigsawEvent.h"
#include "game/events/ladder/Ladder.h"
#include "game/level/events/EventFlags.h"
#include "game/level/events/OuterBuildManager.h"
#include "runtime/core/Text.h"

namespace robot {

namespace {

/// Also what he has spent.
int IslandPoints() {
    OuterBuildManager& build = OuterBuildManager::Instance();
    int points = OuterBuildManager::GetCurrentPoints() + OuterBuildManager::GetUncollectPoints();
    // What a built level has cost is gone from the points in hand, so it is added back: 30 in hand
    // and built levels of 20 and 50 make 100.
    for (const OuterBuildBuildingConfig& building : build.Buildings())
        for (const OuterBuildLevelConfig& level : building.Levels)
            if (level.Level <= build.GetBuildingVisualLevel(building.BuildingId)) points += level.NeedPoint;
    return points;
}

int IslandPrice() {
    int price = 0;
    for (const OuterBuildBuildingConfig& building : OuterBuildManager::Instance().Buildings())
        for (const OuterBuildLevelConfig& level : building.Levels) price += level.NeedPoint;
    return price;
}

}   // namespace

void Terms::NoteEvening() {
    const auto note = [this](const char* event, int id, int got, int whole) {
        // Event and id together make a term, so the same event under a new id starts again from
        // evening 1.
        auto term =
            std::ranges::find_if(terms, [&](const Term& one) { return one.event == event && one.id == id; });
        if (term == terms.end()) term = terms.insert(term, {.event = event, .id = id});
        ++term->evenings;
        term->got = got;
        term->whole = whole;
        // Set once: evenings is at least 1 here, so 0 can mean never, and later evenings leave it
        // alone.
        if (got >= whole && term->wholeAfter == 0) term->wholeAfter = term->evenings;
    };
    if (PZ::EventFlags::OuterBuildEnabled())
        note("island", PZ::EventFlags::OuterBuildCurrentId(), IslandPoints(), IslandPrice());
    if (PZ::JigsawEvent::JigsawActivity()) {
        const Ladder jigsaw = Ladder::Jigsaw();
        note("jigsaw", PZ::JigsawEvent::JigsawCurrentId(), jigsaw.Collected() + jigsaw.Uncollected(),
             jigsaw.Steps().back().Progress);
    }
}

std::vector<std::string> Terms::Told() const {
    std::vector<std::string> lines;
    for (const Term& term : terms)
        lines.push_back(rt::Format(
            "{0} {1}: {2} of {3} after {4} evenings, {5}", term.event, term.id, term.got, term.whole,
            term.evenings,
            term.wholeAfter > 0 ? rt::Format("whole on evening {0}", term.wholeAfter) : "never whole"));
    return lines;
}

}   // namespace robot
