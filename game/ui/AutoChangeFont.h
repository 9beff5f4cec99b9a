#pragma once

#include <string>
#include <vector>

#include "game/ui/LanguageSetting.h"
#include "runtime/scene/Component.h"
#include "runtime/ui/UiText.h"

/// Gives its plain label the font of the current language, now and after every change.
class AutoChangeFont : public rt::Component {
public:
    static void Describe(rt::Fields<AutoChangeFont>& saved) { saved("Listen", &AutoChangeFont::Listen); }

    virtual std::string CurrentFont() const;
    virtual void SetFont(std::string_view font);
    void InitFont();

private:
    virtual std::vector<AutoChangeFont*>& Living() const;   // all of its kind
    void Created() override;
    void Destroyed() override;
    void OnSetLanguage(const LanguageSetting::eLanguage& language);

    bool Listen = false;   // set: leaves the listening to the others, whose event changes this one too
    std::optional<Common::Listening> listening;
};

/// The same for labels that stand in the 3D world.
class AutoChangeFontTextMesh : public AutoChangeFont {
public:
    static void Describe(rt::Fields<AutoChangeFontTextMesh>& saved) { saved.Inherit<AutoChangeFont>(); }

    std::string CurrentFont() const override;
    void SetFont(std::string_view font) override;

private:
    std::vector<AutoChangeFont*>& Living() const override;
};

/// The same for rich labels, once: they keep their font until they are made again.
class AutoChangeFontTMP : public rt::Component {
public:
    static void Describe(rt::Fields<AutoChangeFontTMP>& saved);

    std::string CurrentFont() const;
    void InitFont();

private:
    void Created() override { InitFont(); }

    std::string needMaterial;   // part of the name of the wanted look
    bool Listen = false;        // without effect
};

/// Sets one of the few text sizes.
class FontSizeSelector : public rt::Component {
public:
    enum class E_FontSize { Size_30 = 30, Size_48 = 48, Size_60 = 60, Size_80 = 80, Size_120 = 120 };
    static void Describe(rt::Fields<FontSizeSelector>& saved) { saved("FontSize", &FontSizeSelector::size); }

private:
    void Created() override;
    int size = 30;   // an `E_FontSize`
};

/// An Arabic or Persian text that was broken into lines begins at the bottom: this turns the lines round.
class TextFixer : public rt::Component {
public:
    void FixText();

private:
    void Start() override;
};
