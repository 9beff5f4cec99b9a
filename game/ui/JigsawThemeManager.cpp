/*
 * Fills tables with one entry per theme, in the order of the `Theme` enum, and turns the entry in
 * force into a name or colour. `Init` must run before the getters that read them: until then names
 * are empty and colours 0. `PiecesAtlas` uses no table and does not depend on it.
 */
#include "game/ui/JigsawThemeManager.h"

#include "game/foundation/Colors.h"
#include "game/foundation/Const.h"

void JigsawThemeManager::Init() {
    // Themes may share a picture: the last entry, for `Theme3`, repeats that of `Theme1`.
    InfoImages = {"info", "info1", "info2", "info1"};
    CloseImages = {"close_jigsaw", "close_jigsaw1", "close_jigsaw2", "close_jigsaw1"};
    TitleOutlineColors = {0x380403FF, 0xFFFFFFFF, 0x083C7DFF, 0xFFFFFFFF};
    TimeBGImages = {"time_bg1", "time_bg1", "time_bg2", "time_bg1"};
    BGImages = {"bg_di1", "bg_di1", "bg_di2", "bg_di3"};
    BagImages = {"bag0", "bag1", "bag2", "bag3"};
    BagShadowImages = {"bag_shadow1", "bag_shadow1", "bag_shadow2", "bag_shadow3"};
    StartPictures = {"start_picture", "start_picture1", "start_picture2", "start_picture3"};
    FullPictures = {"full_picture", "full_picture1", "full_picture2", "full_picture3"};
    CoinImages = {"jigsaw_coin", "jigsaw_coin1", "jigsaw_coin2", "jigsaw_coin3"};
    PopupBGImages = {"popup_bg", "popup_bg1", "popup_bg2", "popup_bg3"};
    TitleIds = {"worldcup2026_jigsaw", "championscup2026_jigsaw", "easter2026_jigsaw",
                "worldcuphost2026_jigsaw"};
    WinProgressBGColors = {0x1049CBFF, 0x1049CBFF, 0xF4AE06FF, 0x620968FF};
    EntryBGImages = {"btn_bg1", "btn_bg1", "btn_bg2", "btn_bg3"};
    ProgressCircles = {"progress_circle", "progress_circle", "progress_circle2", "progress_circle"};
}

std::string JigsawThemeManager::PiecesAtlas() {
    // The theme's number ends the name, so `Theme3` gives the constant followed by 3.
    return PZ::Const::SpriteAtlasJigsaw + std::to_string(static_cast<int>(EffectiveTheme()));
}

rt::Color JigsawThemeManager::TitleOutlineColor() const {
    return Common::Util::HexToColor(InForce(TitleOutlineColors));
}

rt::Color JigsawThemeManager::WinProgressBGColor() const {
    return Common::Util::HexToColor(InForce(WinProgressBGColors));
}
