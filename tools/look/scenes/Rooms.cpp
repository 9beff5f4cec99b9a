/*
 * Plays a visit up to a given match, opens the journey or the locker room, and returns its
 * pictures on one sheet. DrawRoom sorts the words into options first, then sets up the offscreen
 * window and the visit, and waits for the scene to load before it touches anything. The journey
 * gives one picture, the locker room one for each active tab.
 */
#include "tools/look/scenes/Rooms.h"

#include <algorithm>

#include "game/foundation/windows/ViewManager.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Text.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Frame.h"
#include "runtime/ui/Controls.h"
#include "tools/look/scenes/ContactSheet.h"
#include "tools/look/scenes/Map.h"

rt::Image DrawRoom(const std::vector<std::string>& given) {
    std::vector<std::string> words = given;
    const bool isFull = std::erase(words, "full") > 0;
    int match = 51;
    // A word of digits sets the match and is taken out; of several, the last one counts.
    std::erase_if(words, [&](const std::string& word) {
        const bool isMatch = word.find_first_not_of("0123456789") == std::string::npos;
        if (isMatch) match = rt::ToInt(word);
        return isMatch;
    });
    if (words.empty()) return {};
    const bool isJourney = words[0] == "journey";
    MapVisit::Device device = MapVisit::Device::Of(words);
    device.otherStyle = isJourney;
    const auto gpu = rt::Gpu::Offscreen(device.width, device.height);
    if (!gpu) return {};
    gpu->isWatched = false;
    MapVisit visit(device);
    ContactSheet sheet;
    // The window is watched for this one frame only, so the long stretches of play and loading in
    // between go unwatched.
    const auto take = [&] {
        gpu->isWatched = true;
        rt::Frame::Run(1.0 / 60);
        sheet.Add(gpu->WholeWindow());
        gpu->isWatched = false;
    };
    visit.PlayUpTo(match);
    LocalDataBase::Data().set_cheated(isFull);
    Common::ViewManager::Instance().CloseAllWindow(false);
    isJourney ? SceneHelper::SwitchToGloryJourney() : SceneHelper::SwitchToLockerRoom();
    MapVisit::Await([] { return !SceneHelper::IsLoading(); }, words[0].c_str());
    visit.Wait(3);
    // Closes whatever windows opened while the scene loaded and settled.
    Common::ViewManager::Instance().CloseAllWindow(false);
    device.TakeLastSize(visit);
    if (isJourney) {
        take();
        return sheet.Finish();
    }
    const rt::Object& room = *rt::Object::FindInScenes("Locker");
    for (const char* group : {"Style", "AddOns"}) {
        room.FindBelow(group)->Get<rt::Button>()->Click();
        // Looked up after the click on the group, so that the tabs are the ones now shown.
        const rt::Object& tabs = *room.FindBelow("Row");
        for (int tab = 0; tab < tabs.ChildCount(); ++tab) {
            if (!tabs.Child(tab).IsActive()) continue;
            tabs.Child(tab).Get<rt::Button>()->Click();
            visit.Wait(1);
            take();
        }
        sheet.NextRow();
    }
    return sheet.Finish();
}
