#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/Singleton.h"
#include "runtime/core/Text.h"

/// Hides blocked words in names of other players behind asterisks, by the rules of "blocked_words.csv".
class BlockedWordManager : public Common::Singleton<BlockedWordManager> {
public:
    static constexpr const char* CsvFileName = "blocked_words.csv";
    static constexpr const char* DefaultAlertStringId = "k_name_invalid_alert";
    /// Anywhere; as a word when written with blanks around; % stands for anything.
    static constexpr int ModeLegacy = 0;
    static constexpr int ModeContains = 1;   // anywhere
    static constexpr int ModeWord = 2;       // as a word, also s.p.e.l.t out
    static constexpr int ModeExact = 3;      // the whole text

    struct Rule {
        std::string Pattern;                  // as in the file
        int Line = 0;                         // from 1
        std::optional<std::string> Literal;   // one of the two
        std::optional<rt::Regex> Regex;
    };

    void Init();
    void ReloadWords();

    /// Same length, matches as asterisks.
    std::string MaskBlockedWords(std::string_view input);
    bool ContainsBlockedWord(std::string_view input);
    /// Tells the same and shows nothing: the screens have messages of their own.
    bool ContainsBlockedWordAndAlert(std::string_view input,
                                     std::string_view alertStringId = DefaultAlertStringId,
                                     bool forceOpen = true);
    void ShowBlockedWordAlert(std::string_view, bool) {}

private:
    void LoadRules();

    std::vector<Rule> rules;   // in the order of the file
    bool isInitialized = false;
};
