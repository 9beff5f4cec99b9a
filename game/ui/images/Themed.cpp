/*
 * Gives graphics and buttons their colours and sprites from the theme in effect, the current
 * competition or fixed values. ThemeElement's Start takes its element as a feature switch, then as
 * an image, then as a colour, and the first that fits ends the search. Sprites come through
 * SpriteIfThere, which gives null when the atlas cannot be had, so its callers try a second atlas
 * or pass the null on. The other components set colours on the graphic or button beside them.
 */
#include "game/ui/images/Themed.h"

#include "game/foundation/Colors.h"
#include "game/foundation/Const.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/UiImage.h"

namespace {

using Element = ThemeManager::Element;

// Each name in the THEME_COLORS list becomes one comparison, so an element outside the list ends
// in nullopt. The main colour of the common theme is answered before the list is reached.
std::optional<rt::Color> ThemeColorOf(Element element) {
    const ThemeManager& theme = ThemeManager::Instance();
    if (element == Element::MainColor && theme.EffectiveTheme() == ThemeManager::Theme::Common)
        return rt::Color{0, 0, 0, 0};
#define COLOR_OF(name) \
    if (element == Element::name) return theme.name();
    THEME_COLORS(COLOR_OF)
#undef COLOR_OF
    return std::nullopt;
}

std::optional<std::string> ThemeImageOf(Element element) {
    if (element == Element::LevelBGFinishedImage || element == Element::BagImage)
        return std::nullopt;   // windows ask for these themselves
    // Only this local copy changes: ShowSprite still sees PopupBG2Image and so adds no suffix to
    // the name.
    if (element == Element::PopupBG2Image && PZ::ABTest::UIStyleNew()) element = Element::PopupBGImage;
#define IMAGE_OF(name) \
    if (element == Element::name) return ThemeManager::Instance().name();
    THEME_IMAGES(IMAGE_OF)
#undef IMAGE_OF
    return std::nullopt;
}

/// None while the atlas's pack has not come.
std::shared_ptr<rt::Sprite> SpriteIfThere(std::string_view atlas, std::string_view name) {
    auto& resources = Common::ResourcesManager::Instance();
    return resources.PreloadAtlas(atlas) ? resources.GetSprite(atlas, name) : nullptr;
}

}   // namespace

void ThemeElement::Describe(rt::Fields<ThemeElement>& saved) {
    saved("element", &ThemeElement::element);
    saved("featureTheme", &ThemeElement::featureTheme);
}

std::shared_ptr<rt::Sprite> ThemeElement::GetSprite(std::string_view name) {
    const auto sprite = SpriteIfThere(PZ::Const::SpriteAtlas2DTexture(), name);
    return sprite ? sprite : SpriteIfThere(PZ::Const::Activity, name);
}

void ThemeElement::Start() {
    if (element == Element::Feature)
        Owner().SetActive(featureTheme == ThemeManager::Instance().EffectiveTheme());
    else if (const auto name = ThemeImageOf(element))
        ShowSprite(*name);
    else if (const auto color = ThemeColorOf(element); color && Get<rt::UiGraphic>())
        Get<rt::UiGraphic>()->SetColor(*color);
}

void ThemeElement::ShowSprite(std::string name) const {
    const auto* button = Get<rt::Button>();
    // A button's own graphic goes before an image beside it. If that graphic is no UiImage, the
    // cast gives null and nothing is set.
    auto* image =
        button && button->graphic ? dynamic_cast<rt::UiImage*>(button->graphic.Get()) : Get<rt::UiImage>();
    if (!image) return;
    if (element == Element::PopupBGImage && Owner().Parent() &&
        Owner().Parent()->Name().find("MatchInfo") != std::string::npos &&
        ThemeManager::Instance().EffectiveTheme() == ThemeManager::Theme::DailyChallenge)
        name += "1";

    std::shared_ptr<rt::Sprite> sprite;
    switch (element) {
        case Element::StartButtonImage:
        case Element::StartButtonIconImage:
        case Element::ConfirmButtonImage:
            sprite = SpriteIfThere(PZ::Const::SpriteAtlas2DTexture(), name);
            if (!sprite) sprite = SpriteIfThere(PZ::Const::SpriteAtlasCommon(), name);
            break;
        case Element::RewardBGImage:
        case Element::OpenBagBGImage:
            sprite = SpriteIfThere(PZ::Const::HighQualityActivity, name);
            break;
        default:
            sprite = GetSprite(name);
    }
    // A sprite that is not there replaces the old one with null, except for OpenBagBGImage, which
    // keeps what it has.
    if (sprite || element != Element::OpenBagBGImage) image->SetSprite(sprite);
    // This has to follow SetSprite, since the native size is that of the sprite now shown.
    if (element == Element::StartButtonIconImage) image->SetNativeSize();
}

void CompetitionTheme::Describe(rt::Fields<CompetitionTheme>& saved) {
    saved("ColorType", &CompetitionTheme::ColorType);
    saved("IsVariant", &CompetitionTheme::IsVariant);
}

void CompetitionTheme::Start() {
    const PZ::GameData::Competition* competition = PZ::GameDataEffective::Now().Competition;
    auto* graphic = Get<rt::UiGraphic>();
    if (!competition || !graphic) return;
    rt::Color color = PZ::GameData::GetCompetitionColorById(competition->Id, ColorType, IsVariant);
    // The competition's colour comes with an alpha of its own, so the graphic's is put in before
    // the colour is set.
    color.a = graphic->Alpha();
    graphic->SetColor(color);
}

void BGColorSetting::Start() {
    if (auto* graphic = Get<rt::UiGraphic>()) graphic->SetColor({0, 0, 0, 0.85f});
}

void ButtonColor::Describe(rt::Fields<ButtonColor>& saved) {
    saved("ColorStyle", &ButtonColor::ColorStyle);
}

rt::ControlColors ButtonColor::GetColorBlockByStyle(E_ButtonColorStyle style) {
    // Only the first three colours vary by style; the last two are shared by all. Red, green and
    // purple pass the same value for normal and highlighted, so a highlight does not change them.
    const auto block = [](uint32_t normal, uint32_t highlighted, uint32_t pressed) {
        return rt::ControlColors{rt::Color::Hex(normal), rt::Color::Hex(highlighted), rt::Color::Hex(pressed),
                                 rt::Color{0, 0, 0, 0}, Common::Util::HexToColor(0xC8C8C880)};
    };
    switch (style) {
        case E_ButtonColorStyle::BlueStyle:
            return block(0x259CE3, 0x08A3FF, 0x79C0EA);
        case E_ButtonColorStyle::RedStyle:
            return block(0xFB3766, 0xFB3766, 0xFD7092);
        case E_ButtonColorStyle::GreenStyle:
            return block(0x21CC19, 0x21CC19, 0x7BF275);
        case E_ButtonColorStyle::PurpleStyle:
            return block(0xDF40EC, 0xDF40EC, 0xF687FF);
        // OriginStyle lands here, and so does a number outside the enum.
        default:
            return block(0xFFFFFF, 0xF5F5F5, 0xC8C8C8);
    }
}

// Created calls this once; code that sets ColorStyle later has to call it again for the button to
// change.
void ButtonColor::SwitchStyle() {
    if (auto* dealBtn = Get<rt::Button>()) dealBtn->colors = GetColorBlockByStyle(ColorStyle);
}
