#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace PZ {

class UI_LevelTour;

enum class PopupFlowType {
    PlayedScene,   // the first arrival at a match: announce what is new
    Normal,        // any other return: first go on with what the player came from
};

/// What one feature has to show when the player is back on the map. It calls `next` at once, hands it to a
/// window or a flight, or drops it: then the features behind it wait for the next return.
class IPopupStep {
public:
    using Next = std::function<void()>;
    virtual ~IPopupStep() = default;
    virtual void Execute(Next next, PopupFlowType flowType) = 0;
};

/// Lets the features speak one after another. What has been announced stands in the save; whoever opens an
/// event by its entry needs no announcement. Each return brings one at most, and never over an open window.
class PopupChain {
public:
    explicit PopupChain(UI_LevelTour& owner);

    void Start(PopupFlowType flowType);
    static void NoteCards();   // as announced

private:
    void ExecuteStep(size_t index, PopupFlowType flowType);

    UI_LevelTour& owner;
    bool hasAnnounced = false;   // since the start
    std::vector<std::unique_ptr<IPopupStep>> steps;
};

}   // namespace PZ
