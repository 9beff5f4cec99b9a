#pragma once

#include <optional>
#include <string>

#include "game/foundation/Singleton.h"
#include "game/platform/age/AmazonAgeVerificationResult.h"
#include "runtime/math/Vec.h"

/// A developer's panel for trying the age query against the store, its test service or the mock.
class AmazonAgeVerificationTestUI : public MonoSingleton<AmazonAgeVerificationTestUI> {
public:
    static AmazonAgeVerificationTestUI& Show() { return Instance(); }
    static void Hide();

    static AmazonAgeVerificationRequest GetConfiguredRequest();
    static void ApplyConfigToManager();
    static std::string BuildResultSummary(const AmazonAgeVerificationResult& result);
    static const char* BuildActionHint(const AmazonAgeVerificationResult& result);

    void GenerateMockResult();
    /// Where the store cannot answer, the mock's answer is shown below its own.
    void ExecuteAgeQuery();
    const std::string& Summary() const { return lastQuerySummary; }

private:
    void Initial() override;
    void Draw();
    void DrawSource();
    void DrawScenarios();
    void DrawQuery();

    static constexpr float WindowWidth = 1150, WindowHeight = 1500;
    rt::Rect windowRect{32, 32, WindowWidth, WindowHeight};
    bool showScenarioDropdown = false;
    float scenarioScrollPosition = 0, resultScrollPosition = 0;
    std::string lastQuerySummary = "尚未发起查询";
    std::optional<AmazonAgeVerificationResult> lastResult;
};
