#pragma once

#include <string>
#include <string_view>
#include <vector>

/// The accounts on this device, for the edition that wants a login and a real name: 42 for testers, then
/// those registered here. The place of a tester's account tells his age group.
///
/// Testers share the password in the stored setting "test_accounts_password"; without it their accounts are
/// closed. Of other passwords only a salted digest is kept.
class TestAccounts {
public:
    enum class AccountType { Guest, LessEight, LessSixteen, LessEighteen, Adult, Level1, Level2, Level3 };
    struct Account {
        std::string name;
        std::string credential;   // empty for testers
    };

    static const std::vector<Account>& Accounts();
    static bool Has(std::string_view name);
    /// False for a name that is taken, empty or holds a comma, and for an empty password.
    [[nodiscard]] static bool AddAccount(std::string_view name, std::string_view password);
    static bool VerifyPassword(std::string_view name, std::string_view password);

    struct CurrentAccount {
        static std::string& curAccount();   // empty until somebody logs in
        static AccountType CurType();
        /// The stored setting of this account: "type", "progress", ...
        static std::string Key(std::string_view suffix) { return std::string(curAccount()).append(suffix); }
    };

    // What the current account begins with
    static int DefaultLevel();
    static int DefaultEnergy();
    static int DefaultMedal();
};
