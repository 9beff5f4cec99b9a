#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace rt {

/// Switches of a shader, each a `#define`: those of a material, of one renderer or of the whole scene.
class Keywords {
public:
    void Set(std::string_view keyword, bool on);
    bool Has(std::string_view keyword) const;

    /// One bit for each keyword, so that drawing compares no texts.
    uint64_t Bits() const { return bits; }
    /// All that were ever named, by their bit.
    static const std::vector<std::string>& Known();

private:
    uint64_t bits = 0;
};

}   // namespace rt
