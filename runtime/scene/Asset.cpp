/*
 * Finds assets through two tables: loaders by kind, and weak pointers to loaded assets by kind and
 * path. `Load` asks the second table first, then runs the loader and files what it made; a failure
 * ends in one log line and null. File text goes through one replaceable reader, which the built-in
 * template loader uses too.
 */
#include "runtime/scene/Asset.h"

#include <algorithm>
#include <map>
#include <typeindex>

#include "runtime/assets/Bundle.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/scene/Registry.h"
#include "runtime/scene/Template.h"

namespace rt {

namespace {

using Key = std::pair<std::type_index, std::string>;

struct Cache {
    std::map<std::type_index, std::function<std::shared_ptr<Asset>(const std::string&)>> loaders{
        {typeid(Template),
         [](const std::string& path) { return Template::Read(ReadContentText(path), path); }}};
    std::map<Key, std::weak_ptr<Asset>> loaded;   // keeps nothing alive
    ReadContent read = Content::Read;
};
Static<Cache> cache;

}   // namespace

std::shared_ptr<Asset> Assets::Load(const std::type_info& kind, std::string_view path) {
    if (auto asset = FindLoaded(kind, path)) return asset;
    const Key key(kind, path);

    const auto loader = cache->loaders.find(kind);
    const char* why = "nothing loads this kind";
    // Outlives the handler, because `why` points into it when the line is logged.
    std::string message;
    if (loader != cache->loaders.end()) {
        why = "missing";
        try {
            if (auto asset = loader->second(key.second)) {
                Provide(path, asset);
                // `Provide` files the asset under its real class. When a loader for A returns a
                // derived B, this second entry lets the next `Load` of A find it instead of
                // loading again.
                cache->loaded[key] = asset;
                return asset;
            }
        } catch (const std::exception& error) {
            message = error.what();
            why = message.c_str();
        }
    }
    Log::Error("{0} {1}: {2}", detail::TypeName(kind), path, why);
    return nullptr;
}

std::shared_ptr<Asset> Assets::FindLoaded(const std::type_info& kind, std::string_view path) {
    const auto found = cache->loaded.find(Key(kind, path));
    // An entry whose asset has ended gives null here, the same as no entry.
    return found == cache->loaded.end() ? nullptr : found->second.lock();
}

void Assets::AddLoader(const std::type_info& kind,
                       std::function<std::shared_ptr<Asset>(const std::string&)> load) {
    // A second loader for the same kind replaces the first.
    cache->loaders[kind] = std::move(load);
}

void Assets::Provide(std::string_view path, const std::shared_ptr<Asset>& asset) {
    asset->path = path;
    // `typeid` of a reference to a polymorphic object gives the class it really has, not `Asset`.
    const Asset& whole = *asset;
    cache->loaded[Key(typeid(whole), path)] = asset;
}

std::vector<Assets::Entry> Assets::Loaded() {
    std::vector<Entry> entries;
    // With the expired entries gone, the `lock` below yields an asset for each one that is left.
    std::erase_if(cache->loaded, [](const auto& entry) { return entry.second.expired(); });
    for (const auto& [key, weak] : cache->loaded) {
        // This pointer is a holder itself, hence the minus one below: with two users the count is
        // 3 and 2 is listed.
        const auto asset = weak.lock();
        const Asset& whole = *asset;
        // An asset filed under two kinds is listed only under its real class.
        if (key.first == typeid(whole))
            entries.push_back(
                {detail::TypeName(typeid(whole)), key.second, asset->Bytes(), asset.use_count() - 1});
    }
    std::sort(entries.begin(), entries.end(), [](const Entry& a, const Entry& b) {
        return std::tie(a.kind, a.path) < std::tie(b.kind, b.path);
    });
    return entries;
}

bool detail::LoadAsset(const std::type_info& kind, std::string_view path, std::shared_ptr<Asset>& found) {
    // With an empty path `found` stays as the caller passed it.
    if (!path.empty()) found = Assets::Load(kind, path);
    return true;   // a missing asset reads as none
}

void SetContentReader(ReadContent read) {
    cache->read = std::move(read);
}

std::string ReadContentText(const std::string& path) {
    return cache->read(path);
}

}   // namespace rt
