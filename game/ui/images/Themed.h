#pragma once

#include <memory>

#include "game/gamedata/career/Competition.h"
#include "game/ui/ThemeManager.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/Sprite.h"

// Components that give the graphic beside them its look once, when it first shows.

/// One element of the theme that is in effect.
class ThemeElement : public rt::Component {
public:
    static void Describe(rt::Fields<ThemeElement>& saved);
    /// From the atlas of all windows, else from that of the events.
    static std::shared_ptr<rt::Sprite> GetSprite(std::string_view name);

    ThemeManager::Element element = ThemeManager::Element::MainColor;
    ThemeManager::Theme featureTheme = ThemeManager::Theme::Common;   // `Feature` shows only in this one

private:
    void Start() override;
    void ShowSprite(std::string name) const;
};

/// One colour of the next match's competition. The graphic keeps its alpha.
class CompetitionTheme : public rt::Component {
public:
    static void Describe(rt::Fields<CompetitionTheme>& saved);

    PZ::GameData::eCompetitionColor ColorType{};
    bool IsVariant = false;

private:
    void Start() override;
};

/// A dimmed backdrop.
class BGColorSetting : public rt::Component {
private:
    void Start() override;
};

enum class E_ButtonColorStyle { BlueStyle, RedStyle, GreenStyle, PurpleStyle, OriginStyle };

/// One of five sets of colours for the states of a button.
class ButtonColor : public rt::Component {
public:
    static void Describe(rt::Fields<ButtonColor>& saved);
    static rt::ControlColors GetColorBlockByStyle(E_ButtonColorStyle style);
    void SwitchStyle();

    E_ButtonColorStyle ColorStyle = E_ButtonColorStyle::BlueStyle;

private:
    void Created() override { SwitchStyle(); }
};
