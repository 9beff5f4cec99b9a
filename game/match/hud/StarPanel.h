#pragma once

#include <vector>

#include "runtime/scene/Component.h"

namespace PZ {

/// The stars that the match has brought so far, a cell each. Only the other style of the game shows it.
/// A cell has the children "bg" and "star".
class StarPanel : public rt::Component {
public:
    static void Describe(rt::Fields<StarPanel>& saved);
    static bool IsWanted();

    void StartMatch(int playableLevels);
    void StartLevel();
    void EndLevel(int starsLeftLying) { availableStarCount -= starsLeftLying; }
    /// Index -1 is the star of the buff.
    void Fill(int index);

private:
    void ShowAvailable();

    std::vector<rt::Ref<rt::Object>> heroStarCells;
    rt::Ref<rt::Object> heroStarCellBuff;
    int availableStarCount = 0;
    int currentStarCellIndex = 0;   // the next one to fill
};

}   // namespace PZ
