/*
 * Turns the age enums into text, by using the value as an index or by a plain comparison.
 */
#include "game/platform/age/AmazonAgeVerificationResult.h"

const char* NameOf(AmazonAgeQueryEnvironment environment) {
    return environment == AmazonAgeQueryEnvironment::Test ? "Test" : "Production";
}

const char* NameOf(AmazonAgeResponseStatus status) {
    // The names stand in the order of the enumerators: InternalError is 3 and takes the fourth. A
    // status added without a name here would read past the end.
    static constexpr const char* names[] = {"Success",       "AppNotOwned",         "InternalTransientError",
                                            "InternalError", "FeatureNotSupported", "Unknown"};
    return names[static_cast<int>(status)];
}

const char* NameOf(AmazonUserAgeStatus status) {
    static constexpr const char* names[] = {"Unknown", "Verified", "Supervised", "NotVerified",
                                            "NotApplicable"};
    return names[static_cast<int>(status)];
}
