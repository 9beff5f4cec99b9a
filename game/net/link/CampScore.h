#pragma once

#include <chrono>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// The camp match of the daily challenge: all players of a day score for camp A or camp B.
namespace PZ::Utils {

struct CampScores {
    int CampAScore = 0, CampBScore = 0;
    int PreviousWinner = 0, PreviousScore = 0;
    /// By day: 1 when B won or drew, else 0, and the larger total.
    std::map<std::chrono::sys_days, std::pair<int, int>> PreviousPKResult;
};
CampScores& Camps();

/// A request on its way to the camp-score service.
struct CampRequest {
    std::string path;
    std::vector<std::pair<std::string, std::string>> form;   // empty = only a question
    std::function<void(const std::string& reply)> onOk;
};
/// Who finds the host and sends. Until there is one, requests are only logged.
void SendCampRequestsWith(std::function<void(CampRequest)> send);

void AddFactionScore(std::string_view camp, int score);
/// `action` gets both totals, A first. A reply without them calls nothing.
void QueryFactionScore(std::string_view date, std::function<void(int a, int b)> action);
/// Fills `PreviousPKResult` from this day on.
void QueryFactionRangeScore(std::string_view date);

}   // namespace PZ::Utils
