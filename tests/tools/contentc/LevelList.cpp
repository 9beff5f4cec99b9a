/*
 * Adds one level to a short career and checks which repetition is told, if any.
 */
#include "tools/contentc/levels/LevelList.h"

#include <gmock/gmock.h>

TEST(LevelList, TellsWhereTheCareerRepeatsItself) {
    const struct {
        content::ListedLevel added;
        const char* told;   // none: all is well
    } cases[] = {
        {{9, 10, "cross", "mirror"}, nullptr},
        {{9, 0, "cross", ""}, nullptr},   // events may play what the career plays
        {{9, 9, "cross", "mirror"}, "match 1 and again in 9"},
        {{9, 30, "cross", ""}, "the same as 1"},
        {{9, 30, "corner", "mirror"}, "2 of 5 levels are set pieces"},
    };
    for (const auto& [added, told] : cases) {
        // The first cross is in match 1: a mirrored one passes in match 10 but is told in 9, and
        // an unmirrored one is told even in 30.
        const auto found = content::Repetitions(
            {{1, 1, "cross", ""}, {2, 1, "volley", ""}, {3, 2, "corner", ""}, {4, 2, "counter", ""}, added},
            {"corner"});
        if (told)
            EXPECT_THAT(found, testing::ElementsAre(testing::HasSubstr(told)));
        else
            EXPECT_THAT(found, testing::IsEmpty());
    }
}
