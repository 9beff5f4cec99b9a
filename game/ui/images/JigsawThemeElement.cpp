/*
 * On start, picks one theme entry by the element kind and hands it to the component beside it.
 * Most pictures come from the events' atlas through GetSprite, some from an atlas that is checked
 * first, and the rest are a text id, colours or the object's own visibility. The component that
 * fits the element must be on the same object, for it is used without a check.
 */
#include "game/ui/images/JigsawThemeElement.h"

#include "game/foundation/Const.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Format.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

void JigsawThemeElement::Describe(rt::Fields<JigsawThemeElement>& saved) {
    saved("element", &JigsawThemeElement::element);
    saved("featureTheme", &JigsawThemeElement::featureTheme);
    saved("imageName", &JigsawThemeElement::imageName);
}

std::shared_ptr<rt::Sprite> JigsawThemeElement::GetSprite(std::string_view name) {
    return Common::ResourcesManager::Instance().GetSprite(PZ::Const::Activity, name);
}

void JigsawThemeElement::Start() {
    const JigsawThemeManager& theme = JigsawThemeManager::Instance();
    // An imageName of "frame" under the theme with value 2 gives "frame_2". Only the cases for
    // pieces, rule frame and win progress bar use it.
    const std::string numbered = rt::Format("{0}_{1}", imageName, static_cast<int>(theme.EffectiveTheme()));
    switch (element) {
        using enum JigsawThemeManager::Element;
        case Feature:
            // Here the whole object goes on or off: it stays only under the one theme it was made
            // for.
            return Owner().SetActive(featureTheme == theme.EffectiveTheme());
        case InfoImage:
            return Show(GetSprite(theme.InfoImage()));
        case CloseImage:
            return Show(GetSprite(theme.CloseImage()));
        case TimeBGImage:
            return Show(GetSprite(theme.TimeBGImage()));
        case BGImage:
            return Show(GetSprite(theme.BGImage()));
        case BagImage:
            return Show(GetSprite(theme.BagImage()));
        case BagShadowImage:
            return Show(GetSprite(theme.BagShadowImage()));
        case StartPicture:
            return Show(GetSprite(theme.StartPicture()));
        case FullPicture:
            return Show(GetSprite(theme.FullPicture()));
        case CoinImage:
            return Show(GetSprite(theme.CoinImage()));
        case PopupBGImage:
            return Show(GetSprite(theme.PopupBGImage()));
        case Pieces:
            // The atlas depends on the theme as well as the name within it.
            return ShowFrom(theme.PiecesAtlas(), numbered);
        case EntryBGImage:
            return ShowFrom(PZ::Const::SpriteAtlas2DTexture(), theme.EntryBGImage());
        case ProgressCircle:
            return ShowFrom(PZ::Const::SpriteAtlas2DTexture(), theme.ProgressCircle());
        case TitleId:
            return Get<StringID>()->SetString(theme.TitleId());
        case WinProgressBGColor:
            return Get<rt::UiGraphic>()->SetColor(theme.WinProgressBGColor());
        case TitleOutlineColor:
            Get<rt::UiText>()->outlineColor = theme.TitleOutlineColor();
            return;
        // Both kinds share this step. Unlike the cases above that show what GetSprite returns,
        // they leave the image alone if the theme has no such sprite.
        case RuleFrameImage:
        case WinProgressBarImage:
            if (auto sprite = GetSprite(numbered)) Show(std::move(sprite));
    }
}

void JigsawThemeElement::Show(std::shared_ptr<rt::Sprite> sprite) {
    Get<rt::UiImage>()->SetSprite(std::move(sprite));
}

// Asks for the atlas before the sprite; if there is none, the image keeps what it shows.
void JigsawThemeElement::ShowFrom(const std::string& atlas, const std::string& name) {
    Common::ResourcesManager& resources = Common::ResourcesManager::Instance();
    if (const auto loaded = resources.GetSpriteAtlas(atlas, false)) Show(resources.GetSprite(atlas, name));
}
