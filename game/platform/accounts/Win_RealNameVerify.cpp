/*
 * Turns an identity number into an age and stores the matching group under the current account.
 * The confirm button checks the form, keeps the age in the window and schedules the second step,
 * which writes the group and then opens the rules for a minor or lets an adult go on.
 */
#include "game/platform/accounts/Win_RealNameVerify.h"

#include <optional>

#include "game/foundation/GameTime.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/platform/accounts/TestAccounts.h"
#include "game/platform/accounts/Win_Tips.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Scene.h"

namespace {

/// The number has 18 characters; those from the seventh on are the day of birth, yyyyMMdd.
std::optional<int> AgeInNumber(const std::string& number) {
    if (rt::TextLength(number) < 18) return std::nullopt;
    const auto born =
        PZ::Utils::ParseDate(number.substr(6, 4) + '-' + number.substr(10, 2) + '-' + number.substr(12, 2));
    const PZ::Utils::sys_days today(
        std::chrono::floor<std::chrono::days>(PZ::Utils::GetLocalTime()).time_since_epoch());
    // A day of birth in the future would give a negative age.
    if (!born || *born > today) return std::nullopt;
    // Dates are yyyyMMdd numbers here: on a fourteenth birthday the difference is 140000 and gives
    // 14; a day earlier it is smaller and gives 13.
    return (PZ::Utils::ToDateNumber(today) - PZ::Utils::ToDateNumber(*born)) / 10000;
}

}   // namespace

void Win_RealNameVerify::Describe(rt::Fields<Win_RealNameVerify>& saved) {
    saved.Inherit<AccountForm>();
    saved("realName", &Win_RealNameVerify::realName);
    saved("number", &Win_RealNameVerify::number);
}

void Win_RealNameVerify::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    SetUpWayOut(ParameterAs<bool>(parameter));
    confirmButton->Clicked.Add(this, &Win_RealNameVerify::RealNameVerify);
}

void Win_RealNameVerify::RealNameVerify() {
    if (IsScheduled(&Win_RealNameVerify::OnClosed)) return;
    if (rt::TextLength(realName->Text()) < 2) return noticeText->SetText("请输入正确格式的姓名！");
    const std::optional<int> years = AgeInNumber(number->Text());
    if (!years) return noticeText->SetText("请输入正确格式的身份证号！");
    age = *years;
    noticeText->SetText("格式正确！");
    Schedule(&Win_RealNameVerify::OnClosed, 1);
}

void Win_RealNameVerify::OnClosed() {
    const bool isAtStart = rt::Scenes::Active().Name() == "Start";
    // Ages 7, 8, 16 and 18 give groups 1, 2, 3 and 4, the numbers that TestAccounts reads back.
    const int group = age < 8 ? 1 : age < 16 ? 2 : age < 18 ? 3 : 4;
    rt::Settings::SetInt(TestAccounts::CurrentAccount::Key("type"), group);
    if (group == 4)
        return isAtStart ? Win_Tips::EnterGame() : Common::ViewManager::Instance().CloseAllWindow();
    const char* rules[] = {Win_Tips::EightVerify, Win_Tips::SixteenVerify, Win_Tips::EighteenVerify};
    // The rule text already ends in its kind, so this adds the third part, which tells the tip
    // whether agreeing enters the game.
    Win_Tips::Open(std::string(rules[group - 1]) + (isAtStart ? "|switch" : "|noswitch"));
}
