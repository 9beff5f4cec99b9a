/*
 * Keeps the career that a restored copy pushes out, and sorts the leftover files at start.
 * GiveWayTo writes the present career to its own file and then makes the copy the save, with a
 * mark inside that IsWaiting reads. Settle removes both file and mark.
 */
#include "game/net/save/ReplacedCareer.h"

#include <cstdio>

#include "game/net/save/CareerPoint.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveCopies.h"
#include "game/protocol/Record.h"
#include "game/protocol/message.pb.h"
#include "runtime/assets/Files.h"

namespace {

constexpr const char* waitingKey = "replaced_career";   // 1: he has not answered yet

}   // namespace

bool ReplacedCareer::GiveWayTo(Srv::AllSettings& copy) {
    const std::string file = PlayerSetting::Paths().ReplacedCareer();
    const std::string present = SaveFile::Image(Record::Encode(PlayerSetting::setting()));
    // The present career must be on disk before the copy replaces it; a file already there is
    // never overwritten.
    if (rt::Files::Exists(file) || !SaveFile::SafeWriteFile(file, present)) return false;
    (*copy.mutable_localdata()->mutable_easyint())[waitingKey] = 1;
    if (PlayerSetting::ReplaceBy(copy)) return true;
    rt::Files::Delete(file);
    return false;
}

bool ReplacedCareer::IsWaiting() {
    return EasySave::GetInt(waitingKey, 0) != 0;
}

void ReplacedCareer::Settle() {
    rt::Files::Delete(PlayerSetting::Paths().ReplacedCareer());
    EasySave::SetInt(waitingKey, 0);
}

void ReplacedCareer::FindAtStart() {
    const SaveFile::Paths paths = PlayerSetting::Paths();
    const CareerPoint here = CareerPoint::Of(PlayerSetting::setting());
    const auto hasMore = [&](const std::string& file) {
        Srv::AllSettings career;
        // An unreadable file counts as having nothing more, and so does a career that the present
        // one has reached.
        return LoadSaveCopy(file, career) && !CareerPoint::Of(career).IsReachedBy(here);
    };
    if (!hasMore(paths.AutomaticCopy())) rt::Files::Delete(paths.AutomaticCopy());
    if (IsWaiting()) {
        Srv::AllSettings career;
        // The mark without a readable career leaves nothing to choose, so the question is dropped.
        if (!LoadSaveCopy(paths.ReplacedCareer(), career)) Settle();
    } else if (!hasMore(paths.ReplacedCareer())) {
        rt::Files::Delete(paths.ReplacedCareer());
    } else if (!rt::Files::Exists(paths.AutomaticCopy())) {
        // If an automatic copy holds the place, the file stays where it is, and a later start
        // looks again.
        std::rename(paths.ReplacedCareer().c_str(), paths.AutomaticCopy().c_str());
    }
}
