#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "game/ui/texts/LanguageSetting.h"

/// The language that a system's tag names: "sv-SE", "zh-TW", "pt". None: the game doesn't speak it.
std::optional<LanguageSetting::eLanguage> LanguageOfTag(std::string_view tag);

/// What somebody has typed to choose a language. Throws when it names none, and lists all.
std::string ReadLanguageTag(const std::string& typed);
