/*
 * Get passes the shipped value to the stored settings as the fallback.
 */
#include "game/shop/ShopSettings.h"

#include <map>

#include "game/foundation/data/Csv.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Statics.h"

namespace {

struct ShippedShopSettings {
    ShippedShopSettings() {
        // Rows with fewer than two cells are skipped; when a key comes twice, the later row wins.
        for (const auto& row : Common::Util::ReadCsv("shop_settings.csv", true))
            if (row.size() >= 2) values[row[0]] = row[1];
    }
    // std::less<> lets find take a string_view without building a string.
    std::map<std::string, std::string, std::less<>> values;
};
rt::Static<ShippedShopSettings> shippedShopSettings;

}   // namespace

std::string ShopSettings::Get(std::string_view key) {
    const auto shipped = shippedShopSettings->values.find(key);
    return rt::Settings::GetString(key, shipped == shippedShopSettings->values.end() ? "" : shipped->second);
}
