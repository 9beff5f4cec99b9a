/*
 * Reads the shop's products from two tables into one shared list and answers lookups from it.
 * `LoadAll` must run first; until then the lookups find nothing. Records are shared and constant,
 * so one already handed out outlives a reload.
 */
#include "game/shop/store/IAPItem.h"

#include "game/foundation/data/Csv.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace {

rt::Static<std::vector<IAPItem::Item>> elements;

template <class Record, class Fill>
void ReadProducts(const char* file, size_t columns, Fill fill) {
    // Counts broken rows too, so the number in the log points to the row in the table.
    int number = 0;
    for (const auto& row : Common::Util::ReadCsv(file, true)) {
        ++number;
        auto record = std::make_shared<Record>();
        // `columns` must cover every index that `fill` reads: 6 allows row[0] to row[5]. The size
        // is tested before row[1] is touched.
        if (row.size() < columns || !rt::TryParse(row[1], record->price)) {
            rt::Log::Error("{0}: row {1} is no product", file, number);
            continue;
        }
        record->productID = row[0];
        fill(*record, row);
        elements->push_back(std::move(record));
    }
}

template <class Record>
std::vector<std::shared_ptr<const Record>> ProductsOfKind() {
    std::vector<std::shared_ptr<const Record>> found;
    // The cast gives null for products of the other kind, which are skipped.
    for (const IAPItem::Item& item : *elements)
        if (auto record = std::dynamic_pointer_cast<const Record>(item)) found.push_back(std::move(record));
    return found;
}

}   // namespace

const std::vector<IAPItem::Item>& IAPItem::LoadAll() {
    // Without this a second load would list every product twice. The reference returned earlier
    // shows the new contents.
    elements->clear();
    ReadProducts<IAPCoinItem>("iapConfig/coinItems.csv", 6, [](IAPCoinItem& coins, const auto& row) {
        coins.counts = rt::ToInt(row[2]);
        coins.locale = row[3];
        coins.title = row[4];
        coins.description = row[5];
    });
    ReadProducts<IAPPackageItem>(
        "iapConfig/packageItems.csv", 7, [](IAPPackageItem& package, const auto& row) {
            package.CoinCount = rt::ToInt(row[2]);
            // Columns 3 to 6 follow the order of `ShopItemType`, so reordering the enum changes
            // what the table means.
            for (int type = 0; type < 4; ++type)
                package.Items[static_cast<ShopItemType>(type)] = rt::ToInt(row[3 + type]);
        });
    return *elements;
}

std::vector<std::shared_ptr<const IAPCoinItem>> IAPItem::GetAllCoinItems() {
    return ProductsOfKind<IAPCoinItem>();
}
std::vector<std::shared_ptr<const IAPPackageItem>> IAPItem::GetAllPackages() {
    return ProductsOfKind<IAPPackageItem>();
}

std::vector<std::string> IAPItem::GetAllSkus(bool subs) {
    std::vector<std::string> ids;
    // The kind is read from the id alone: "subscription_weekly" is listed only when `subs` is
    // true, and each product belongs to exactly one of the two lists.
    for (const Item& item : *elements)
        if ((item->productID.find("subscription") != std::string::npos) == subs)
            ids.push_back(item->productID);
    return ids;
}

IAPItem::Item IAPItem::GetItem(std::string_view iapid) {
    // If an id occurs twice the first wins, so a coin pack comes before a package.
    for (const Item& item : *elements)
        if (item->productID == iapid) return item;
    return nullptr;
}
