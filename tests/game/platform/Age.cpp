/*
 * Feeds scripted answers of a store into the query for the user's age and checks the result,
 * including whether a dialog has to be shown. The second test does the same through the test
 * panel, which can use a mock in place of the store.
 */
#include <gmock/gmock.h>

#include "game/platform/age/AmazonAgeVerificationManager.h"
#include "game/platform/age/AmazonAgeVerificationTestConfig.h"
#include "game/platform/age/AmazonAgeVerificationTestUI.h"
#include "game/platform/age/Win_AgeVerificationTips.h"
#include "tests/game/platform/PlatformGame.h"

class Age : public PlatformGame {};

TEST_F(Age, EveryAnswerOfTheStoreBecomesAResult) {
    using Response = AmazonAgeResponseStatus;
    using User = AmazonUserAgeStatus;
    struct Case {
        const char* answer;
        Response response;
        User user;
        bool isTeen, showsDialog;
    };
    // Statuses are read in either case. A status that isn't recognised becomes Unknown and is the
    // one that brings up the dialog, while a missing status, an empty reply and a failure count as
    // NotApplicable and don't. An upper age of 15 alone makes nobody a teenager.
    const Case cases[] = {
        {"row responseStatus=success userStatus=supervised ageLower=13 ageUpper=15", Response::Success,
         User::Supervised, true, false},
        {"row responseStatus=SUCCESS userStatus=NOT_APPLICABLE ageUpper=15", Response::Success, User::Unknown,
         false, true},
        {"row responseStatus=SUCCESS", Response::Success, User::NotApplicable, false, false},
        {"empty", Response::FeatureNotSupported, User::NotApplicable, false, false},
        {"failed text=dead", Response::InternalError, User::NotApplicable, false, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.answer);
        // The script has to be set before the query, which is answered within the call.
        Script(std::string("age.ask: ") + c.answer);
        const auto result = AmazonAgeVerificationManager::Instance().QueryUserAgeData();
        EXPECT_EQ(result.ResponseStatus, c.response);
        EXPECT_EQ(result.UserStatus, c.user);
        EXPECT_EQ(result.IsTeen(), c.isTeen);
        EXPECT_EQ(Win_AgeVerificationTips::ShouldShowDialog(result), c.showsDialog);
    }
}

TEST_F(Age, ThePanelShowsTheMockWhereTheStoreCannotAnswer) {
    EXPECT_TRUE(Sent("age.ask").empty()) << "nobody is asked at the start";
    AmazonAgeVerificationTestConfig::SetUseTestEnvironment(true);
    // No such scenario exists; the request is expected to go out with 10 instead.
    AmazonAgeVerificationTestConfig::SetTestScenario(42);
    auto& panel = AmazonAgeVerificationTestUI::Show();
    panel.ExecuteAgeQuery();
    EXPECT_THAT(Sent("age.ask").back(), testing::EndsWith("testOption=10"));
    AmazonAgeVerificationTestConfig::SetTestScenario(1);
    panel.ExecuteAgeQuery();
    // The store gives no row here, and the mock's ages are shown below the line, with the missing
    // upper age written as null.
    EXPECT_THAT(panel.Summary(), testing::ContainsRegex("null cursor.*----.*AgeLower：18 / AgeUpper：null"));
    Step(3);
    Picture("age_panel");
}
