#include "game/net/save/ReplacedCareer.h"

#include <cstdio>

#include "game/net/save/EasySave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/Record.h"
#include "game/protocol/message.pb.h"
#include "runtime/assets/Files.h"

namespace {

constexpr const char* waitingKey = "replaced_career";   // 1: he has not answered yet

}   // namespace

/// Who restores twice before he has answered goes back to what he has played, not to the first copy.
bool ReplacedCareer::GiveWayTo(Srv::AllSettings& copy) {
    const std::string file = PlayerSetting::Paths().ReplacedCareer();
    const std::string present = SaveFile::Image(Record::Encode(PlayerSetting::setting()));
    if (!IsWaiting() && !SaveFile::SafeWriteFile(file, present)) return false;
    (*copy.mutable_localdata()->mutable_easyint())[waitingKey] = 1;
    if (PlayerSetting::ReplaceBy(copy)) return true;
    if (!IsWaiting()) rt::Files::Delete(file);
    return false;
}

bool ReplacedCareer::IsWaiting() {
    return EasySave::GetInt(waitingKey, 0) != 0;
}

void ReplacedCareer::Settle() {
    rt::Files::Delete(PlayerSetting::Paths().ReplacedCareer());
    EasySave::SetInt(waitingKey, 0);
}

/// One that no save asks about may be all that is left of a lost career: it becomes a copy like any other,
/// which is offered to who has lost one.
void ReplacedCareer::FindAtStart() {
    const SaveFile::Paths paths = PlayerSetting::Paths();
    std::string image;
    std::string_view record;
    if (!IsWaiting())
        std::rename(paths.ReplacedCareer().c_str(), paths.AutomaticCopy().c_str());
    else if (!SaveFile::LoadHashedFile(paths.ReplacedCareer(), image, record))
        Settle();
}
