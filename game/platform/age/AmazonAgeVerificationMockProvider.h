#pragma once

#include "game/platform/age/AmazonAgeVerificationResult.h"

/// The ten answers of the store's test service, without the store.
class AmazonAgeVerificationMockProvider {
public:
    static AmazonAgeVerificationResult CreateMockResult(int scenario);   // an unknown one is the first
};
