#pragma once

#include <initializer_list>
#include <map>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "game/foundation/Singleton.h"
#include "game/ui/texts/LanguageSetting.h"
#include "runtime/core/Format.h"

class StringID;
class StringIDTMP;

/// Every visible text by its id, in 23 languages, from "ui_string.csv".
class StringLoader : public Common::Singleton<StringLoader> {
public:
    using eLanguage = LanguageSetting::eLanguage;

    /// Reads the table, loads the fonts and takes the device's language. Throws `rt::DataError` for a missing
    /// or broken table and then leaves everything as it was.
    void Init();
    /// What is told before the save is open has the device's language, too. Without a table nothing is read.
    void InitBeforeSave();

    /// The id itself, and a warning, when there is no such text.
    std::string GetString(std::string_view id) const;
    std::string GetString(std::string_view id, std::span<const rt::FormatValue> args) const;
    std::string GetString(std::string_view id, std::initializer_list<rt::FormatValue> args) const {
        return GetString(id, std::span(args.begin(), args.size()));
    }
    std::string operator[](std::string_view id) const { return GetString(id); }

    bool Has(std::string_view id) const { return Find(id); }

    void RegisterString(StringID& label) { StringList.insert(&label); }
    void UnregisterString(StringID& label) { StringList.erase(&label); }
    void RegisterStringTMP(StringIDTMP& label) { StringTMPList.insert(&label); }
    void UnregisterStringTMP(StringIDTMP& label) { StringTMPList.erase(&label); }
    /// Whoever changed the language calls this.
    void RefreshAllString();

    /// The player's wish, such as "zh-TW": holds over the device.
    void Prefer(std::string_view tag);
    /// The device's, unless a flag keeps everybody at English.
    eLanguage GetLocalizedLanguage();
    eLanguage RefreshLocalizedLanguage();
    /// Follows a device whose language has changed meanwhile.
    void CheckLocalLanguage();

private:
    using Texts = std::unordered_map<std::string, std::string>;

    void ReadTexts();
    const std::string* Find(std::string_view id) const;
    void SpeakIn(eLanguage language) const;

    std::map<eLanguage, Texts> stringsdata;
    std::optional<eLanguage> preferred;
    std::set<StringID*> StringList;   // order of addresses does not matter: every label renders by itself
    std::set<StringIDTMP*> StringTMPList;
};
