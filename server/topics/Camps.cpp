/*
 * Adds up scores for two camps per UTC day and reports them as JSON. `Add` keeps one row per
 * player with his latest day and what counted on it, to hold him to the daily limit, and adds the
 * same amount to the day's total of his camp. `Result` and `RangeResult` read just the totals,
 * through `TotalsOf`. Dates travel as text and are stored as days since 1970.
 */
#include "server/topics/Camps.h"

#include <algorithm>
#include <array>
#include <chrono>

#include "runtime/core/Format.h"
#include "runtime/core/Text.h"
#include "server/topics/Accounts.h"

namespace server {

namespace {

constexpr int mostCampScore = 100;        // in one request
constexpr int mostCampScoreADay = 1000;   // of one player
constexpr int longestCampRange = 366;     // days

/// "2026-06-01", as days since 1970.
int CampDayOf(const std::string& text) {
    const std::vector<std::string> parts = rt::Split(text, '-');
    int year = 0, month = 0, day = 0;
    // No part can be negative, as the minus sign is what splits the text. The upper bounds come
    // before `chrono`, which keeps month and day in small types; zeros and days like 2026-02-30
    // fall to `ok` below.
    if (text.size() > 10 || parts.size() != 3 || !rt::TryParse(parts[0], year) ||
        !rt::TryParse(parts[1], month) || !rt::TryParse(parts[2], day) || year < 1970 || year > 9999 ||
        month > 12 || day > 31)
        throw BadRequest("a date is yyyy-MM-dd");
    const std::chrono::year_month_day date = std::chrono::year(year) / month / day;
    if (!date.ok()) throw BadRequest("no such day");
    return static_cast<int>(std::chrono::sys_days(date).time_since_epoch().count());
}

std::string CampDateOf(int day) {
    const std::chrono::year_month_day date{std::chrono::sys_days(std::chrono::days(day))};
    return rt::Format("{0:D4}-{1:D2}-{2:D2}", int(date.year()), unsigned(date.month()), unsigned(date.day()));
}

}   // namespace

Camps::Camps(World& world) : world(world) {
    world.store.Define("camps", {R"(
        CREATE TABLE camp_players (
            secret BLOB PRIMARY KEY,
            day INTEGER NOT NULL,
            score INTEGER NOT NULL);
        CREATE TABLE camp_totals (
            day INTEGER NOT NULL,
            camp INTEGER NOT NULL,
            total INTEGER NOT NULL,
            PRIMARY KEY (day, camp)))",
                                 "UPDATE camp_players SET secret = as_sent_here(secret)"});
    world.OnWeb("POST", "/", [this](const WebRequest& request) { return Add(request); });
    world.OnWeb("GET", "/result", [this](const WebRequest& request) { return Result(request); });
    world.OnWeb("GET", "/rangeresult", [this](const WebRequest& request) { return RangeResult(request); });
}

WebAnswer Camps::Add(const WebRequest& request) {
    const std::string digest = DigestOfSecret(request.Field("user_id"));
    const std::string& camp = request.Field("camp");
    int score = 0;
    if (!rt::TryParse(request.Field("score"), score) || score < 0 || score > mostCampScore)
        throw BadRequest("no such score");
    if (camp != "A" && camp != "B") throw BadRequest("no such camp");

    const auto last = world.store.One("SELECT day, score FROM camp_players WHERE secret = ?", {digest});
    if (!last) world.CountNewSecret(world.OriginAt(request.address));
    // The score of an older day no longer matters, and the row is overwritten with today's.
    const int before = last && last->Int(0) == Today() ? last->Int(1) : 0;
    // With 950 counted today, a score of 100 adds 50, and later ones add 0 without an error.
    const int counted = std::min(score, mostCampScoreADay - before);
    world.store.Run("REPLACE INTO camp_players VALUES (?, ?, ?)", {digest, Today(), before + counted});
    // The first score of a camp's day makes the row. Camp A is 0 and B is 1, as `TotalsOf`
    // expects.
    world.store.Run(
        "INSERT INTO camp_totals VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET total = total + excluded.total",
        {Today(), camp == "B", counted});
    return {};
}

WebAnswer Camps::Result(const WebRequest& request) const {
    return {200, "{" + TotalsOf(CampDayOf(request.Field("date"))) + "}"};
}

WebAnswer Camps::RangeResult(const WebRequest& request) const {
    const int first = CampDayOf(request.Field("date"));
    std::string days;
    // Today is left out, as its total can still grow. Asked from three days ago, this gives three
    // entries; from today or later, an empty list.
    for (int day = first; day < std::min(Today(), first + longestCampRange); ++day)
        days +=
            (day == first ? R"({"date":")" : R"(,{"date":")") + CampDateOf(day) + "\"," + TotalsOf(day) + "}";
    return {200, R"({"result":[)" + days + "]}"};
}

/// The members "A" and "B" of an answer.
std::string Camps::TotalsOf(int day) const {
    // Zeros stay for a camp that has no row on that day.
    std::array<int64_t, 2> totals{};
    for (const Store::Row& row : world.store.All("SELECT camp, total FROM camp_totals WHERE day = ?", {day}))
        totals[row.Int(0) == 1] = row.Long(1);
    return R"("A":{"total_score":)" + std::to_string(totals[0]) + R"(},"B":{"total_score":)" +
           std::to_string(totals[1]) + "}";
}

int Camps::Today() const {
    return static_cast<int>(world.Now().utc / 86400);
}

}   // namespace server
