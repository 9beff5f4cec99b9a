#pragma once

#include <string>
#include <vector>

#include "game/gamedata/match/Timeline.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

class StringID;

/// The scene in which the hero is handed one or two cups: those of the season's awards, or the prize of a
/// match. It notes the prize as shown before it begins, and always ends on the map.
class UI_Prize : public rt::Component {
public:
    static constexpr const char* SingleTimeline = "prize_1";
    static constexpr const char* DoubleTimeline = "prize_2";
    static constexpr const char* DefaultCup = "GoldenGlobe";
    static constexpr const char* CupsRootName = "timeline_prize_cups";

    static void Describe(rt::Fields<UI_Prize>& saved);

    /// In all scenes; the children of each are the cups that may stand there.
    static std::vector<rt::Object*> FindCupRoots();
    static bool CupEquals(const std::string& a, const std::string& b);   // whatever their case
    static bool ContainsCup(const std::vector<std::string>& cups, const std::string& name);
    static int DoubleTimelineId(int fallback);

private:
    struct Occasion {
        bool isLevelPrize = false;   // the scene has a cutscene of its own
        bool isCurrent = false;      // just won for the first time
    };

    void Start() override;
    Occasion FindScene();
    void ChooseCups(bool isLevelPrize);
    void ShowCaption(int seasonId);
    void StartTimelinePrize();
    void Instance_OnTimeLineLoaded();
    void Instance_OnTimeLineOver();

    rt::Ref<StringID> season;
    std::vector<rt::Ref<StringID>> cupNames;
    rt::Ref<rt::Object> curtain;   // until the cutscene is there

    PZ::GameData::TimelineConfig config;
    std::vector<std::string> cups;
    bool injected = false;   // cups of the season's awards are among them
    int sceneId = 0;
};
