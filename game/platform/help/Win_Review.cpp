/*
 * Decides when a prompt for a rating is due, and runs that prompt. CheckPopReview compares the
 * progress with the levels of the player's plan, then looks at three stored settings: whether a
 * prompt has come since the last check at another level, when it came, and whether he has rated.
 * OnOpen writes the first two when the game asks by itself; Review and InAppReview write the last.
 * A window opened from the settings therefore uses up no automatic prompt.
 */
#include "game/platform/help/Win_Review.h"

#include <algorithm>
#include <cstdio>
#include <optional>

#include "game/foundation/AppState.h"
#include "game/foundation/Const.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/data/Csv.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/foundation/log/EventLog.h"
#include "game/net/save/GameProgress.h"
#include "game/platform/help/Links.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/dialogs/IngameReviewManager.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace {

constexpr const char* promptedKey = "poped_review";   // sic
constexpr const char* reviewedKey = "review_clicked";
constexpr const char* lastPromptKey = "last_poped_date";

using Plans = std::vector<std::vector<int>>;   // the levels of each plan
// An empty optional means not read yet. A table without rows is kept as no plans and is not read
// again.
struct ReviewTable {
    std::optional<Plans> review_levels;
};
rt::Static<ReviewTable> reviewTable;

// Turns rows into columns: the rows 5,8 and 12,20 give the plans {5, 12} and {8, 20}. The first
// row sets the number of plans. Cells that are no number are passed over, so plans may differ in
// length.
Plans LoadReviewLevels() {
    const auto rows = Common::Util::ReadCsv("rating_level.csv", true);
    Plans plans(rows.empty() ? 0 : rows[0].size());
    for (const auto& row : rows)
        for (size_t plan = 0; plan < std::min(row.size(), plans.size()); ++plan)
            if (int level = 0; rt::TryParse(row[plan], level)) plans[plan].push_back(level);
    return plans;
}

/// None when what is stored is no date.
std::optional<std::chrono::local_seconds> LastPrompt() {
    using namespace std::chrono;
    // Without a stored date this old one stands in, so the day's wait does not hold up a first
    // prompt.
    const std::string text = rt::Settings::GetString(lastPromptKey, "2020-1-1");
    if (const auto date = PZ::Utils::ParseDate(text)) return local_seconds(date->time_since_epoch());
    int month, day, year, hour, minute, second;
    // The form that OnOpen writes; all six numbers must be there.
    if (std::sscanf(text.c_str(), "%2d/%2d/%4d %2d:%2d:%2d", &month, &day, &year, &hour, &minute, &second) !=
        6)
        return std::nullopt;
    const year_month_day date = std::chrono::year(year) / month / day;
    if (!date.ok()) return std::nullopt;
    return local_days(date) + hours(hour) + minutes(minute) + seconds(second);
}

}   // namespace

void Win_Review::Describe(rt::Fields<Win_Review>& saved) {
    saved("closeBtn", &Win_Review::closeBtn);
    saved("reviewBtn", &Win_Review::reviewBtn);
    saved("stars", &Win_Review::stars);
}

bool Win_Review::CheckPopReview(bool needDecrease) {
    if (!Links::Has(Links::Place::StorePage)) return false;
    if (!reviewTable->review_levels) reviewTable->review_levels = LoadReviewLevels();
    const Plans& plans = *reviewTable->review_levels;
    const size_t plan = PZ::ABTest::ReviewPlanB() ? 1 : 0;
    // needDecrease counts as 1: with progress 13, the level looked for is 12.
    if (plan >= plans.size() || !std::ranges::count(plans[plan], GameProgress::Progress() - needDecrease)) {
        // Reset only where it exists, because OnOpen takes the mere presence of the key as the
        // sign of an earlier prompt.
        if (rt::Settings::Has(promptedKey)) rt::Settings::SetInt(promptedKey, 0);
        return false;
    }
    const auto last = LastPrompt();
    if (!last || rt::Settings::GetInt(promptedKey) != 0 || rt::Settings::GetInt(reviewedKey) != 0)
        return false;
    // One that lies ahead was noted by a clock that was wrong.
    return std::chrono::abs(PZ::Utils::GetLocalTime() - *last) >= std::chrono::hours(24);
}

void Win_Review::InAppReview() {
    IngameReviewManager::Instance().LaunchIngameRewiew();
    MarkReviewed();
}

void Win_Review::MarkReviewed() {
    rt::Settings::SetInt(reviewedKey, 1);
}

void Win_Review::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    SoundEffect::Instance().Play(SoundID::LevelStartPopup);
    isAutomatic = TryParameterAs<bool>(parameter).value_or(false);
    // Must come before the key is written below, or the first automatic prompt would already show
    // full stars.
    if ((isAutomatic && rt::Settings::Has(promptedKey)) || PZ::ABTest::ShowFullStar())
        for (const auto& star : stars)
            star->SetSprite(Common::ResourcesManager::Instance().GetSprite(PZ::Const::SpriteAtlas2DTexture(),
                                                                           "icon_full_star"));
    if (isAutomatic) {
        rt::Settings::SetInt(promptedKey, 1);
        rt::Settings::SetString(
            lastPromptKey,
            rt::FormatDate("MM/dd/yyyy HH:mm:ss", PZ::Utils::GetLocalTime().time_since_epoch().count()));
    }
    closeBtn->Clicked.Add({this, [] { SoundEffect::Instance().Play(SoundID::LevelStartPopupClose); }});
    CloseOnClick(closeBtn);
    reviewBtn->Clicked.Add(this, &Win_Review::Review);
}

void Win_Review::Review() {
    // Once the window is no longer open, a further click must not open the store and log again.
    if (!IsOpen()) return;
    Links::OpenStorePage();
    PZ::AppState::Instance().JustWatchedVideo = 2;   // his return from the store is no occasion for an advert
    MarkReviewed();
    Close();
    EventLog::LogEvent(isAutomatic ? "review_clicked" : "review_clicked_initiative");
}

void Win_Review::OnClose() {
    Closed = true;
    WindowBase::OnClose();
}
