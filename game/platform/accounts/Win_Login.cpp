/*
 * Signs a player in and takes up what his account has stored. A press on the confirm button checks
 * name and password, makes the account the current one and, after a short delay, runs the
 * follow-up. At a first sign-in that loads progress, energy and name, then enters the game or
 * shows a tip, depending on age and remaining time; a switch of accounts only asks for a restart.
 * The account must be current before the follow-up, as the setting keys and default values are
 * built from it.
 */
#include "game/platform/accounts/Win_Login.h"

#include "game/foundation/GameTime.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameData.h"
#include "game/net/save/GameProgress.h"
#include "game/platform/WindowID.h"
#include "game/platform/accounts/PlayTime.h"
#include "game/platform/accounts/TestAccounts.h"
#include "game/platform/accounts/Win_Tips.h"
#include "game/shop/ShopData.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Format.h"

namespace {

using SignedIn = TestAccounts::CurrentAccount;

void TakeUpProgress() {
    const int progress = rt::Settings::GetInt(SignedIn::Key("progress"), TestAccounts::DefaultLevel());
    if (progress == 100 && GameProgress::RawProgress() == 101) return;   // he has just finished that career
    GameProgress::SetProgress(progress);
    // Stores what GameProgress made of the value, so that a first sign-in also records the
    // default.
    rt::Settings::SetInt(SignedIn::Key("progress"), GameProgress::Progress());
    const auto* season = PZ::GameData::GetSeasonByProgress(GameProgress::Progress());
    if (!season) return;
    GameProgress::SetClubChoice(ClubChoice{0}, SeasonId{season->Id});
    GameProgress::SetSeasonID(season->Id == 1 ? 0 : season->Id);
}

void TakeUpEnergy() {
    ShopData& wallet = ShopData::Instance();
    wallet.SetEnergy(rt::Settings::GetInt(SignedIn::Key("energy"), TestAccounts::DefaultEnergy()));
    rt::Settings::SetInt(SignedIn::Key("energy"), wallet.Energy());
    // The wait for more energy starts afresh here, with a full interval from now.
    wallet.SetNextAddenergyTime(PZ::Utils::GetUtcTime() + ShopData::timePerEnergy());
}

std::string TipForGuest() {
    const int left = PlayTime::LeftForGuest();
    return left > 0 ? rt::Format(Win_Tips::Verify, left / 60) : Win_Tips::GuestTimeUp;
}

std::string TipForMinor() {
    // The time of day comes first: outside the allowed hours, time left over does not matter.
    if (!PlayTime::MayMinorsPlayNow()) return Win_Tips::TimeLimit;
    const int left = PlayTime::LeftForAccount();
    // 5000 seconds read as 1 hour and 83 % 60 = 23 minutes.
    return left > 0 ? rt::Format(Win_Tips::DailyLimit, left / 3600, left / 60 % 60) : Win_Tips::TimeUp;
}

}   // namespace

void Win_Login::Describe(rt::Fields<Win_Login>& saved) {
    saved.Inherit<AccountForm>();
    saved("registerButton", &Win_Login::registerButton);
    saved("username", &Win_Login::username);
    saved("password", &Win_Login::password);
}

void Win_Login::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    switchAcc = !ParameterAs<bool>(parameter);
    SetUpWayOut(!switchAcc);
    confirmButton->Clicked.Add(this, &Win_Login::Login);
    registerButton->Clicked.Add(
        {this, [] { Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_Register); }});
}

void Win_Login::Login() {
    // A second press during the delay must not schedule the follow-up again.
    if (IsScheduled(&Win_Login::DelayClose)) return;
    if (!TestAccounts::Has(username->Text())) return noticeText->SetText("账号不存在！");
    if (!TestAccounts::VerifyPassword(username->Text(), password->Text()))
        return noticeText->SetText("密码错误！");
    noticeText->SetText("登录成功！");
    SignedIn::curAccount() = username->Text();
    rt::Settings::SetString("username", username->Text());
    Schedule(&Win_Login::DelayClose, 1);
}

void Win_Login::OnClosed(bool onLogin) {
    if (onLogin) return Win_Tips::Open(Win_Tips::Restart);
    TakeUpProgress();
    TakeUpEnergy();
    PZ::GameData::SetHeroName(rt::Settings::GetString(SignedIn::Key("name"), "玩家"));
    const std::optional<bool> isAdult = PlayTime::Instance().IsAdult;
    if (!isAdult) return Win_Tips::Open(TipForGuest());
    *isAdult ? Win_Tips::EnterGame() : Win_Tips::Open(TipForMinor());
}
