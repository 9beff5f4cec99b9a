#pragma once

#include <array>
#include <string>

#include "game/foundation/Singleton.h"
#include "runtime/math/Vec.h"

/// Names of sprites, title and colours of the jigsaw event in each of its four themes. All getters answer for
/// the one in force.
class JigsawThemeManager : public Common::Singleton<JigsawThemeManager> {
public:
    enum class Theme : int { Theme0, Theme1, Theme2, Theme3 };
    // clang-format off
    /// What a template names as themed. The values stand in templates.
    enum class Element : int {
        Feature = 0, InfoImage = 1, CloseImage = 2, TitleOutlineColor = 3, TimeBGImage = 4, Pieces = 5,
        BGImage = 6, BagImage = 7, BagShadowImage = 8, StartPicture = 9, FullPicture = 10, CoinImage = 11,
        PopupBGImage = 12, RuleFrameImage = 13, WinProgressBarImage = 14, TitleId = 15,
        WinProgressBGColor = 16, EntryBGImage = 17, ProgressCircle = 18,
    };
    // clang-format on

    void Init();
    /// One for the whole build.
    static Theme EffectiveTheme() { return Theme::Theme3; }
    /// Each theme's pieces have one of their own, so that only those in use are loaded.
    static std::string PiecesAtlas();

    std::string InfoImage() const { return InForce(InfoImages); }
    std::string CloseImage() const { return InForce(CloseImages); }
    rt::Color TitleOutlineColor() const;
    std::string TimeBGImage() const { return InForce(TimeBGImages); }
    std::string BGImage() const { return InForce(BGImages); }
    std::string BagImage() const { return InForce(BagImages); }
    std::string BagShadowImage() const { return InForce(BagShadowImages); }
    std::string StartPicture() const { return InForce(StartPictures); }
    std::string FullPicture() const { return InForce(FullPictures); }
    std::string CoinImage() const { return InForce(CoinImages); }
    std::string PopupBGImage() const { return InForce(PopupBGImages); }
    std::string TitleId() const { return InForce(TitleIds); }
    rt::Color WinProgressBGColor() const;
    std::string EntryBGImage() const { return InForce(EntryBGImages); }
    std::string ProgressCircle() const { return InForce(ProgressCircles); }

private:
    using Names = std::array<std::string, 4>;
    using Colors = std::array<uint32_t, 4>;   // RRGGBBAA

    template <class Entry>
    static Entry InForce(const std::array<Entry, 4>& table) {
        return table[static_cast<size_t>(EffectiveTheme())];
    }

    Names InfoImages, CloseImages, TimeBGImages, BGImages, BagImages, BagShadowImages, StartPictures,
        FullPictures, CoinImages, PopupBGImages, TitleIds, EntryBGImages, ProgressCircles;
    Colors TitleOutlineColors{}, WinProgressBGColors{};
};
