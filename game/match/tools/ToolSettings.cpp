/*
 * Finds the path of a prop's template in two steps: LoadToolSetting picks the set of a ground by
 * its name, then GetRes picks the path in it by type.
 */
#include "game/match/tools/ToolSettings.h"

#include "runtime/scene/FieldTypes.h"

void ToolSetting::Describe(rt::Fields<ToolSetting>& saved) {
    saved("reses", &ToolSetting::reses);
    saved("untouchableReses", &ToolSetting::untouchableReses);
    saved("markTextures", &ToolSetting::markTextures);
}

std::string ToolSetting::GetRes(int index, bool touchable) const {
    if (index < 0 || index >= std::ssize(reses)) return {};
    // The second list may be shorter than the first or hold empty entries; the usual path serves
    // then.
    const bool hasVariant =
        !touchable && index < std::ssize(untouchableReses) && !untouchableReses[index].empty();
    return hasVariant ? untouchableReses[index] : reses[index];
}

void ToolSettings::StadiumToolSetting::Describe(rt::Fields<StadiumToolSetting>& saved) {
    saved("stadiumName", &StadiumToolSetting::stadiumName);
    saved("setting", &StadiumToolSetting::setting);
}

void ToolSettings::Describe(rt::Fields<ToolSettings>& saved) {
    saved("settings", &ToolSettings::settings);
}

const ToolSetting& ToolSettings::LoadToolSetting(std::string_view stadiumName) const {
    for (const StadiumToolSetting& entry : settings)
        if (entry.stadiumName == stadiumName) return entry.setting;
    // With no settings at all, at() throws std::out_of_range. The result refers into this object
    // and must not outlive it.
    return settings.at(0).setting;
}
