#pragma once

#include <string_view>

#include "game/foundation/Singleton.h"
#include "game/platform/age/AmazonAgeVerificationResult.h"

/// Asks the store for the player's age. Only the developer's panel does so: no answer holds up the game.
class AmazonAgeVerificationManager : public Common::Singleton<AmazonAgeVerificationManager> {
public:
    using Request = AmazonAgeVerificationRequest;
    using Result = AmazonAgeVerificationResult;

    const Request& CurrentRequest() const { return currentRequest; }
    void Configure(AmazonAgeQueryEnvironment environment, int testScenario) {
        Configure({environment, testScenario});
    }
    void Configure(Request request);

    /// Waits for the answer. Every failure is a result too.
    Result QueryUserAgeData() const { return QueryUserAgeData(currentRequest); }
    static Result QueryUserAgeData(Request request);
    static Result QueryMockUserAgeData(int scenario);
    /// The mock answers where the store cannot.
    Result QueryUserAgeDataWithMockFallback(int scenario) const;

    static Result CreateErrorResult(AmazonAgeResponseStatus status, std::string errorMessage,
                                    AmazonAgeQueryEnvironment environment);
    static std::string BuildRequestUri(Request request);
    static AmazonAgeResponseStatus ParseResponseStatus(std::string_view text);
    static AmazonUserAgeStatus ParseUserStatus(std::string_view text);

private:
    Request currentRequest;
};
