/*
 * Queries the Amazon store's age provider on Android and turns the answer into a result. A request
 * is checked, made into a content address and sent; a returned row is read column by column, while
 * other outcomes become error results with a status and a reason. The configured request is the
 * shared state: the query without arguments and the mock fallback both use it, whereas the static
 * calls work from their arguments.
 */
#include "game/platform/age/AmazonAgeVerificationManager.h"

#include "game/platform/age/AmazonAgeVerificationMockProvider.h"
#include "runtime/core/Format.h"
#include "runtime/core/Text.h"
#include "runtime/device/Profile.h"
#include "runtime/services/Consent.h"

namespace {

constexpr const char* ProductionUri = "content://amzn_appstore/getUserAgeData";
constexpr const char* TestUriFormat = "content://amzn_test_appstore/getUserAgeData?testOption={0}";

// None means the column is absent; a column with empty text gives an empty string.
std::optional<std::string> GetString(const rt::ServiceAnswer& row, std::string_view column) {
    for (const auto& [name, value] : row.values)
        if (name == column) return value;
    return std::nullopt;
}

// Text that is no number gives none rather than 0, since 0 is a valid lower bound.
std::optional<int> GetNullableInt(const rt::ServiceAnswer& row, std::string_view column) {
    int value = 0;
    return rt::TryParse(row.Text(column), value) ? std::optional(value) : std::nullopt;
}

AmazonAgeVerificationResult BuildResultFromCursor(const rt::ServiceAnswer& row,
                                                  AmazonAgeQueryEnvironment environment) {
    // The raw texts are kept beside the parsed values, so a status parsed as Unknown can still be
    // read.
    return {.ResponseStatus = AmazonAgeVerificationManager::ParseResponseStatus(row.Text("responseStatus")),
            .UserStatus = AmazonAgeVerificationManager::ParseUserStatus(row.Text("userStatus")),
            .AgeLower = GetNullableInt(row, "ageLower"),
            .AgeUpper = GetNullableInt(row, "ageUpper"),
            .UserId = GetString(row, "userId"),
            .MostRecentApprovalDate = GetString(row, "mostRecentApprovalDate"),
            .Environment = environment,
            .RawResponseStatus = GetString(row, "responseStatus"),
            .RawUserStatus = GetString(row, "userStatus")};
}

}   // namespace

void AmazonAgeVerificationManager::Configure(Request request) {
    request.EnsureValid();
    currentRequest = request;
}

std::string AmazonAgeVerificationManager::BuildRequestUri(Request request) {
    request.EnsureValid();
    // With scenario 3 the test address ends in testOption=3; in production the scenario is
    // ignored.
    return request.Environment == AmazonAgeQueryEnvironment::Test
               ? rt::Format(TestUriFormat, request.TestScenario)
               : ProductionUri;
}

AmazonAgeVerificationResult AmazonAgeVerificationManager::QueryUserAgeData(Request request) {
    using enum AmazonAgeResponseStatus;
    const auto fail = [&](AmazonAgeResponseStatus status, std::string why) {
        return CreateErrorResult(status, std::move(why), request.Environment);
    };
    // On other platforms the method returns before the request is checked or the provider asked.
    if (rt::Profile::Current().platform != "Android")
        return fail(FeatureNotSupported, "Amazon age verification is only available on Android devices.");
    const rt::ServiceAnswer answer = rt::AgeSignals::Query(BuildRequestUri(request));
    if (answer.result == "row") return BuildResultFromCursor(answer, request.Environment);
    if (answer.result == "empty") return fail(FeatureNotSupported, "Amazon age provider returned zero rows.");
    if (answer.result == "failed") return fail(InternalError, answer.Text("text"));
    // Every answer other than the three above ends here.
    return fail(FeatureNotSupported, "Amazon age provider returned null cursor.");
}

AmazonAgeVerificationResult AmazonAgeVerificationManager::QueryMockUserAgeData(int scenario) {
    return AmazonAgeVerificationMockProvider::CreateMockResult(Request::Normalized(scenario));
}

AmazonAgeVerificationResult AmazonAgeVerificationManager::QueryUserAgeDataWithMockFallback(
    int scenario) const {
    const Result result = QueryUserAgeData();
    // A mock result is marked as Test, which tells it from a production answer.
    return result.IsFeatureAvailable() ? result : QueryMockUserAgeData(scenario);
}

AmazonAgeVerificationResult AmazonAgeVerificationManager::CreateErrorResult(
    AmazonAgeResponseStatus status, std::string errorMessage, AmazonAgeQueryEnvironment environment) {
    return {.ResponseStatus = status, .Environment = environment, .ErrorMessage = std::move(errorMessage)};
}

AmazonAgeResponseStatus AmazonAgeVerificationManager::ParseResponseStatus(std::string_view text) {
    using enum AmazonAgeResponseStatus;
    // Only the first pair spells out its type; the bare braces after it take theirs from it. The
    // text is upper-cased, so "success" matches as well.
    for (const auto& [name, status] : {std::pair{"SUCCESS", Success},
                                       {"APP_NOT_OWNED", AppNotOwned},
                                       {"INTERNAL_TRANSIENT_ERROR", InternalTransientError},
                                       {"INTERNAL_ERROR", InternalError},
                                       {"FEATURE_NOT_SUPPORTED", FeatureNotSupported}})
        if (rt::ToUpper(text) == name) return status;
    return Unknown;
}

AmazonUserAgeStatus AmazonAgeVerificationManager::ParseUserStatus(std::string_view text) {
    using enum AmazonUserAgeStatus;
    // An empty status is a known answer, not applicable; text that is not in the table gives
    // Unknown.
    for (const auto& [name, status] : {std::pair{"", NotApplicable},
                                       {"VERIFIED", Verified},
                                       {"SUPERVISED", Supervised},
                                       {"NOT_VERIFIED", NotVerified}})
        if (rt::ToUpper(text) == name) return status;
    return Unknown;
}
