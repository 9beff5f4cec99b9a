/*
 * Keeps two JSON files of keys and values in memory, one for settings and one for protected texts,
 * each read when first used. Changes mark the file, and a flush writes it whole. Settings wait for
 * such a flush, while the protected store flushes within each change.
 */
#include "runtime/assets/Settings.h"

#include <nlohmann/json.hpp>

#include "runtime/assets/Files.h"
#include "runtime/assets/KeptFile.h"
#include "runtime/core/LockStep.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"

namespace rt {

namespace {

using Json = nlohmann::json;

/// One file of keys and values, readable and mendable by hand.
class KeyFile {
public:
    // The callback holds `this`, so the object must stay where it was built.
    KeyFile(const std::string& path, int mode) : file(path, mode, [this] { return Text(); }) {
        const auto text = Files::Read(path);
        if (!text) return;
        // With exceptions off, bad text gives a discarded value, which is no object. The values
        // then stay empty, and the file itself is replaced only after the first change.
        Json read = Json::parse(*text, nullptr, false);
        if (read.is_object()) {
            values = std::move(read);
            return;
        }
        // Somebody has edited it by hand: his work stays beside the new file
        if (Files::Write(path + ".broken", *text, mode))
            Log::Error("{0} cannot be understood; it is kept as {0}.broken", path);
    }

    const Json* Find(std::string_view key) const {
        const auto found = values.find(key);
        return found == values.end() ? nullptr : &*found;
    }
    void Set(std::string_view key, Json value) {
        Json& place = values[std::string(key)];
        // The library counts 1 and 1.0 as equal, so the types are compared too. A new key starts
        // as null and therefore differs from a number or text.
        if (place.type() == value.type() && place == value) return;
        place = std::move(value);
        file.Change();
    }
    void Delete(std::string_view key) {
        if (values.erase(std::string(key)) > 0) file.Change();
    }
    void DeleteAllBut(const std::function<bool(std::string_view key)>& stays) {
        for (auto value = values.begin(); value != values.end();) {
            if (stays(value.key())) {
                ++value;
                continue;
            }
            // `erase` invalidates the iterator and returns the next one, so only the branch that
            // keeps a value steps forward.
            value = values.erase(value);
            file.Change();
        }
    }
    void Flush() { file.Flush(); }
    void FlushSoon() {
        // `exchange` returns the old flag, so the writer is added once, at the first flush in the
        // background.
        if (!std::exchange(hasWorker, true)) LockStep::AddWriter([this] { file.FinishWriting(); });
        file.FlushSoon();
    }

private:
    /// Broken letters are replaced: one bad name must not lose every setting.
    std::string Text() const { return values.dump(1, '\t', false, Json::error_handler_t::replace); }

    // Declared before `file`, whose callback reads it, and so destroyed after it.
    Json values = Json::object();
    bool hasWorker = false;
    KeptFile file;
};

struct SettingsFile : KeyFile {
    SettingsFile() : KeyFile(Folders::Config() + "/settings.json", 0644) {}
};
struct ProtectedFile : KeyFile {
    ProtectedFile() : KeyFile(Folders::Config() + "/protected.json", 0600) {}
};
Static<SettingsFile> settings;
Static<ProtectedFile> protectedFile;

}   // namespace

int Settings::GetInt(std::string_view key, int missing) {
    const Json* value = settings->Find(key);
    // A text or a fraction such as 1.5 under this key gives `missing` too.
    return value && value->is_number_integer() ? value->get<int>() : missing;
}
std::string Settings::GetString(std::string_view key, std::string_view missing) {
    const Json* value = settings->Find(key);
    return value && value->is_string() ? value->get<std::string>() : std::string(missing);
}
void Settings::SetInt(std::string_view key, int value) {
    settings->Set(key, value);
}
void Settings::SetString(std::string_view key, std::string_view value) {
    settings->Set(key, value);
}
bool Settings::Has(std::string_view key) {
    return settings->Find(key);
}
void Settings::Delete(std::string_view key) {
    settings->Delete(key);
}
void Settings::DeleteAll() {
    DeleteAllBut([](std::string_view) { return false; });
}
void Settings::DeleteAllBut(const std::function<bool(std::string_view key)>& stays) {
    settings->DeleteAllBut(stays);
}
void Settings::Flush() {
    // Nothing is created just to be flushed.
    if (SettingsFile* read = settings.Existing()) read->Flush();   // else it may still be another game's
}
void Settings::FlushSoon() {
    if (SettingsFile* read = settings.Existing()) read->FlushSoon();
}

std::string ProtectedStore::Get(std::string_view key) {
    const Json* value = protectedFile->Find(key);
    return value && value->is_string() ? value->get<std::string>() : std::string();
}
void ProtectedStore::Set(std::string_view key, std::string_view value) {
    protectedFile->Set(key, value);
    // Setting the value it already has writes nothing, unless an earlier write failed: then this
    // tries again.
    protectedFile->Flush();
}
void ProtectedStore::Delete(std::string_view key) {
    protectedFile->Delete(key);
    protectedFile->Flush();
}

}   // namespace rt
