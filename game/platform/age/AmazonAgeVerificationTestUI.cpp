/*
 * Draws the debug window for the age query and runs the query from it. The choices live in
 * AmazonAgeVerificationTestConfig, not in this object: each drawing reads them again, and
 * ApplyConfigToManager hands them to the manager. ExecuteAgeQuery asks the manager or the mock and
 * leaves its outcome in lastResult and lastQuerySummary, which DrawQuery shows below its button.
 */
#include "game/platform/age/AmazonAgeVerificationTestUI.h"

#include "game/foundation/GameTime.h"
#include "game/platform/age/AmazonAgeVerificationManager.h"
#include "game/platform/age/AmazonAgeVerificationTestConfig.h"
#include "runtime/core/Format.h"
#include "runtime/core/Text.h"
#include "runtime/ui/Panels.h"

namespace {

using Chosen = AmazonAgeVerificationTestConfig;

struct ScenarioOption {
    int Value;
    const char *Title, *Description;
};
// The values run from 1 without a gap, because FindScenario takes the entry at the value minus
// one: scenario 4 is index 3.
constexpr ScenarioOption ScenarioOptions[] = {
    {1, "成人（18+）已验证", "SUCCESS / VERIFIED，ageLower=18，ageUpper=null"},
    {2, "年龄未知", "SUCCESS / UNKNOWN，无法确定用户状态和年龄范围"},
    {3, "儿童 0-12（受监管）", "SUCCESS / SUPERVISED，ageLower=0，ageUpper=12"},
    {4, "青少年 13-15（受监管）", "SUCCESS / SUPERVISED，ageLower=13，ageUpper=15"},
    {5, "青少年 16-17（受监管）", "SUCCESS / SUPERVISED，ageLower=16，ageUpper=17"},
    {6, "无需年龄确认", "SUCCESS / 空字符串，法律不适用的通用场景"},
    {7, "APP_NOT_OWNED", "用户端未拥有/未安装 Amazon Appstore"},
    {8, "INTERNAL_TRANSIENT_ERROR", "可重试的内部临时错误"},
    {9, "INTERNAL_ERROR", "不可重试的内部错误"},
    {10, "FEATURE_NOT_SUPPORTED", "设备或系统暂不支持年龄验证能力"},
};

const ScenarioOption& FindScenario(int value) {
    return ScenarioOptions[AmazonAgeVerificationRequest::Normalized(value) - 1];
}

}   // namespace

void AmazonAgeVerificationTestUI::Initial() {
    Owner().SetName("AmazonAgeVerificationTestUI");
    Owner().Persist();
    rt::Panels::Drawing().Add(this, &AmazonAgeVerificationTestUI::Draw);
}

void AmazonAgeVerificationTestUI::Hide() {
    // Show is nothing but Instance, so asking for the instance can create it. Without this check,
    // hiding a window that is not there could build one just to destroy it.
    if (Exists()) Instance().Owner().Destroy();
}

AmazonAgeVerificationRequest AmazonAgeVerificationTestUI::GetConfiguredRequest() {
    return Chosen::GetRequest();
}

void AmazonAgeVerificationTestUI::ApplyConfigToManager() {
    AmazonAgeVerificationManager::Instance().Configure(GetConfiguredRequest());
}

void AmazonAgeVerificationTestUI::Draw() {
    rt::Panels::Window("Amazon Age Verification Test UI", windowRect, [this] {
        rt::Panels::Text("Amazon 用户年龄验证调试");
        DrawSource();
        DrawScenarios();
        DrawQuery();
        if (rt::Panels::Button("应用到 AmazonAgeVerificationManager")) ApplyConfigToManager();
        // Comes last, for it destroys the owner of the object that is being drawn.
        if (rt::Panels::Button("关闭窗口")) Hide();
    });
}

void AmazonAgeVerificationTestUI::DrawSource() {
    // Both switches are edited as copies and then compared with the stored values, so a drawing
    // without a change neither writes the settings nor configures the manager.
    bool usesTest = Chosen::UseTestEnvironment(), usesMock = Chosen::UseMockProvider();
    // Turning one switch on turns the other off: with the mock on, choosing the test service
    // leaves test on and mock off. Turning one off leaves the other as it is.
    if (rt::Panels::Toggle("使用测试环境 (content://amzn_test_appstore)", usesTest))
        usesMock = usesMock && !usesTest;
    if (rt::Panels::Toggle("使用本地 Mock Provider（无需 ContentProvider）", usesMock))
        usesTest = usesTest && !usesMock;
    if (usesTest == Chosen::UseTestEnvironment() && usesMock == Chosen::UseMockProvider()) return;
    Chosen::SetUseTestEnvironment(usesTest);
    Chosen::SetUseMockProvider(usesMock);
    ApplyConfigToManager();
}

