/*
 * Builds the requests of the camp score and reads the answers. The transport is a function given
 * to SendCampRequestsWith; until then requests are only logged. Replies are parsed without
 * exceptions, and what does not have the expected shape is skipped. Single days go to the caller's
 * action, ranges into the shared CampScores.
 */
#include "game/net/link/CampScore.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <optional>

#include "game/foundation/GameTime.h"
#include "game/foundation/data/Numbers.h"
#include "game/net/link/ServerAddress.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Profile.h"

namespace PZ::Utils {
namespace {

using nlohmann::json;

rt::Static<CampScores> camps;
rt::Static<std::function<void(CampRequest)>> sender;

// Without a sender the request is dropped, not queued, and its callback is not called from here.
void Send(CampRequest request) {
    if (*sender)
        (*sender)(std::move(request));
    else
        rt::Log::Info("No camp-score service for {0}", request.path);
}

/// The service writes totals as numbers or as texts.
std::optional<int> TotalOf(const json& result, const char* camp) {
    if (!result.is_object() || !result.contains(camp) || !result[camp].is_object()) return {};
    const json total = result[camp].value("total_score", json());
    if (total.is_null()) return {};
    // Both forms end as plain digits: the text "42" is taken as it is, and the number 42 is dumped
    // to "42". Dumping a text would add quotes.
    return Common::IntUS::Parse(total.is_string() ? total.get<std::string>() : total.dump());
}

std::optional<std::pair<int, int>> TotalsOf(const json& result) {
    const auto a = TotalOf(result, "A"), b = TotalOf(result, "B");
    // A result counts only with both totals, so a missing camp is not taken for 0.
    if (!a || !b) return {};
    return std::pair(*a, *b);
}

json Parse(const std::string& reply) {
    // The false turns exceptions off: broken text gives a discarded value, which fails the
    // is_object tests.
    return json::parse(reply, nullptr, false);
}

void RecordResults(const std::string& reply) {
    const json answer = Parse(reply);
    if (!answer.is_object() || !answer.contains("result") || !answer["result"].is_array()) return;
    for (const json& day : answer["result"]) {
        const auto totals = TotalsOf(day);
        // A day without totals or date is passed over, and the others are still recorded.
        if (!totals || !day.contains("date") || !day["date"].is_string()) continue;
        const auto [a, b] = *totals;
        // Holds the winner, 0 for A and 1 for B, and the higher total. 200 to 150 gives {0, 200};
        // a tie at 120 goes to B as {1, 120}. The date is the key, so asking again overwrites the
        // day.
        camps->PreviousPKResult[StringToDate(day["date"].get<std::string>())] = {b >= a ? 1 : 0,
                                                                                 std::max(a, b)};
    }
}

}   // namespace

CampScores& Camps() {
    return *camps;
}

void SendCampRequestsWith(std::function<void(CampRequest)> send) {
    *sender = std::move(send);
}

void AddFactionScore(std::string_view camp, int score) {
    Send({"/",
          {{"user_id", ServerAddress::SecretForIt(rt::Profile::DeviceId())},
           {"score", std::to_string(score)},
           {"camp", std::string(camp)}},
          [](const std::string&) {}});
}

void QueryFactionScore(std::string_view date, std::function<void(int a, int b)> action) {
    rt::Log::Info("QueryFactionScore date: {0}", date);
    Send({rt::Format("/result?date={0}", date), {}, [action = std::move(action)](const std::string& reply) {
              // When the reply has no usable totals, action is not called, so a caller must not
              // wait for it.
              if (const auto totals = TotalsOf(Parse(reply))) action(totals->first, totals->second);
          }});
}

void QueryFactionRangeScore(std::string_view date) {
    rt::Log::Info("QueryFactionRangeScore date: {0}", date);
    Send({rt::Format("/rangeresult?date={0}&range=true", date), {}, RecordResults});
}

}   // namespace PZ::Utils
