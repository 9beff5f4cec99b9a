#pragma once

#include <memory>
#include <vector>

#include "runtime/scene/Component.h"

namespace rt {
class MeshRenderer;
class Texture;
}   // namespace rt

/// One group of the boards round the pitch. A remote flag chooses the plan of all groups:
///
///     0 to 2   still pictures that slide to their second half at a goal
///     3        advertisers' placements; our own boards only at a goal
///     4, 6     scrolling sheets, another one each level (three or four in turn), and goal pictures
///     5, 7     placements, and as 4 and 6 while those have nothing to show
///
/// The match finds the groups below the ground's "AD_2".
class AdBoardEffect : public rt::Component {
public:
    static void Describe(rt::Fields<AdBoardEffect>& saved);

    /// Starts at -1; the match raises it with every level and every restart.
    static int& Index();
    /// What picks the sheet: never negative, and 0 in grounds that have only one.
    static int ActualIndex();
    static int BoardPlanCount();

    void Refresh();
    void CelebrationEffect();
    void ResetCelebrationEffect();
    /// Our own boards stand in while the first placement has no advertisement. Happens twice a second.
    void Check();

private:
    using Picture = std::shared_ptr<rt::Texture>;

    void Enabled() override;
    void Update() override;

    static bool Effect4();
    bool ShowAdPlacements() const;
    void ShowBoards(bool placements, bool own);
    /// The sheet of this level on every board, scrolled by so many sheets.
    void ShowSheet(float scrolled);

    std::vector<rt::Ref<rt::Object>> boardAd;
    std::vector<rt::Ref<rt::MeshRenderer>> boardNormal;
    std::vector<Picture> texture2;   // the upper half in play, the lower at a goal
    Picture texture4_1, texture4_2, texture4_4;
    std::vector<Picture> texture4_3;     // shown in turn, 5 s each
    std::vector<Picture> textureGoal4;   // two for each sheet
    int texture2StartIndex = 0;
    int posIndex = 0;   // place of the group along the pitch
    float speed = 0.4f;
    int adsCount = 2;   // boards that one sheet covers

    bool isCelebrating = false;
    bool checkAdPlacements = false;
    bool useAlternativeAdBoard = false;
    float timer = 0;   // since the last check
};