void AmazonAgeVerificationTestUI::DrawScenarios() {
    const auto label = [](const ScenarioOption& option) {
        return rt::Format("{0} - {1}", option.Value, option.Title);
    };
    // Taken before the list is drawn, so a choice made in the list shows on this button and in the
    // meaning from the next drawing on.
    const ScenarioOption& chosen = FindScenario(Chosen::TestScenario());
    rt::Panels::Text("TestScenario（测试数据含义）");
    if (rt::Panels::Button(label(chosen))) showScenarioDropdown = !showScenarioDropdown;
    if (showScenarioDropdown)
        rt::Panels::ScrollArea(375, scenarioScrollPosition, [&] {
            for (const ScenarioOption& option : ScenarioOptions) {
                if (!rt::Panels::Button(label(option))) continue;
                Chosen::SetTestScenario(option.Value);
                ApplyConfigToManager();
                showScenarioDropdown = false;
            }
        });
    rt::Panels::Text(std::string("含义：") + chosen.Description);
    rt::Panels::Text("（数据来自 Amazon TestContentProvider 文档）");

    const auto request = GetConfiguredRequest();
    const bool usesMock = Chosen::UseMockProvider();
    rt::Panels::Text(usesMock ? "当前模式：本地 Mock Provider"
                              : rt::Format("当前环境：{0}", NameOf(request.Environment)));
    // With the mock on, the test environment off and scenario 4 chosen, the request is a
    // production one that carries scenario 1. The number the mock will get therefore has to come
    // from the choice itself.
    rt::Panels::Text(rt::Format("当前 testOption：{0}", usesMock ? chosen.Value : request.TestScenario));
}

void AmazonAgeVerificationTestUI::DrawQuery() {
    rt::Panels::Text("调试：发起请求并查看返回结果");
    if (rt::Panels::Button(Chosen::UseMockProvider() ? "使用 Mock Provider 查询"
                                                     : "发起 Amazon GetUserAgeData 查询"))
        ExecuteAgeQuery();
    rt::Panels::ScrollArea(300, resultScrollPosition, [this] {
        for (const std::string& line : rt::Split(lastQuerySummary, '\n')) rt::Panels::Text(line);
    });
    if (lastResult) rt::Panels::Text(std::string("建议：") + BuildActionHint(*lastResult));
}

void AmazonAgeVerificationTestUI::GenerateMockResult() {
    lastResult = AmazonAgeVerificationManager::QueryMockUserAgeData(Chosen::TestScenario());
    lastQuerySummary = BuildResultSummary(*lastResult) + "\n[本地 Mock Provider 数据]";
}

void AmazonAgeVerificationTestUI::ExecuteAgeQuery() {
    if (Chosen::UseMockProvider()) return GenerateMockResult();
    // The query takes no arguments, so the manager must be given the present choice first.
    ApplyConfigToManager();
    lastResult = AmazonAgeVerificationManager::Instance().QueryUserAgeData();
    lastQuerySummary = BuildResultSummary(*lastResult);
    if (lastResult->IsFeatureAvailable()) return;
    // The mock's result takes the place of the store's, so the hint follows the mock, while the
    // summary keeps both. A production request carries scenario 1, and the mock is then asked for
    // that one.
    lastResult = AmazonAgeVerificationManager::QueryMockUserAgeData(GetConfiguredRequest().TestScenario);
    lastQuerySummary += "\n----\n系统返回 FEATURE_NOT_SUPPORTED 或 null，已使用本地模拟数据：\n" +
                        BuildResultSummary(*lastResult);
}

std::string AmazonAgeVerificationTestUI::BuildResultSummary(const AmazonAgeVerificationResult& result) {
    const auto age = [](std::optional<int> years) { return years ? rt::ToText(*years) : "null"; };
    // A missing text and an empty one look the same here. The raw statuses further down use
    // value_or instead, which keeps an empty answer apart from a missing one.
    const auto filled = [](const std::optional<std::string>& text) {
        return text && !text->empty() ? *text : "<空>";
    };
    std::string summary;
    const auto line = [&](std::string_view text, const auto&... values) {
        summary += rt::Format(text, values...) + '\n';
    };
    line("时间：{0}",
         rt::FormatDate("yyyy-MM-dd HH:mm:ss", PZ::Utils::GetLocalTime().time_since_epoch().count()));
    line("Environment：{0}", NameOf(result.Environment));
    line("ResponseStatus：{0} (IsSuccess={1}, ShouldRetry={2})", NameOf(result.ResponseStatus),
         result.IsSuccess(), result.ShouldRetry());
    line("UserStatus：{0} (HasConsent={1})", NameOf(result.UserStatus), result.HasAnyConsent());
    line("AgeLower：{0} / AgeUpper：{1}", age(result.AgeLower), age(result.AgeUpper));
    line("IsAdult={0}, IsTeen={1}, IsChild={2}", result.IsAdult(), result.IsTeen(), result.IsChild());
    line("UserId：{0}", filled(result.UserId));
    line("MostRecentApprovalDate：{0}", filled(result.MostRecentApprovalDate));
    if (result.ErrorMessage) line("ErrorMessage：{0}", *result.ErrorMessage);
    line("RawResponseStatus：{0}", result.RawResponseStatus.value_or("<null>"));
    line("RawUserStatus：{0}", result.RawUserStatus.value_or("<null>"));
    return summary;
}

const char* AmazonAgeVerificationTestUI::BuildActionHint(const AmazonAgeVerificationResult& result) {
    // Comes before the test for success, because a transient error is no success either and would
    // get the hint for lasting errors.
    if (result.ShouldRetry()) return "建议稍候重试（最多两次），若仍失败则按未获授权处理";
    if (!result.IsSuccess()) return "无有效年龄数据，应该禁止使用或引导用户在 Amazon Appstore 完成登录";
    if (!result.HasAnyConsent()) return "用户未提供监护同意，按儿童/访客策略处理";
    if (result.IsAdult()) return "当前可开放全部功能";
    // Whatever is left counts as a child. Bounds of 16 to 17 give the teen hint and 0 to 12 the
    // child's, which a user with consent but unknown bounds gets as well.
    return result.IsTeen() ? "青少年模式：限制成人内容" : "儿童模式：关闭所有受限功能";
}
