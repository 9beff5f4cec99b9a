/*
 * Builds fixed age results for ten numbered scenarios, without asking the store. The scenario
 * picks a row of a table, the row fills the result, and a supervised row adds an id and an
 * approval date.
 */
#include "game/platform/age/AmazonAgeVerificationMockProvider.h"

#include "runtime/core/Digest.h"
#include "runtime/core/Text.h"

AmazonAgeVerificationResult AmazonAgeVerificationMockProvider::CreateMockResult(int scenario) {
    using Response = AmazonAgeResponseStatus;
    using User = AmazonUserAgeStatus;
    struct ScenarioData {
        Response response;
        User user = User::Unknown;
        std::optional<int> lower, upper;
        const char* approved = nullptr;   // a supervised player has this date and an id
    };
    // Index n stands for scenario n + 1; fields left out keep their defaults, so the first row has
    // a lower age of 18 and no upper one.
    static constexpr ScenarioData ScenarioMap[] = {
        {Response::Success, User::Verified, 18},
        {Response::Success},
        {Response::Success, User::Supervised, 0, 12, "2023-07-01T00:00:00.008+02:00"},
        {Response::Success, User::Supervised, 13, 15, "2023-07-01T00:00:00.008Z"},
        {Response::Success, User::Supervised, 16, 17, "2023-07-01T00:00:00.008Z"},
        {Response::Success},
        {Response::AppNotOwned},
        {Response::InternalTransientError},
        {Response::InternalError},
        {Response::FeatureNotSupported},
    };
    // Scenario 3 reads index 2, supervised from 0 to 12; a number outside 1 to 10 reads the first
    // row.
    const ScenarioData& row = ScenarioMap[scenario >= 1 && scenario <= 10 ? scenario - 1 : 0];
    AmazonAgeVerificationResult result{.ResponseStatus = row.response,
                                       .UserStatus = row.user,
                                       .AgeLower = row.lower,
                                       .AgeUpper = row.upper,
                                       .Environment = AmazonAgeQueryEnvironment::Test,
                                       .RawResponseStatus = rt::ToUpper(NameOf(row.response)),
                                       .RawUserStatus = rt::ToUpper(NameOf(row.user))};
    if (row.approved) {
        // The same scenario yields the same id, 16 + 47 = 63 characters long.
        result.UserId = "MockedTestUserId" + rt::Sha256Hex(rt::ToText(scenario)).substr(0, 47);
        result.MostRecentApprovalDate = row.approved;
    }
    return result;
}
