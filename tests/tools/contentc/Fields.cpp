/*
 * Writes a panel with two misspelt names into a temporary folder and checks that both are told
 * with the file and the path inside the panel.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "runtime/assets/TemporaryFolder.h"
#include "tools/contentc/frame/Check.h"
#include "tools/contentc/frame/Disk.h"
#include "tools/contentc/windows/Windows.h"

TEST(Fields, WhatTheGameWouldNotKnowIsNamed) {
    const rt::TemporaryFolder own;
    const std::string& tree = own.path;
    content::WriteFile(tree + "/Assets/Panel.json", R"({"name": "Panel", "children": [
        {"name": "Right", "components": [{"type": "Win_MatchInfo", "enabled": false, "closeBtn": "Close"},
                                         {"type": "UiText", "text": "Hello"}]},
        {"name": "Wrong", "components": [{"type": "UiText", "txet": "Hello"}, {"type": "UiTxet"}]}]})");
    content::Check check(tree);
    content::CheckFields(check);
    // The whole list has to match in this order, so the good components under Right must bring no
    // fault of their own.
    EXPECT_THAT(check.Faults(),
                testing::ElementsAre("Assets/Panel.json: Panel/Wrong: UiText has no field txet",
                                     "Assets/Panel.json: Panel/Wrong: no component is called UiTxet"));
}
