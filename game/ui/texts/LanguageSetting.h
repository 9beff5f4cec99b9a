#pragma once

#include <string>
#include <vector>

#include "game/foundation/Event.h"
#include "runtime/scene/Asset.h"

/// A font of rich labels with the looks that it can take.
struct FontTMPEntry {
    std::string font;   // empty = none
    std::vector<std::string> materials;
};

/// "Assets/GameData/Font/FontConfig.asset": the fonts of plain labels, by the names of the tables below.
struct FontContainer : rt::Asset {
    std::vector<std::string> Fonts;
};

/// "Assets/GameData/Font/FontTMPConfig.asset"
struct FontTMPContainer : rt::Asset {
    std::vector<FontTMPEntry> FontTMPs;
};

/// The language of all texts and the fonts that write it. English until `StringLoader::Init` has asked the
/// device.
///
/// A change moves fonts only. Whoever changes the language then calls `StringLoader::RefreshAllString`.
class LanguageSetting {
public:
    /// The order of the columns in every text table.
    enum eLanguage {   // sic
        EN,
        FR,
        IT,
        DE,
        ES,
        JA,
        PT,
        RU,
        ZH_CN,
        ZH_TW,
        ZH_HK,
        KO,
        AR,
        NL,
        TR,
        ID,
        TH,
        VI,
        EN_GB,
        FA,
        PL,
        SV,
        HI,
        TOTAL_COUNT,
        ES_ES,   // no column
        EN_US,   // no column
    };
    using LanguageEvent = Common::Event<eLanguage>;

    static eLanguage Language();
    static void SetLanguage(eLanguage language);
    static LanguageEvent& OnSetLanguage();

    /// The language whose texts and fonts it uses: its own, or English for those without a column.
    static eLanguage TableOf(eLanguage language);
    /// Arabic and Persian: texts arrive joined and turned round.
    static bool IsRightToLeft();

    /// Names of fonts; empty when the configuration lacks the one that the language wants.
    static std::string GetFontByLanguage(eLanguage language);
    static FontTMPEntry GetFontTMPByLanguage(eLanguage language);
    static float FontTMPCharSpace(eLanguage language);

    /// "pt-BR" and the like, for sorting and line breaks.
    static const char* Tag(eLanguage language);
};

/// Lets assets find the two font configurations.
void AddFontLoaders();
