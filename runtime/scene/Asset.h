#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "runtime/scene/Ref.h"

namespace rt {

/// Something loaded from a file and shared by those who use it: a picture, a sound, a template.
///
/// Whoever holds a `std::shared_ptr` keeps it; caches hold an `rt::Ref` or `std::weak_ptr` and keep nothing.
class Asset : public Referable, public std::enable_shared_from_this<Asset> {
public:
    const std::string& Path() const { return path; }
    /// Memory it takes, for the developer overlay.
    virtual size_t Bytes() const { return 0; }

private:
    friend class Assets;
    std::string path;
};

/// Finds assets by path and kind. Loaders are registered by those who know the kind.
class Assets {
public:
    /// None, and one log line, when it is missing or broken. A loaded one is returned again while somebody
    /// holds it.
    template <class T>
    static std::shared_ptr<T> Load(std::string_view path) {
        return std::dynamic_pointer_cast<T>(Load(typeid(T), path));
    }
    static std::shared_ptr<Asset> Load(const std::type_info& kind, std::string_view path);

    /// None unless somebody holds it now. Loads and logs nothing.
    static std::shared_ptr<Asset> FindLoaded(const std::type_info& kind, std::string_view path);

    /// `load` returns none or throws when there is no such asset.
    template <class T>
    static void AddLoader(std::function<std::shared_ptr<T>(const std::string& path)> load) {
        AddLoader(typeid(T), [load = std::move(load)](const std::string& path) -> std::shared_ptr<Asset> {
            return load(path);
        });
    }
    static void AddLoader(const std::type_info& kind,
                          std::function<std::shared_ptr<Asset>(const std::string&)> load);

    /// Where `Load` finds this one from now on, while somebody holds it. For assets made by code or by tests.
    static void Provide(std::string_view path, const std::shared_ptr<Asset>& asset);

    struct Entry {
        std::string kind;
        std::string path;
        size_t bytes;
        long holders;
    };
    /// Everything that is loaded, sorted by kind and path.
    static std::vector<Entry> Loaded();
};

/// Reads whole files of the shipped content by path: `rt::Content::Read`, until a test brings its own.
using ReadContent = std::function<std::string(const std::string& path)>;
void SetContentReader(ReadContent read);
/// Throws `rt::DataError` when there is no such file.
std::string ReadContentText(const std::string& path);

}   // namespace rt
