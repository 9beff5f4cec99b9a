/*
 * Draws one story line for a moment of a match and fills in its numbers. Candidates tests each
 * line against a PlotMoment through WeighLine and keeps those that fit, with their weights and
 * measured values. Format then leaves out the lines told lately, draws one of the rest by weight,
 * and writes its id back to the save, so that the next draw knows of it.
 */
#include "game/match/windows/AutoPlotString.h"

#include <algorithm>

#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/match/state/MatchLevels.h"
#include "game/match/windows/PlotMoment.h"
#include "game/net/save/EasySave.h"
#include "runtime/core/Random.h"
#include "runtime/core/Text.h"

namespace PZ {
namespace {

using GameData::PlotStringType;

constexpr const char* lastLines = "told_lines";   // ids, the oldest first
constexpr size_t rememberedLines = 10;

std::string_view NameOfKind(PlotStringType type) {
    return NamesOf(type)[static_cast<size_t>(type)];
}

// The weight starts at 0 and grows slot by slot. A condition with base 1 and additional 2 that has
// measured 3 adds 1 + 2 * 3 = 7. A constant one sets the sum anew, yet those in later slots still
// add to it.
std::optional<AutoPlotString::Candidate> WeighLine(const GameData::PlotString& line,
                                                   const PlotMoment& moment) {
    AutoPlotString::Candidate candidate{&line};
    for (size_t slot = 0; slot < line.Conditions.size(); ++slot) {
        const GameData::PlotCondition* condition = line.Conditions[slot];
        if (!condition) continue;
        const auto value = moment.Test(condition->Id, line.Params[slot]);
        // One condition that fails rules out the whole line.
        if (!value) return std::nullopt;
        candidate.values[slot] = *value;
        if (condition->WeightType == GameData::PlotWeightType::Constant)
            candidate.weight = condition->WeightBase;   // in place of all before it
        else
            candidate.weight +=
                condition->WeightBase + condition->WeightAdditional * static_cast<float>(*value);
    }
    // A line without any condition stays at weight 0 and so never enters the draw.
    return candidate.weight > 0 ? std::optional(candidate) : std::nullopt;
}

}   // namespace

std::vector<AutoPlotString::Candidate> AutoPlotString::Candidates(std::span<const GameData::PlotString> lines,
                                                                  PlotStringType type, int levelId) {
    const auto& scene = GameDataEffective::Now().Scene;
    const GameData::Level* level = MatchLevels::CurrentLevel();   // a legendary match has a score of its own
    if (!level || level->Id != levelId) level = GameData::GetLevelById(levelId);
    if (!scene || !level) return {};
    // For news and tweets the player's side is given one goal more than the level says.
    const PlotMoment moment(*scene, *level, type == PlotStringType::News || type == PlotStringType::Twitter);

    std::vector<Candidate> pool;
    for (const GameData::PlotString& line : lines)
        if (const auto candidate = WeighLine(line, moment)) pool.push_back(*candidate);
    const auto tell = [&] {
        for (const Candidate& one : pool)
            rt::Log::Info("[{0}] {1}:{2}", NameOfKind(type), one.line->Id, one.weight);
    };
    tell();

    // A line with a fifth condition beats all without one.
    const auto isKey = [](const Candidate& one) { return one.line->Conditions.back() != nullptr; };
    if (std::ranges::any_of(pool, isKey)) {
        rt::Log::Info("[{0}] ----------[KeyRestricted]----------", NameOfKind(type));
        std::erase_if(pool, std::not_fn(isKey));
        tell();
    }
    return pool;
}

std::string AutoPlotString::Format(PlotStringType type, int levelId) {
    std::vector<Candidate> pool = Candidates(GameData::GetPlotStringsByType(type), type, levelId);
    if (pool.empty()) return {};
    std::vector<std::string> told = rt::Split(EasySave::GetString(lastLines, ""), ',');
    const auto whenTold = [&told](const Candidate& one) { return std::ranges::find(told, one.line->Id); };
    // The iterators into the list serve as ranks: the earlier, the longer ago, and end() for a
    // line not told. It has to be a copy, since the next step removes elements from the pool.
    const Candidate oldest = *std::ranges::min_element(pool, {}, whenTold);
    std::erase_if(pool, [&](const Candidate& one) { return whenTold(one) != told.end(); });
    if (pool.empty()) pool.push_back(oldest);
    float sum = 0;
    for (const Candidate& one : pool) sum += one.weight;
    float left = rt::Random::Shared().Float(0, sum);
    auto chosen = pool.begin();
    // With weights 1, 3, 2 and a draw of 4.5, the first two take off 4 and the third is chosen
    // with 0.5 left. The loop stops at the last line at the latest, so rounding cannot lead past
    // the end.
    for (; chosen + 1 != pool.end() && left > chosen->weight; ++chosen) left -= chosen->weight;
    // Taken out first, so that an id told again moves to the newest end and is not listed twice.
    std::erase(told, chosen->line->Id);
    told.push_back(chosen->line->Id);
    if (told.size() > rememberedLines) told.erase(told.begin());
    std::string ids;
    for (const std::string& id : told) ids += (ids.empty() ? "" : ",") + id;
    EasySave::SetString(lastLines, ids);
    rt::Log::Info("[{0}] -> {1}", NameOfKind(type), chosen->line->Id);
    return GameDataEffective::Now().FormatStringById(chosen->line->Id, chosen->values);
}

}   // namespace PZ
