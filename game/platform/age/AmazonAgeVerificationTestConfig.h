#pragma once

#include "game/platform/age/AmazonAgeVerificationResult.h"

/// What the developer has chosen in the age panel. It lies in the stored settings, and each change is written
/// at once.
class AmazonAgeVerificationTestConfig {
public:
    static constexpr int DefaultScenario = 1;

    static bool UseTestEnvironment();
    static void SetUseTestEnvironment(bool isOn);
    static bool UseMockProvider();
    static void SetUseMockProvider(bool isOn);
    static int TestScenario();
    static void SetTestScenario(int scenario);

    static AmazonAgeVerificationRequest GetRequest();
    static void ResetToProduction();

private:
    static void Persist(const char* key, int value);
};
