#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace rt {

/// One font file in the chain of a logical font.
struct FontFace {
    /// File name without folder, looked up in the game's and the system's font folders.
    std::string file;
    int index = 0;        // within a collection (.ttc)
    float scale = 1;      // of the label's size: Thai needs 1.06 to look as large as Latin
    float embolden = 0;   // outline in its own ink, part of the size
    float raise = 0;      // upwards, part of the size
};

/// Fonts by logical name. A label asks for "headline" or "words" and never for a file; each letter comes from
/// the first face that has it.
class Fonts {
public:
    /// Replaces the chain of that name. Labels laid out before keep their old letters until they are laid out
    /// again.
    static void Define(std::string_view name, std::vector<FontFace> faces);
    /// The other chains follow when a font lacks a letter of the current language's form: Japanese, Korean
    /// and the two Chinese forms share code points but not shapes. "ja", "ko", "zh-Hans", "zh-Hant"; anything
    /// else = "ja".
    static void SetHanForm(std::string_view languageTag);
    /// Searched before the system's folders.
    static void AddFolder(std::string folder);

    /// "headline": extra-condensed black. "words": condensed bold. Both cover every language of the game.
    static constexpr std::string_view Headline = "headline";
    static constexpr std::string_view Words = "words";

    /// Counts changes of chains and forms: a label laid out under another number is laid out again.
    static int Version();
};

}   // namespace rt
