/*
 * Shows a message and wires its buttons by the kind that follows the words. A caller hands over
 * one string; it is split at '|', the first part is shown, and the second selects either the
 * single confirm button or the pair of variable buttons. Through those the player may quit, enter
 * the game, or move on to the login or real-name form. The word list for checking typed text is
 * kept here too, read from a file when the list is built.
 */
#include "game/platform/accounts/Win_Tips.h"

#include <algorithm>

#include "game/foundation/data/Csv.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/level/SceneHelper.h"
#include "game/platform/WindowID.h"
#include "game/platform/accounts/TestAccounts.h"
#include "game/ui/controls/Optional.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/device/AppLife.h"

using Common::ViewManager;
namespace WindowID = Common::WindowID;

namespace {

struct ShieldedWords {
    ShieldedWords() { LoadShieldingWords(); }
    // Empty words are skipped, as find would meet an empty word in every text and so condemn all
    // of it.
    void LoadShieldingWords() {
        for (const std::string& line : Common::Util::ReadAllLines("shielding_words.txt"))
            for (std::string& word : rt::Split(line, ','))
                if (!word.empty()) shieldingWords.push_back(std::move(word));
    }
    std::vector<std::string> shieldingWords;
};
rt::Static<ShieldedWords> shielded;

void Label(const rt::Button& button, std::string_view words) {
    button.Owner().GetBelow<rt::UiText>()->SetText(words);
}

}   // namespace

void Win_Tips::Describe(rt::Fields<Win_Tips>& saved) {
    saved("confirmBtn", &Win_Tips::confirmBtn);
    saved("closeBtn", &Win_Tips::closeBtn);
    saved("root", &Win_Tips::root);
    saved("variableBtn1", &Win_Tips::variableBtn1);
    saved("variableBtn2", &Win_Tips::variableBtn2);
    saved("notice", &Win_Tips::notice);
}

void Win_Tips::Open(std::string tip) {
    ViewManager::Instance().OpenWindow(WindowID::Win_Tips, std::any(std::move(tip)));
}

void Win_Tips::EnterGame() {
    ViewManager::Instance().CloseAllWindow();
    SceneHelper::SwitchToTransferScene([](bool withTransfer) {
        if (!withTransfer) SceneHelper::SwitchToMainMenu();
    });
}

bool Win_Tips::IsUnlegal(std::string_view text) {
    return std::ranges::any_of(shielded->shieldingWords,
                               [&](const std::string& word) { return text.find(word) != text.npos; });
}

void Win_Tips::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    const auto parts = rt::Split(ParameterAs<std::string>(parameter), '|');
    notice->SetText(parts[0]);
    // Closing is wired for every tip; a kind then adds its action to the confirm button or hides
    // what it does not use.
    CloseOnClick(closeBtn);
    CloseOnClick(confirmBtn);
    // A SixteenVerify text sent with "|switch" splits into words, nameconfirm and switch; a tip
    // without a kind stays a plain message.
    if (parts.size() > 1) SetUp(parts[1], parts.size() > 2 && parts[2] == "switch");
}

void Win_Tips::SetUp(std::string_view kind, bool entersGame) {
    const auto confirmWith = [this](rt::Delegate<> action) {
        ui::Show(closeBtn, false);
        confirmBtn->Clicked.Add(action);
    };
    if (kind == "restart") return confirmWith({this, [] { rt::AppLife::Quit(); }});
    if (kind == "name")
        return confirmWith(
            {this, [] { ViewManager::Instance().OpenWindow(WindowID::Win_RealNameVerify, std::any(true)); }});
    if (kind == "child") return confirmWith(EnterGame);
    if (kind == "GJ") return confirmWith(SceneHelper::SwitchToGloryJourney);

    // Kinds from here on use the pair under root instead of the confirm button.
    ui::Show(confirmBtn, false);
    root->SetActive(true);
    if (kind == "timeup") return OfferOtherWay(WindowID::Win_Login, "切换账号");
    if (kind == "gtimeup") return OfferOtherWay(WindowID::Win_RealNameVerify, "实名认证");
    if (kind == "guest" || kind == "nameconfirm")
        Get<rt::UiGraphic>()->SetColor({1, 1, 1, 0});   // the form below dims already
    if (kind != "nameconfirm") {
        if (kind == "guest") variableBtn1->Clicked.Add(EnterGame);
        return CloseOnClick(variableBtn2);
    }
    ui::Show(closeBtn, false);
    Label(*variableBtn1, "重新填写");
    // Type 0 matches none of the verified groups, so the account is unverified again and the form
    // can be filled in anew.
    variableBtn1->Clicked.Add(
        {this, [] { rt::Settings::SetInt(TestAccounts::CurrentAccount::Key("type"), 0); }});
    CloseOnClick(variableBtn1);
    Label(*variableBtn2, "确定");
    // entersGame is copied, since the click comes after this call has returned.
    variableBtn2->Clicked.Add(
        {this, [entersGame] { entersGame ? EnterGame() : ViewManager::Instance().CloseAllWindow(); }});
}

/// His time is up: he quits, or goes on as somebody else.
void Win_Tips::OfferOtherWay(const char* windowId, const char* label) {
    ui::Show(closeBtn, false);
    Label(*variableBtn1, "退出游戏");
    variableBtn1->Clicked.Add({this, [] { rt::AppLife::Quit(); }});
    Label(*variableBtn2, label);
    // False tells Win_Login that this is a switch of accounts.
    variableBtn2->Clicked.Add(
        {this, [windowId] { ViewManager::Instance().OpenWindow(windowId, std::any(false)); }});
}
