/*
 * Reads the operator's choices from a JSON file over the defaults and checks that certificate and
 * key are both there or both absent. Broken JSON and a field of the wrong type end in the same
 * rt::DataError.
 */
#include "server/world/Settings.h"

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>

#include "runtime/core/Error.h"

namespace server {

Settings Settings::Read(const std::string& folder) {
    const std::string path = folder + "/settings.json";
    Settings settings;
    if (!std::filesystem::exists(path)) return settings;
    try {
        const auto file = nlohmann::json::parse(std::ifstream(path));
        // A relative name is sought in the server's folder; an absolute one replaces the folder.
        // Empty must stay empty: joined, it would name the folder and pass for a given file.
        const auto fileNamed = [&](const char* name) {
            const std::string given = file.value(name, "");
            return given.empty() ? given : (std::filesystem::path(folder) / given).string();
        };
        settings.certificate = fileNamed("certificate");
        settings.key = fileNamed("key");
        settings.pvpCheatEnable = file.value("pvp_cheat_enable", false);
        settings.nameCodes = file.value("name_codes", settings.nameCodes);
        settings.place = file.value("place", nlohmann::json::object()).dump();
    } catch (const nlohmann::json::exception& error) {
        throw rt::DataError(path, error.what());
    }
    if (settings.certificate.empty() != settings.key.empty())
        throw rt::DataError(path, "certificate and key come together");
    return settings;
}

}   // namespace server
