#pragma once

#include "game/avatar/collection/BadgeList.h"
#include "game/rewards/glory/TrophyShelves.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

class HonourTab;
namespace rt {
class Button;
class UiGroup;
}   // namespace rt

/// An event that gives badges.
struct ChallengeEvent {
    int Id = 0;
    std::string NameString;   // id of its name
};

/// The room of honours: trophies on their shelves, the badges of events, and the achievements. It is built
/// from the save whenever its scene is loaded.
class UI_GloryRoom : public rt::Component {
public:
    static void Describe(rt::Fields<UI_GloryRoom>& saved);

    // The records (UI_GloryRoom_Records.cpp)

    /// Notes the year in which a trophy was won, and marks it as new.
    static void SaveTrophyTime(int seasonId, int matchType, int time);
    /// **Saves a likely year** when none is noted.
    static int GetTrophyTime(int seasonId, int matchType);
    static int CurrentYear();
    static const std::vector<ChallengeEvent>& InitChallengeEvent();
    /// That of the running daily challenge, else the first.
    static const ChallengeEvent& GetCurrentChallenge();
    static std::vector<Badge> GetBadges() { return BadgeList::Read(); }
    /// All that the running daily challenge can give, without dates.
    static std::vector<Badge> GetCurrentEventBadges();

    /// Dresses the model of a shirt in a club's kit; number 0 is the hero's. No shelf holds one.
    static void RefreshSuit(rt::Object& suitIns, int avatarId, int number);

private:
    void Start() override;
    void Update() override;
    void OnExit();
    rt::Routine DelayLocateNotification();

    void InitTrophies();
    void RefreshTrophy(const TrophyShelves::Trophy& trophy, rt::Object& line, float width);
    void InitBadges();
    void InitBadge(const ChallengeEvent& challenge, const std::vector<Badge>& badges);
    void InitAchievement();
    /// Shows a medal or a badge large.
    void ShowDetail(const std::string& titleId, const std::string& date, const rt::Object& picture);
    void HideDetail();

    rt::Ref<rt::UiGroup> canvasGroup;
    rt::Ref<rt::Button> closeBtn, confirmBtn;
    rt::Ref<HonourTab> toggleSeason, toggleSpecial, toggleAchievement;
    rt::Ref<rt::Object> trophyGloryGo, trophy, specialGloryGo, badge, achievementGloryGo;   // templates
    rt::Ref<rt::Object> noTrophies;
    rt::Ref<rt::Object> detail, detailImage;
};
