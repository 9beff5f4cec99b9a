/*
 * Answers which colour or image name a screen element should use under the current theme. Each
 * element has a table with one column per theme, and macros generate one accessor per table that
 * reads the column of effectiveTheme. Init and SetEffectiveTheme keep that value inside the
 * tables, which is what lets the lookup go unchecked. The ChallengeCollection tests at the end are
 * separate: they look at the running event id, not at the effective theme.
 */
#include "game/ui/ThemeManager.h"

#include "game/foundation/Colors.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Statics.h"

namespace {

// Sets the length of each table, so a new Theme widens them all. A row with too few entries still
// compiles: a missing colour becomes 0, fully transparent, and a missing image name becomes a null
// pointer, from which no std::string can be built. Fill in every row when adding a theme.
constexpr int ThemeCount = static_cast<int>(ThemeManager::Theme::Count);
using Colors = uint32_t[ThemeCount];   // RRGGBBAA
using Images = const char* [ThemeCount];

// One column for each `Theme`, in its order.
// clang-format off
constexpr Colors MainColors              = {0xE7EEFEFF, 0xFFF9E6FF, 0x5841AAFF, 0xFFFFFFFF, 0xFFF8D5FF, 0x080501FF, 0x2B977AFF};
// The same value in each column, yet it still needs one entry per theme, because the generated
// accessor indexes this table like any other.
constexpr Colors SecondColors            = {0x541B99FF, 0x541B99FF, 0x541B99FF, 0x541B99FF, 0x541B99FF, 0x541B99FF, 0x541B99FF};
constexpr Colors ThirdColors             = {0xFDBE2EFF, 0xFDBE2EFF, 0xFDBE2EFF, 0xFDBE2EFF, 0xFDBE2EFF, 0xFDBE2EFF, 0xFDBE2EFF};
constexpr Colors FourthColors            = {0x5C7CE1FF, 0x5C7CE1FF, 0x5C7CE1FF, 0x5C7CE1FF, 0x5C7CE1FF, 0x5C7CE1FF, 0x5C7CE1FF};
constexpr Colors FifthColors             = {0x20304AFF, 0x20304AFF, 0x20304AFF, 0x20304AFF, 0x20304AFF, 0x20304AFF, 0x20304AFF};
constexpr Colors MainTextColors          = {0x2C3369FF, 0x330B06FF, 0x2C3369FF, 0xFFF6D1FF, 0xFFFFFFFF, 0xFFFFFFFF, 0xEEFDF6FF};
constexpr Colors SecondTextColors        = {0x89A3D3FF, 0x89A3D3FF, 0x89A3D3FF, 0x89A3D3FF, 0x89A3D3FF, 0x89A3D3FF, 0x89A3D3FF};
constexpr Colors ThirdTextColors         = {0xFEFB34FF, 0xFEFB34FF, 0xFEFB34FF, 0xFEFB34FF, 0xFEFB34FF, 0xFEFB34FF, 0xFEFB34FF};
constexpr Colors ButtonTextColors        = {0xFFFFFFFF, 0xFFFFFFFF, 0xFFFFFFFF, 0xFFFFFFFF, 0xFFFFFFFF, 0xFFFFFFFF, 0xFFFFFFFF};
// Matches MainTextColors from the fourth column on and differs in the first three, so a change to
// the later themes' text colour probably concerns both rows.
constexpr Colors TMPTextColors           = {0xAC0000FF, 0xAC0000FF, 0xAC0000FF, 0xFFF6D1FF, 0xFFFFFFFF, 0xFFFFFFFF, 0xEEFDF6FF};
// The last two digits are opacity. The first and third columns use 50 and let what lies behind
// show through, while the others are opaque.
constexpr Colors CompetitionBgColors     = {0x541B9950, 0xDECBAFFF, 0x541B9950, 0xFFFFFFFF, 0xFFFFFFFF, 0xFFFFFFFF, 0xFFFFFFFF};
constexpr Colors CompetitionTextColors   = {0x2C3369FF, 0x330B06FF, 0x2C3369FF, 0xFFF6D1FF, 0xFCFFCAFF, 0x9FF6D5FF, 0xFFFFFFFF};
constexpr Colors LevelProgressBGColors   = {0x5E5B9EFF, 0x5E5B9EFF, 0x5E5B9EFF, 0x391E0BFF, 0x321A04FF, 0x1B1D29FF, 0x4E4F43FF};
constexpr Colors LevelProgressFillColors = {0x37FFB6FF, 0x37FFB6FF, 0x37FFB6FF, 0xEEA735FF, 0xFED41DFF, 0xFF9001FF, 0xFFE56DFF};
constexpr Colors MissionProgressBGColors = {0x5E5B9EFF, 0x5E5B9EFF, 0x5571B7FF, 0x391E0BFF, 0x321C0DFF, 0x1B1D29FF, 0x0C2721E4};
constexpr Colors RewindFillBGColors      = {0x627185FF, 0x627185FF, 0x7367A2FF, 0x6C5B13FF, 0x3C4A26FF, 0x25100DFF, 0x113530FF};
constexpr Colors RewindFillColors        = {0x8EFF42FF, 0x8EFF42FF, 0x79EDF9FF, 0xFFEE36FF, 0xFFEE36FF, 0xFFE476FF, 0xFFE56DFF};
constexpr Colors RewindTextColors        = {0x5D76CBFF, 0x5D76CBFF, 0x5540A8FF, 0xFFFFFFFF, 0xFCFFD3FF, 0xFFFFFFFF, 0xFDEFEFFF};
constexpr Colors ClubToggleColors        = {0xBBDAFFFF, 0xBBDAFFFF, 0xD7DDFFFF, 0xDFB05EDE, 0xFFD5A2FF, 0xF796E8FF, 0xF796E8FF};
constexpr Colors TitleColors             = {0xFFFFFFFF, 0xFFFFFFFF, 0xFFFFFFFF, 0x5E300EFF, 0x0D1E5CFF, 0x242223FF, 0x7D5015FF};
constexpr Colors ClubToggleTextColors    = {0x000000FF, 0x000000FF, 0x000000FF, 0xFFF6D1FF, 0x162481FF, 0xFFFFFFFF, 0x402119FF};
// The last four columns carry an opacity of 74, so the light is fainter there than in the first
// three.
constexpr Colors BadgeLightColors        = {0xFFFFFFFF, 0xFFFFFFFF, 0xFFFFFFFF, 0xD39A3C74, 0xDDCE2F74, 0xDEAF4C74, 0xFFE47474};
constexpr Colors OpenBagLightColors      = {0x4E9ADAFF, 0x4E9ADAFF, 0x4E9ADAFF, 0xAE894AFF, 0xA33C3CFF, 0x4E9ADAFF, 0x4E9ADAFF};
constexpr Colors OpenBagLightBColors     = {0x599CDDFF, 0x599CDDFF, 0x599CDDFF, 0xD1A758FF, 0xCC4949FF, 0x599CDDFF, 0x599CDDFF};
constexpr Colors PanelTextColors         = {0x2C3369FF, 0x330B06FF, 0x2C3369FF, 0xFAC15FFF, 0xFCFECAFF, 0xFFFFFFFF, 0x7A5015FF};
constexpr Colors ClubToggleOffTextColors = {0x000000FF, 0x000000FF, 0x000000FF, 0xFFF6D1FF, 0xFFFFFFFF, 0xFFFFFFFF, 0x402119FF};

// Image names follow the same column order as the colours. They are only strings here, so a
// misspelt one compiles and shows up when the image is looked up.
constexpr Images MainButtonImages = {
    "Button_blue_181", "Button_blue_181", "Button_blue_181", "Button_blue_181", "Button_blue_181", "Button_blue_181", "Button_blue_181"};
constexpr Images SecondButtonImages = {
    "Button_green_180", "Button_green_180", "Button_green_180", "Button_green_180", "Button_green_180", "Button_green_180", "Button_green_180"};
constexpr Images StartButtonImages = {
    "Button_green_540", "Button_green_540", "Button_green_540", "Button_green_540", "Button_green_540", "Button_green_540", "Button_green_540"};
constexpr Images StartButtonIconImages = {
    "icon_go", "icon_go", "icon_go", "icon_go", "icon_go", "icon_go", "icon_go"};
constexpr Images CloseButtonImages = {
    "close", "close_instance", "close", "close3", "close4", "close5", "close"};
constexpr Images CheckImages = {
    "icon_check_blue", "icon_check_blue", "icon_check_blue", "icon_check_green", "icon_check_blue", "icon_check_blue", "icon_check_green"};
// Where a name ends in a theme number, it is the column's index counted from zero: btn_missions3
// stands in the fourth column, index 3. The first three columns share the name without a number.
constexpr Images MissionButtonImages = {
    "btn_missions", "btn_missions", "btn_missions", "btn_missions3", "btn_missions4", "btn_missions5", "btn_missions6"};
constexpr Images ConfirmButtonImages = {
    "Button_blue_540", "Button_blue_540", "Button_blue_540", "Button_green_540", "Button_blue_540", "Button_blue_540", "Button_green_540"};
constexpr Images LevelBGImages = {
    "bonus_level_bg", "bonus_level_bg", "bonus_level_bg", "bonus_level_bg3", "bonus_level_bg4", "bonus_level_bg5", "bonus_level_bg6"};
constexpr Images ExtraBGImages = {
    "extra_panel_daily_challenge", "extra_panel_daily_challenge", "extra_panel_daily_challenge", "extra_panel_daily_challenge3", "extra_panel_daily_challenge4", "extra_panel_daily_challenge5", "extra_panel_daily_challenge6"};
constexpr Images PopupBGImages = {
    "popup_block_new1", "popup_block_new1", "popup_block_challenge", "popup_block_challenge3", "popup_block_challenge4", "popup_block_challenge5", "popup_block_challenge6"};
constexpr Images RibbonImages = {
    "ribbon", "ribbon", "ribbon_challenge", "ribbon_challenge3", "ribbon_challenge4", "ribbon_challenge5", "ribbon_challenge6"};
constexpr Images CloseCircleImages = {
    "close_simple", "close_simple", "close_challenge", "close_challenge3", "close_challenge4", "close_challenge5", "close_challenge6"};
constexpr Images ProgressHandleImages = {
    "progress_handle", "progress_handle", "progress_handle", "progress_handle3", "progress_handle4", "progress_handle5", "progress_handle6"};
constexpr Images RewardBGImages = {
    "missions_reward", "missions_reward", "missions_reward", "missions_reward3", "missions_reward4", "missions_reward5", "missions_reward6"};
constexpr Images PopupBlockImages = {
    "", "", "missions_block", "missions_block3", "missions_block4", "missions_block5", "missions_block6"};
// Shares its first two names with PopupBGImages; from the third column on it has its own "_new"
// set.
constexpr Images PopupBG2Images = {
    "popup_block_new1", "popup_block_new1", "popup_block_challenge_new", "popup_block_challenge_new3", "popup_block_challenge_new4", "popup_block_challenge_new5", "popup_block_challenge_new6"};
constexpr Images ClubToggleOffImages = {
    "club_toggle_off", "club_toggle_off", "club_toggle_off", "club_toggle_off3", "club_toggle_off4", "club_toggle_off5", "club_toggle_off6"};
constexpr Images ClubToggleOnImages = {
    "club_toggle_on", "club_toggle_on", "club_toggle_on", "club_toggle_on3", "club_toggle_on4", "club_toggle_on5", "club_toggle_on6"};
constexpr Images OpenBagBGImages = {
    "open_bag_bg", "open_bag_bg", "open_bag_bg", "open_bag_bg3", "open_bag_bg4", "open_bag_bg5", "open_bag_bg6"};
// In the first three columns the names equal those in LevelBGImages, so a finished level keeps the
// same background there. Only the later themes have a separate finished picture.
constexpr Images LevelBGFinishedImages = {
    "bonus_level_bg", "bonus_level_bg", "bonus_level_bg", "bonus_level_bg_finished3", "bonus_level_bg_finished4", "bonus_level_bg_finished5", "bonus_level_bg_finished6"};
// The last column goes back to the plain name instead of a numbered one, so the numbering cannot
// be used to work out a name.
constexpr Images BagImages = {
    "challenge_bag", "challenge_bag", "challenge_bag", "challenge_bag3", "challenge_bag4", "challenge_bag5", "challenge_bag"};
// The sixth entry is the four-letter text "null", not a null pointer, and the accessor returns it
// as an ordinary string.
constexpr Images MaskImages = {
    "popup_block1", "popup_block1", "popup_block1", "popup_block1", "popup_block1", "null", "popup_block1"};
constexpr Images CoinImages = {
    "daily_coin", "daily_coin", "daily_coin", "daily_coin3", "daily_coin4", "daily_coin5", "daily_coin6"};
constexpr Images PKPreviousImages = {
    "pk_winner", "pk_winner", "pk_winner", "pk_winner3", "pk_winner4", "pk_winner", "pk_winner"};
constexpr Images PKNextImages = {
    "pk_next", "pk_next", "pk_next", "pk_winner3", "pk_winner4", "pk_next", "pk_next"};
// clang-format on

template <class Entry>
Entry Of(const Entry (&table)[ThemeCount], ThemeManager::Theme theme) {
    // No range check. Taking the table by reference to an array of ThemeCount makes the compiler
    // reject one of another length, but the theme itself must already be valid.
    return table[static_cast<int>(theme)];
}

rt::Static<ThemeManager> instance;

// Asks for the event id on each call, so the answer follows a change of the flag without any reset
// here.
bool RunsEvent(int id) {
    return PZ::ABTest::DailyChallengeEventId() == id;
}

}   // namespace

