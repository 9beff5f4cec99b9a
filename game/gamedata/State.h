#pragma once

#include <deque>

#include "game/gamedata/GameData.h"
#include "game/gamedata/career/SeasonClub.h"

namespace PZ::GameData {

/// What the files of this folder share. Everybody else asks the functions of `GameData.h`.
struct State {
    Tables tables;
    /// Levels and seasons from before the latest reloads: an open window may still hold one of them.
    std::deque<Tables> replaced;
    bool isLoaded = false;
    bool levelDirty = false;

    const Club* mySeasonClub = nullptr;
    std::string displacedSeasonClubId, displacedSeasonChampionCupClubId;
    std::vector<HistoryClub> historyClubs;
    std::vector<std::string> cityInfo;

    rt::Callbacks<> levelsParsed;
    rt::Callbacks<std::string> heroNameChanged;
};
State& Own();

/// The first entry with this id; none when there is none.
template <class Record, class Id>
const Record* FindById(const std::vector<Record>& records, const Id& id) {
    for (const Record& record : records)
        if (record.Id == id) return &record;
    return nullptr;
}

}   // namespace PZ::GameData
