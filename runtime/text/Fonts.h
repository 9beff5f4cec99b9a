#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace rt {

/// One font file in the chain of a logical font.
struct FontFace {
    /// Takes the Japanese, Korean or Chinese member of a Noto CJK collection, after the language.
    static constexpr int ByLanguage = -1;

    std::string file;     // name without folder, looked up in the game's and the system's font folders
    int index = 0;        // within a collection (.ttc)
    float scale = 1;      // of the label's size: Thai needs 1.06 to look as large as Latin
    float line = 1.3f;    // least height of a line, part of the label's size
    float closest = 0;    // least height of a line, however closely the label sets them
    float raise = 0;      // upwards, part of the label's size
    float embolden = 0;   // outline in its own ink, part of the label's size
};

/// Fonts by logical name. A label asks for "headline" or "words" and never for a file; each letter comes from
/// the first face that has it. Main thread.
class Fonts {
public:
    /// "headline": extra-condensed black. "words": condensed bold. Both cover every language of the game.
    static constexpr std::string_view Headline = "headline";
    static constexpr std::string_view Words = "words";

    /// Replaces the chain of that name.
    static void Define(std::string_view name, std::vector<FontFace> faces);
    /// Another name for the same letters: the game's tables call their fonts by names of their own.
    static void DefineLike(std::string_view name, std::string_view known);
    /// Decides the shapes that Japanese, Korean and the two Chinese forms do not share, where a line may
    /// break, and capitals (Turkish). A tag such as "pt-BR" or "zh-Hant".
    static void SetLanguage(std::string_view tag);
    /// Searched before the system's folders.
    static void AddFolder(std::string folder);

    /// Moves with each of these calls: labels laid out under another number are laid out again.
    static int Version();
};

}   // namespace rt
