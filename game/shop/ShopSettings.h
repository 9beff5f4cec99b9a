#pragma once

#include <string>
#include <string_view>

/// What store and adverts are told about the outside world: ad units, event tokens, addresses, the store's
/// key. They ship in shop_settings.csv; a stored setting of the same name goes first.
namespace ShopSettings {

std::string Get(std::string_view key);   // empty when nobody has set it

}   // namespace ShopSettings
