// When the store makes its offers.

#include <algorithm>
#include <cmath>

#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Text.h"

namespace PZ {

using Flag = Flags::CONFIG_NAME;

// Each piece gives one number in its own place, because IsDueAt reads the first two by position.
static std::vector<int> WholeNumbersOf(std::string_view list, char separator) {
    std::vector<int> numbers;
    for (const std::string& piece : rt::Split(list, separator)) numbers.push_back(rt::ToInt(piece));
    return numbers;
}

// Mode 1 lists the progress values themselves. Mode 2 holds a first value and a step: 10|5 is due
// at 10, 15 and 20, and a lone 10 just at 10.
bool AdFlags::PopupRule::IsDueAt(int progress) const {
    if (mode == 1) return std::ranges::count(numbers, progress) > 0;
    if (mode != 2 || numbers.empty()) return false;
    // Widened first, so that the difference cannot overflow an int.
    const int64_t since = int64_t{progress} - numbers[0];
    return since == 0 || (numbers.size() > 1 && numbers[1] != 0 && since % numbers[1] == 0);
}

std::map<std::string, AdFlags::PopupRule> AdFlags::IAPItemPopupConfig() {
    std::map<std::string, PopupRule> rules;
    for (const std::string& entry : rt::Split(ABTest::ReadFromPrefs(Flag::IAPItemPopupRule), ';')) {
        const auto parts = rt::Split(entry, ',');
        // An entry such as x,2,10|5 becomes mode 2 with the numbers 10 and 5. Without a mode it
        // gets 0, which is never due. A repeated name takes the later entry.
        rules[parts[0]] = {parts.size() > 1 ? rt::ToInt(parts[1]) : 0,
                           parts.size() == 3 ? WholeNumbersOf(parts[2], '|') : std::vector<int>()};
    }
    return rules;
}

std::vector<int> AdFlags::SkipTicketUnitPrices() {
    return WholeNumbersOf(ABTest::ReadFromPrefs(Flag::SkipTicketUnitPrice), ',');
}

bool AdFlags::VideoSkipTicket() {
    if (GameProgress::Progress() < ABTest::IntPart(Flag::VideoSkipTicket, ';', 3, 0, 10000)) return false;
    // The link's function may be unset, so it is tested before the call.
    if (!Link().isRewardAdLoaded || !Link().isRewardAdLoaded()) return false;
    // A preference of 1.5 times 3 wins is 4.5, rounded up to 5 for the saved count to reach.
    const float wins = VideoSkipTicketPreference() *
                       static_cast<float>(ABTest::IntPart(Flag::VideoSkipTicket, ';', 3, 1, 10));
    return static_cast<float>(EasySave::GetInt(saveKey::videoSkipTicketInterval, 0)) >= std::ceil(wins);
}

int AdFlags::VideoSkipTicketConfig2() {
    return ABTest::IntPart(Flag::VideoSkipTicket, ';', 3, 2, 20);
}

float AdFlags::VideoSkipTicketPreference() {
    float preference = 0;
    return rt::TryParse(EasySave::GetString(saveKey::videoSkipTicketPreference, "1"), preference) ? preference
                                                                                                  : 1;
}

}   // namespace PZ