ThemeManager& ThemeManager::Instance() {
    return *instance;
}

void ThemeManager::Init() {
    // Also serves as a reset, since it drops whatever SetEffectiveTheme chose earlier.
    effectiveTheme = Theme::Common;
}

void ThemeManager::SetEffectiveTheme(Theme theme) {
    // Count is a bound and not a theme, so it is refused along with anything below Common. A
    // refused value becomes DailyChallenge rather than Common, which means a bad number still
    // gives a themed look.
    const bool exists = theme >= Theme::Common && theme < Theme::Count;
    effectiveTheme = exists ? theme : Theme::DailyChallenge;
}

// The pasted s links accessor and table: MainColor reads MainColors. A name in the list without a
// table of that spelling fails to compile.
#define THEME_COLOR(name)                                             \
    rt::Color ThemeManager::name() const {                            \
        return Common::Util::HexToColor(Of(name##s, effectiveTheme)); \
    }
// Builds a new string on each call, so the caller owns the result and can keep it after the theme
// changes.
#define THEME_IMAGE(name)                    \
    std::string ThemeManager::name() const { \
        return Of(name##s, effectiveTheme);  \
    }
// The two lists name the accessors to generate. Adding an element takes both a list entry and a
// table above with the same name plus s.
THEME_COLORS(THEME_COLOR)
THEME_IMAGES(THEME_IMAGE)

bool ThemeManager::ChallengeCollection3() const {
    // The event ids follow no order that matches the collection numbers: 81, 82, 71 and 21 stand
    // for 3, 4, 5 and 6. As they all differ, one id satisfies at most one of these four tests, and
    // any other id satisfies none.
    return RunsEvent(81);
}
bool ThemeManager::ChallengeCollection4() const {
    return RunsEvent(82);
}
bool ThemeManager::ChallengeCollection5() const {
    return RunsEvent(71);
}
bool ThemeManager::ChallengeCollection6() const {
    return RunsEvent(21);
}
