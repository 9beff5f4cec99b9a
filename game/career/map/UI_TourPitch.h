#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/career/map/Clearings.h"
#include "game/career/map/Strokes.h"
#include "game/career/map/UI_TourPoint.h"
#include "game/career/map/UI_TourStand.h"
#include "game/gamedata/career/MatchType.h"
#include "game/ui/images/LightImage.h"
#include "game/ui/texts/StringID.h"

namespace PZLevel {
struct TourPitchData;
}

/// One season on the career map: lawn, route, points, shirts and trophies. The map makes it from a template
/// and a file of `assets/map/`, and tells it when the screen has moved.
///
/// Places count from the middle of the pitch.
class UI_TourPitch : public rt::Component {
public:
    /// What the map lends to all its pitches.
    struct Props {
        rt::Ref<rt::Object> sprinkler, suit;
        std::vector<rt::Ref<rt::Object>> trophies;   // found by name
        rt::Ref<UI_TourPointFlag> flag;
        rt::Ref<rt::Object> chestParticle;
        static void Describe(rt::Fields<Props>& saved);
    };
    struct Drone {
        rt::Vec2 UAVPos;
        rt::Vec2 waitToGo, waitToReturn;   // seconds: least, most
        float UAVAngle = 0;
    };

    static void Describe(rt::Fields<UI_TourPitch>& saved);
    /// The trophy of a competition, "trophy_englishleague"; empty when it has none of its own.
    static std::string TrophyRuleNewDict(std::string_view competitionId);
    /// Narrows the pitch where the flag `tour_width_expand` wants room for the entries.
    static rt::Vec2 PointLerp2Center(rt::Vec2 place);

    // In this order for a new one. Lawn and sundries may be repeated.
    void InitLawn(int pitchIndex, std::string lawn, const std::string& pitchName, int button, int route);
    void InitPoints(std::vector<rt::Vec2> positions);
    void InitSundries(const PZLevel::TourPitchData& data, const Props& props);
    void InitUAV(const PZLevel::TourPitchData& data);

    void RefreshSeason(int seasonId, bool isLast);
    void RefreshSuit(bool animate);
    /// A trophy that is seen won for the first time is noted in the save, and drops.
    void RefreshTrophy();
    /// Hides what is far from the screen.
    void UpdateVisibility();
    void PlayEffects();

    int PointCount() const { return static_cast<int>(points.size()); }
    UI_TourPoint* GetPoint(int index) const;   // none beyond the route
    float PointY(int index) const;
    float Height() const { return rt::UiBox::Of(Owner()).Size().y; }
    float PointLayerY() const { return pointLayer->AnchoredPosition().y; }
    bool IsTrophyDropAnimating() const;

    int SeasonId = 0;   // 0: has to be refreshed
    bool SuppressTrophyDrop = false;
    std::optional<Drone> drone;
    /// The road's last curve, from the middle of the upper edge.
    std::array<rt::Vec2, 4> wayOut;

private:
    using MatchType = PZ::GameData::MatchType;

    void Enabled() override;
    void Update() override;
    void RefreshRoutePlan(const std::string& lawn);
    void PrintInClubInks();
    void PlantFlag(size_t at);
    void DrawRoute(int current, bool isOver);
    static float SundryScale(float scale);
    rt::Object& PlaceSundry(const rt::Object& origin, rt::Vec2 place, float scale);
    void PlaceTrophy(const std::string& name, rt::Vec2 place, float scale);
    void PlaceDecoration(const std::string& name, rt::Vec2 place, float scale, float angle);
    const rt::Object* TrophyTemplate(std::string_view name) const;
    void ShowTrophyOf(const PZ::GameData::Scene& scene, MatchType key);
    UI_TourStand* PlaceHonour(const rt::Object& origin, rt::Vec2 place, float scale);
    void OpenSeasonStats();
    void ArrangeHonours();
    void TakeRoomOfRoad();
    void RefreshSeasonAwardTrophy(MatchType key, const char* name, float x);
    void TryPlayPendingTrophyDrop();
    bool PassesVisibilityPlan(const rt::Object& sundry) const;
    rt::Routine PlayFireworks();

    struct CloudInstance {
        rt::Ref<rt::UiBox> obj;
        float speed = 0;
    };
    float Edge() const;
    void RandCloud(CloudInstance& cloud, float x) const;

    rt::Ref<LightImage> Pitch;   // the lawn's sprite is its grain
    rt::Ref<UI_PitchMarkings> markings;
    rt::Ref<UI_PitchMarkings> lawnAbove;   // below the slanting paper of a season that is not open yet
    rt::Ref<UI_Route> linesFinished, lines;
    rt::Ref<StringID> seasonText;
    rt::Ref<rt::UiBox> sundriesLayer, pointLayer;
    rt::Ref<rt::Object> snow, lightWindow;   // may be none
    std::vector<rt::Ref<UI_Confetti>> coldFireworks, fireworks;
    std::vector<rt::Ref<rt::UiGraphic>> clubInks, otherInks;   // pennants and flags
    float gateX = 0;    // where the route crosses into the next season; the same in all templates
    float awardY = 0;   // of golden globe and golden boot

    Props props;
    std::vector<rt::Vec2> PointPos;   // point, control, control, point, ...
    std::vector<rt::Ref<UI_TourPoint>> points;
    std::vector<rt::Ref<rt::Object>> sundries;
    std::map<MatchType, rt::Ref<UI_TourStand>> trophies;
    rt::Ref<UI_TourStand> suit, suitNational;
    std::vector<MatchType> pendingDrops;
    std::vector<CloudInstance> clouds;
    int levelTourActivity = 0;
    int buttonPlan = 0, routePlan = 1;
    Clearings room;
    std::optional<float> reachedY;   // of the highest point reached; none when the whole season is
};

/// Something that hangs above a pitch and shifts against it while the map moves.
class TourPitchWire : public rt::Component {
public:
    static void Describe(rt::Fields<TourPitchWire>& saved);

private:
    void Created() override { originPos = rt::UiBox::Of(Owner()).AnchoredPosition(); }
    void LateUpdate() override;

    float range = 250;
    rt::Vec2 originPos;
};
