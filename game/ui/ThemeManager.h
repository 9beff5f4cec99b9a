#pragma once

#include <string>

#include "runtime/math/Vec.h"

// clang-format off
#define THEME_COLORS(X) \
    X(MainColor) X(SecondColor) X(ThirdColor) X(FourthColor) X(FifthColor) X(MainTextColor) \
    X(SecondTextColor) X(ThirdTextColor) X(ButtonTextColor) X(TMPTextColor) X(CompetitionBgColor) \
    X(CompetitionTextColor) X(LevelProgressBGColor) X(LevelProgressFillColor) X(MissionProgressBGColor) \
    X(RewindFillBGColor) X(RewindFillColor) X(RewindTextColor) X(ClubToggleColor) X(TitleColor) \
    X(ClubToggleTextColor) X(BadgeLightColor) X(OpenBagLightColor) X(OpenBagLightBColor) \
    X(PanelTextColor) X(ClubToggleOffTextColor)
#define THEME_IMAGES(X) \
    X(MainButtonImage) X(SecondButtonImage) X(StartButtonImage) X(StartButtonIconImage) \
    X(CloseButtonImage) X(CheckImage) X(MissionButtonImage) X(ConfirmButtonImage) X(LevelBGImage) \
    X(ExtraBGImage) X(PopupBGImage) X(RibbonImage) X(CloseCircleImage) X(ProgressHandleImage) \
    X(RewardBGImage) X(PopupBlockImage) X(PopupBG2Image) X(ClubToggleOffImage) X(ClubToggleOnImage) \
    X(OpenBagBGImage) X(LevelBGFinishedImage) X(BagImage) X(MaskImage) X(CoinImage) X(PKPreviousImage) \
    X(PKNextImage)
// clang-format on

/// Names are also written in remote flags.
enum class GameTheme : int {
    Common,
    Instance,   // champion road
    DailyChallenge,
    Thanksgiving2026,
    Christmas2026,
    PlaceHolde,   // sic
    PlaceHolder1,
    Count,
};

/// The look of the screens that change with the kind of match: for each theme a colour or a sprite name per
/// element. One theme is in effect; all getters answer for it.
///
/// The match context chooses it. Screens ask when they open, so a change shows on the next ones.
class ThemeManager {
public:
    using Theme = GameTheme;

    // clang-format off
    /// What a template names as themed. The values stand in templates.
    enum class Element : int {
        MainColor = 0, SecondColor = 1, MainTextColor = 2, SecondTextColor = 3, MainButtonImage = 4,
        SecondButtonImage = 5, Feature = 6, ButtonTextColor = 7, ThirdColor = 8, StartButtonImage = 9,
        ThirdTextColor = 10, FourthColor = 11, FifthColor = 12, TMPTextColor = 13,
        StartButtonIconImage = 14, CloseButtonImage = 15, CompetitionBgColor = 16,
        CompetitionTextColor = 17, CheckImage = 18, MissionButtonImage = 19, ConfirmButtonImage = 20,
        LevelBGImage = 21, LevelProgressBGColor = 22, LevelProgressFillColor = 23, ExtraBGImage = 24,
        PopupBGImage = 25, RibbonImage = 26, CloseCircleImage = 27, ProgressHandleImage = 28,
        RewardBGImage = 29, PopupBlockImage = 30, MissionProgressBGColor = 31, PopupBG2Image = 32,
        RewindFillBGColor = 33, RewindFillColor = 34, RewindTextColor = 35, ClubToggleColor = 36,
        TitleColor = 37, ClubToggleTextColor = 38, BadgeLightColor = 39, ClubToggleOffImage = 40,
        ClubToggleOnImage = 41, OpenBagBGImage = 42, OpenBagLightColor = 43, OpenBagLightBColor = 44,
        PanelTextColor = 45, LevelBGFinishedImage = 46, BagImage = 47, ClubToggleOffTextColor = 48,
        MaskImage = 49, CoinImage = 50, PKPreviousImage = 51, PKNextImage = 52,
    };
    // clang-format on

    static ThemeManager& Instance();
    void Init();

    Theme EffectiveTheme() const { return effectiveTheme; }
    /// A theme that does not exist counts as the daily challenge's.
    void SetEffectiveTheme(Theme theme);

#define THEME_COLOR(name) rt::Color name() const;
#define THEME_IMAGE(name) std::string name() const;
    THEME_COLORS(THEME_COLOR)
    THEME_IMAGES(THEME_IMAGE)
#undef THEME_COLOR
#undef THEME_IMAGE

    // The collection event that runs now. Callers take the art of the first that is true.
    bool ChallengeCollection3() const;
    bool ChallengeCollection4() const;
    bool ChallengeCollection5() const;
    bool ChallengeCollection6() const;

private:
    Theme effectiveTheme = Theme::Common;
};
