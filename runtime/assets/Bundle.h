#pragma once

#include <iosfwd>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/scene/Ref.h"

struct zip;

namespace rt {

/// One file that holds many assets (a zip). While somebody holds it, its assets are found by their paths.
/// Main thread only.
class Bundle : public Referable {
public:
    /// None, and one log line, when it is missing or broken.
    static std::shared_ptr<Bundle> Open(const std::string& file);
    ~Bundle() override;

    /// Paths of its assets, sorted.
    std::vector<std::string> Paths() const;
    bool Has(std::string_view path) const { return places.contains(path); }
    /// Throws `rt::DataError` when it is missing or damaged.
    std::string Read(std::string_view path) const;
    /// The same, to be read piece by piece.
    std::unique_ptr<std::istream> Stream(std::string_view path) const;

private:
    Bundle() = default;

    std::string file;
    zip* archive = nullptr;
    std::map<std::string, uint64_t, std::less<>> places;
};

/// All files that ship, by path: `Assets/GameData/Font/FontConfig.asset`. Open bundles answer first, then the
/// data folder. Templates and scenes may be asked for without their ending, `.json`.
class Content {
public:
    /// Throws `rt::DataError` when there is none.
    static std::string Read(std::string_view path);
    static std::unique_ptr<std::istream> Stream(const std::string& path);   // its whole name
    static bool Has(std::string_view path);
};

}   // namespace rt
