/*
 * Keeps the accounts of this device in one shared book, checks their passwords and tells which
 * group the current account is in. The book begins with the testers and then takes in the
 * registered accounts from two comma-separated settings, names and credentials, matched by place.
 * A new account goes into the book and is written back to the settings at once. The current
 * account's name must be set before its type, its keys or its starting values are asked for, as
 * they depend on it.
 */
#include "game/platform/accounts/TestAccounts.h"

#include <algorithm>

#include "runtime/assets/Settings.h"
#include "runtime/core/Digest.h"
#include "runtime/core/Format.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace {

constexpr int testerCount = 42;
constexpr std::string_view credentialMark = "pbkdf2$";   // what lacks it was stored in the clear

/// "pbkdf2$salt$digest"
std::string CredentialOf(std::string_view password, std::string_view salt) {
    return rt::Format("{0}{1}${2}", credentialMark, salt, rt::ToHex(rt::StretchPassword(password, salt)));
}

std::string NewCredential(std::string_view password) {
    // Sixteen secret bytes give a salt of 32 hex digits, with neither '$' nor ',' to upset the
    // places where credentials are split.
    return CredentialOf(password, rt::ToHex(rt::SecretBytes(16)));
}

struct AccountBook {
    AccountBook() {
        for (int number = 1; number <= testerCount; ++number)
            accounts.push_back({rt::Format("quillmoor{0}", number)});
        CheckAccount();
    }

    const TestAccounts::Account* Find(std::string_view name) const {
        const auto found = std::ranges::find(accounts, name, &TestAccounts::Account::name);
        return found == accounts.end() ? nullptr : &*found;
    }

    void CheckAccount() {
        if (rt::Settings::GetString("Accounts").empty()) return;
        const auto names = rt::Split(rt::Settings::GetString("Accounts"), ',');
        const auto credentials = rt::Split(rt::Settings::GetString("Password"), ',');
        for (size_t place = 0; place < std::min(names.size(), credentials.size()); ++place) {
            const std::string& stored = credentials[place];
            // Testers are in the book already, so a stored name equal to one of theirs is dropped,
            // as is a second copy of a name.
            if (stored.empty() || Find(names[place])) continue;
            accounts.push_back(
                {names[place], stored.starts_with(credentialMark) ? stored : NewCredential(stored)});
        }
        // Writes back digests for passwords that were stored in the clear.
        Store();
    }

    void Store() const {
        std::string names, credentials;
        // Testers are left out by place, so they must stay the first 42.
        for (size_t place = testerCount; place < accounts.size(); ++place) {
            const char* comma = place > testerCount ? "," : "";
            names += comma + accounts[place].name;
            credentials += comma + accounts[place].credential;
        }
        rt::Settings::SetString("Accounts", names);
        rt::Settings::SetString("Password", credentials);
        rt::Settings::Flush();
    }

    std::vector<TestAccounts::Account> accounts;
    std::string current;
};
rt::Static<AccountBook> book;

struct StartingValues {
    int level, energy, medals;
};

StartingValues StartOfCurrent() {
    using enum TestAccounts::AccountType;
    switch (TestAccounts::CurrentAccount::CurType()) {
        case LessEight:
        case Level1:
            return {11, 25, 500};
        case LessSixteen:
        case Level2:
            return {51, 35, 1500};
        case LessEighteen:
        case Level3:
            return {100, 50, 5000};
        default:
            return {1, 15, 100};
    }
}

}   // namespace

const std::vector<TestAccounts::Account>& TestAccounts::Accounts() {
    return book->accounts;
}

bool TestAccounts::Has(std::string_view name) {
    return book->Find(name);
}

bool TestAccounts::AddAccount(std::string_view name, std::string_view password) {
    if (name.empty() || name.find(',') != name.npos || password.empty() || Has(name)) return false;
    book->accounts.push_back({std::string(name), NewCredential(password)});
    book->Store();
    return true;
}

bool TestAccounts::VerifyPassword(std::string_view name, std::string_view password) {
    const Account* account = book->Find(name);
    // An empty password is refused before the testers' shared one is compared, so an unset shared
    // password matches nothing.
    if (!account || password.empty()) return false;
    if (account->credential.empty()) return password == rt::Settings::GetString("test_accounts_password");
    const auto parts = rt::Split(account->credential, '$');
    // Repeats the digest with the stored salt; a credential without exactly three parts fails.
    return parts.size() == 3 && account->credential == CredentialOf(password, parts[1]);
}

std::string& TestAccounts::CurrentAccount::curAccount() {
    return book->current;
}

TestAccounts::AccountType TestAccounts::CurrentAccount::CurType() {
    using enum AccountType;
    const Account* account = book->Find(curAccount());
    if (!account) return Guest;
    // quillmoor25 stands at place 24, and 24 / 6 = 4 makes it Level1 unless a stored type from 1
    // to 4 overrides that. Registered accounts begin at place 42, group 7, and so count as guests
    // until verified.
    const auto group = (account - book->accounts.data()) / 6;   // testers come in sixes
    const int verified = rt::Settings::GetInt(Key("type"));
    if (group == 0 || verified == 1) return LessEight;
    if (group == 1 || verified == 2) return LessSixteen;
    if (group == 2 || verified == 3) return LessEighteen;
    if (verified == 4) return Adult;
    return group == 4 ? Level1 : group == 5 ? Level2 : group == 6 ? Level3 : Guest;
}

int TestAccounts::DefaultLevel() {
    return StartOfCurrent().level;
}

int TestAccounts::DefaultEnergy() {
    return StartOfCurrent().energy;
}

int TestAccounts::DefaultMedal() {
    return StartOfCurrent().medals;
}
