/*
 * Carries one question about the player's age and the answer to it. A request names the
 * environment and a scenario from 1 to 10. The result keeps the response status, which says
 * whether the query worked, apart from the user status, which says what is known of the player.
 * The yes-or-no questions are worked out from these fields at each call, so there is nothing to
 * keep in step.
 */
#pragma once

#include <algorithm>
#include <optional>
#include <string>

enum class AmazonAgeQueryEnvironment { Production, Test };
enum class AmazonAgeResponseStatus {
    Success,
    AppNotOwned,
    InternalTransientError,
    InternalError,
    FeatureNotSupported,
    Unknown
};
enum class AmazonUserAgeStatus { Unknown, Verified, Supervised, NotVerified, NotApplicable };

const char* NameOf(AmazonAgeQueryEnvironment environment);
const char* NameOf(AmazonAgeResponseStatus status);
const char* NameOf(AmazonUserAgeStatus status);

/// Whom to ask for the player's age: the store, or its test service in one of ten scenarios.
struct AmazonAgeVerificationRequest {
    static int Normalized(int scenario) { return std::clamp(scenario, 1, 10); }
    static AmazonAgeVerificationRequest CreateProduction() { return {}; }
    static AmazonAgeVerificationRequest CreateTest(int scenario) {
        return {AmazonAgeQueryEnvironment::Test, Normalized(scenario)};
    }
    // For a request whose fields were set by hand: test with 42 becomes 10, and production with 7
    // goes back to 1.
    void EnsureValid() {
        TestScenario = Environment == AmazonAgeQueryEnvironment::Test ? Normalized(TestScenario) : 1;
    }

    AmazonAgeQueryEnvironment Environment = AmazonAgeQueryEnvironment::Production;
    int TestScenario = 1;
};

/// What the store knows of the player's age, or why it does not say.
struct AmazonAgeVerificationResult {
    bool IsSuccess() const { return ResponseStatus == AmazonAgeResponseStatus::Success; }
    // One status alone makes this false. Other failures, and a result that nobody has filled in,
    // still count as available.
    bool IsFeatureAvailable() const { return ResponseStatus != AmazonAgeResponseStatus::FeatureNotSupported; }
    bool ShouldRetry() const { return ResponseStatus == AmazonAgeResponseStatus::InternalTransientError; }
    bool HasAnyConsent() const {
        return UserStatus == AmazonUserAgeStatus::Verified || UserStatus == AmazonUserAgeStatus::Supervised;
    }
    bool IsAdult() const { return AgeLower && *AgeLower >= 18; }
    // Both bounds must be known and lie within 13 to 17. A range of 16 to 17 is a teen; 10 to 15
    // is neither a teen nor a child.
    bool IsTeen() const { return AgeLower && *AgeLower >= 13 && AgeUpper && *AgeUpper <= 17; }
    bool IsChild() const { return AgeUpper && *AgeUpper <= 12; }

    AmazonAgeResponseStatus ResponseStatus = AmazonAgeResponseStatus::Unknown;
    AmazonUserAgeStatus UserStatus = AmazonUserAgeStatus::NotApplicable;
    std::optional<int> AgeLower, AgeUpper;
    std::optional<std::string> UserId, MostRecentApprovalDate;
    AmazonAgeQueryEnvironment Environment = AmazonAgeQueryEnvironment::Production;
    std::optional<std::string> ErrorMessage;
    std::optional<std::string> RawResponseStatus, RawUserStatus;   // as received
};
