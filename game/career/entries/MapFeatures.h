#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/foundation/Seam.h"

namespace Common {
class WindowBase;
}

/// What the career map asks of the features around the career. Each fills in its part at start-up.
/// Chests and card bags: `CareerRewards`.
struct MapFeatures {
    template <class Signature>
    using Seam = Common::Seam<Signature>;
    using Done = std::function<void()>;
    using Window = Common::WindowBase;

    /// Something with an entry and an end.
    struct Event {
        Seam<bool()> isOpen;
        Seam<std::string()> remain;   // "2D 3H"; begins with "-" when it is over
        Event(const char* open, const char* left) : isOpen(open), remain(left) {}
    };

    /// Hands the next step to an event's window, which passes it on to those it opens. False for other
    /// windows.
    Seam<bool(Window&, Done)> setAfterClose{"EventScreen::AfterClose"};

    struct Daily : Event {
        Daily() : Event("DailyFlags::DailyChallenge", "DailyFlags::DailyChallengeRemain") {}
        /// For its close button and its main button. False for another window.
        Seam<bool(Window&, Done afterClose, Done showMatch)> setUpAnnouncement{"Win_NewActivity::AfterClose"};
    } daily;

    struct Road {
        Seam<bool()> isOpen{"EventFlags::ChampionRoad"};
        Seam<bool()> hasUncollectedReward{"ChampionRoad::HasUncollectedRotation"};
        Seam<int()> chapter{"ChampionRoad::GetInstanceChapterProgress"};
        Seam<int(int chapter)> unlockLevel{"GameData::GetInstanceUnlockLevel"};
        Seam<int()> rotation{"EventFlags::ChampionRoadRotation"};
    } road;

    struct Jigsaw : Event {
        Jigsaw() : Event("JigsawEvent::JigsawActivity", "JigsawEvent::JigsawActivityRemain") {}
        // Coins needed for the prize last taken, for the next one, and for the last of all.
        Seam<int()> lastCollected{"TourChestManager::GetLastCollectedDailyChallengeBonus"};
        Seam<int()> collecting{"TourChestManager::GetCollectingDailyChallengeBonus"};
        Seam<int()> complete{"TourChestManager::GetLastDailyChallengeBonus"};
        Seam<void(Window&, int openType, Done confirmAction)> setUpWindow{"Win_JigsawActivity::openType"};
    } jigsaw;

    Event minigame{"EventFlags::MiniGameEnabled", "EventFlags::MiniGameRemain"};

    struct OuterBuild : Event {
        OuterBuild() : Event("EventFlags::OuterBuildEnabled", "EventFlags::OuterBuildRemain") {}
        Seam<bool()> isCompleted{"OuterBuildManager::HasSceneBuildCompleted"};
        Seam<bool()> canAffordUpgrade{"OuterBuildManager::CanAffordAnyUpgrade"};
        Seam<int()> uncollectedPoints{"OuterBuildManager::GetUncollectPoints"};
        Seam<int()> multiplier{"OuterBuildManager::CurrentMultiplier"};
        Seam<void()> gainPoints{"OuterBuildManager::GainUncollectPoints"};
    } outerBuild;

    struct Cards {
        Seam<std::string()> remain{"CardFlags::CardCollectionRemain"};
        Seam<int(int eventId)> round{"CardCollectionSave::Round"};   // 0: the album is another event's
        Seam<bool()> isWonOut{"CardCollectionManager::IsCardCollectionClosed"};   // nothing is left to win
        Seam<bool()> hasNews{"CardCollectionSave::HasNewBinder"};
        Seam<void()> closeWindows{"CardCollectionFlow::CloseCardWindows"};
        Seam<void()> logEntryClick{"CardCollectionAnalytics::LogCardEntryClick"};
    } cards;

    struct Achievement {
        int id = 0;
        int stored = -1;   // highest step, as last noted
        int reached = -1;
    };
    struct Honours {
        Seam<void()> supplementBonuses{"TourChestManager::SupplementChallengeBonus"};   // jigsaw, then daily
        Seam<void(int season, int matchType)> saveTrophyTime{"UI_GloryRoom::SaveTrophyTime"};
        Seam<std::vector<Achievement>()> achievements{"TourChestManager::CheckAchievement"};
        /// Notes what is reached; those that have risen get today's date.
        Seam<void(const std::vector<Achievement>&)> store{"TourChestManager::SetAchievementState"};
    } honours;

    static MapFeatures& Now();
};
