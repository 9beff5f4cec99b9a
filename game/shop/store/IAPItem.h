#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

enum class IAPItemType { Package, Coin };
enum class ShopItemType { Feint, ForceShoot, TargetMate, InfiniteEnergy };

struct BaseIAPItemInfo {
    virtual ~BaseIAPItemInfo() = default;
    virtual IAPItemType GetIAPType() const = 0;

    std::string productID;
    float price = 0;   // dollars; shown when the store names none
};

struct IAPCoinItem : BaseIAPItemInfo {
    IAPItemType GetIAPType() const override { return IAPItemType::Coin; }

    int counts = 0;   // medals
    std::string locale, title, description;
};

struct IAPPackageItem : BaseIAPItemInfo {
    IAPItemType GetIAPType() const override { return IAPItemType::Package; }

    int CoinCount = 0;                   // medals
    std::map<ShopItemType, int> Items;   // all four, also those with 0; energy in seconds
};

/// The catalogue of the medal shop: packs of medals first, then packages.
class IAPItem {
public:
    using Item = std::shared_ptr<const BaseIAPItemInfo>;

    /// A broken row is logged and left out.
    static const std::vector<Item>& LoadAll();
    static std::vector<std::shared_ptr<const IAPCoinItem>> GetAllCoinItems();
    static std::vector<std::shared_ptr<const IAPPackageItem>> GetAllPackages();
    static std::vector<std::string> GetAllSkus(bool subs);
    static Item GetItem(std::string_view iapid);   // may be none
};
