/*
 * Holds two tables, one with a weight for each scene and one with offers by career progress, and
 * answers from them how often interstitials come and which removal offer applies. The Init
 * functions must run before the getters have rows to work with. Each builds its table aside and
 * replaces the shared one only after the whole file is read.
 */
#include "game/gamedata/career/OfferTables.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "game/foundation/GameTime.h"
#include "game/foundation/data/Csv.h"
#include "game/foundation/data/TableRow.h"
#include "game/gamedata/match/MatchMode.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"

namespace PZ::GameData {

namespace {

struct OfferRow {
    int threshold = 0;
    RemoveAdOffer offer;
};
rt::Static<std::vector<OfferRow>> iapRemoveAdConfig;   // in the table's order
rt::Static<std::map<int, float>> levelPass;            // weight by scene

}   // namespace

void InitIVFrequencyFactorConfig() {
    std::map<int, float> weights;
    for (const auto row : Common::Util::TableFile("iv_frequency_factor_config.csv"))
        if (!weights.emplace(row.Int(0), row.Float(1)).second) row.Fail(0, "this scene has a row already");
    *levelPass = std::move(weights);
}

void InitIAPRemoveAdConfig() {
    std::string file =
        Common::Util::FileName("iapConfig/iap_removead_plan{0}.csv", ABTest::IAPRemoveAdPlan());
    if (!Common::Util::IsCsvExist(file)) file = "iapConfig/iap_removead_plan.csv";
    std::vector<OfferRow> rows;
    for (const auto row : Common::Util::TableFile(file)) {
        const OfferRow read{row.Int(0), {row.Int(1), row.Int(2), row.Int(3)}};
        // A repeated threshold overwrites the earlier row in its old place, so the order of the
        // rows stays as it was.
        const auto known = std::ranges::find(rows, read.threshold, &OfferRow::threshold);
        (known == rows.end() ? rows.emplace_back() : *known) = read;
    }
    *iapRemoveAdConfig = std::move(rows);
}

double GetIVFrequencyFactor(float time) {
    const double plain = ABTest::SimpleInterstitialFrequency();
    if (!ABTest::IVFrequencyFactor()) return plain;
    const int scene = CurrentMode().MatchSceneId;
    // The first scenes have a fixed answer. Past this line the scene is at least 7, so its
    // logarithm is positive.
    if (scene < 7) return 6;
    if (!levelPass->contains(scene)) return plain;
    const double factor =
        (std::log(double{time}) * ABTest::IVFrequencyFactorC() + 1) *
        (std::log(scene) * ABTest::IVFrequencyFactorB() + 1) /
        (double{ABTest::IVFrequencyFactorK()} * levelPass->at(scene) + ABTest::IVFrequencyFactorA());
    rt::Log::Info("iv_frequency_factor: time: {0}, factor: {1}", time, factor);
    // `plain` counts matches for one interstitial and `factor` is the inverse, hence 1 / plain as
    // the ceiling. With plain 2, a factor of 0.8 is cut to 0.5 and gives 2 matches, while 0.25
    // gives 4.
    const double capped = std::min(factor, 1 / plain);
    return capped >= double{0.1f} ? 1 / capped : capped;
}

RemoveAdOffer GetCurrentIAPRemoveAdConfig() {
    const std::vector<OfferRow>& rows = *iapRemoveAdConfig;
    int key = 0;
    for (const OfferRow& row : rows) {
        // Stops at the first threshold not yet passed, so the rows must rise. With thresholds 0,
        // 10 and 30, a progress of 30 still gets row 10, and 31 gets row 30. If no row is passed,
        // key 0 picks the row with threshold 0.
        if (row.threshold >= GameProgress::Progress()) break;
        const bool hasRunOut = EasySave::GetInt(saveKey::removeadButtonid, 0) == row.offer.buttonId &&
                               Utils::GetUtcTime() > EasySave::GetInt(saveKey::removeadLimit, 0);
        // Only the last row can run out. Its key then becomes -1, which finds no offer unless a
        // row has that threshold.
        key = &row == &rows.back() && hasRunOut ? -1 : row.threshold;
    }
    const auto found = std::ranges::find(rows, key, &OfferRow::threshold);
    return found == rows.end() ? RemoveAdOffer() : found->offer;
}

}   // namespace PZ::GameData
