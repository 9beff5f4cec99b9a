/*
 * Keeps three developer choices as integers in the settings and builds the age request from them.
 * The setters write through Persist, and GetRequest reads the settings anew, so a change counts
 * from the next request. The mock switch is no part of that request; a caller has to ask for it
 * separately.
 */
#include "game/platform/age/AmazonAgeVerificationTestConfig.h"

#include "runtime/assets/Settings.h"

namespace {

constexpr const char* testEnvironmentKey = "AmazonAgeVerification_UseTestEnv";
constexpr const char* mockKey = "AmazonAgeVerification_UseMock";
constexpr const char* scenarioKey = "AmazonAgeVerification_TestScenario";

}   // namespace

void AmazonAgeVerificationTestConfig::Persist(const char* key, int value) {
    rt::Settings::SetInt(key, value);
    rt::Settings::Flush();
}

bool AmazonAgeVerificationTestConfig::UseTestEnvironment() {
    // Only a stored 1 turns it on. The setter's bool reaches Persist as 1 or 0.
    return rt::Settings::GetInt(testEnvironmentKey) == 1;
}

void AmazonAgeVerificationTestConfig::SetUseTestEnvironment(bool isOn) {
    Persist(testEnvironmentKey, isOn);
}

bool AmazonAgeVerificationTestConfig::UseMockProvider() {
    return rt::Settings::GetInt(mockKey) == 1;
}

void AmazonAgeVerificationTestConfig::SetUseMockProvider(bool isOn) {
    Persist(mockKey, isOn);
}

int AmazonAgeVerificationTestConfig::TestScenario() {
    // Clamped on reading as well as on writing: a stored 0 gives 1 and a stored 25 gives 10.
    return AmazonAgeVerificationRequest::Normalized(rt::Settings::GetInt(scenarioKey, DefaultScenario));
}

void AmazonAgeVerificationTestConfig::SetTestScenario(int scenario) {
    Persist(scenarioKey, AmazonAgeVerificationRequest::Normalized(scenario));
}

AmazonAgeVerificationRequest AmazonAgeVerificationTestConfig::GetRequest() {
    return UseTestEnvironment() ? AmazonAgeVerificationRequest::CreateTest(TestScenario())
                                : AmazonAgeVerificationRequest::CreateProduction();
}

void AmazonAgeVerificationTestConfig::ResetToProduction() {
    SetUseTestEnvironment(false);
    SetUseMockProvider(false);
    SetTestScenario(DefaultScenario);
}
