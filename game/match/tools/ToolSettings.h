#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "runtime/scene/Fields.h"

/// The training props of a ground: paths of their templates, by the type that a level names.
struct ToolSetting {
    std::vector<std::string> reses;
    std::vector<std::string> untouchableReses;   // for those that the ball must not touch; may have gaps
    std::vector<std::string> markTextures;

    static void Describe(rt::Fields<ToolSetting>& saved);
    /// Empty for a type that there is not.
    std::string GetRes(int index, bool touchable) const;
};

struct ToolSettings {
    struct StadiumToolSetting {
        std::string stadiumName;
        ToolSetting setting;
        static void Describe(rt::Fields<StadiumToolSetting>& saved);
    };
    std::vector<StadiumToolSetting> settings;   // the first also serves every ground that has none

    static void Describe(rt::Fields<ToolSettings>& saved);
    const ToolSetting& LoadToolSetting(std::string_view stadiumName) const;
};
