#include "game/Start.h"

#include "game/career/Register.h"
#include "game/engine/Register.h"
#include "game/foundation/Register.h"
#include "game/foundation/ScenePath.h"
#include "game/gamedata/Register.h"
#include "game/match/Register.h"
#include "game/net/Register.h"
#include "game/ui/Register.h"
#include "runtime/assets/Files.h"
#include "runtime/audio/Audio.h"
#include "runtime/draw/Renderer.h"
#include "runtime/scene/Scene.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Register.h"

void OpenGame() {
    rt::StartDrawing();   // before the UI, which lies on top of the picture
    rt::RegisterUi();
    rt::RegisterAudio();
    RegisterFoundation();
    RegisterNet();
    RegisterGameData();
    RegisterEngine();
    RegisterGameUi();
    RegisterCareer();
    RegisterMatch();

    rt::Ui::Start();
    rt::Folders::SupplySave(rt::Folders::Persistent() + "/save");
    rt::Scenes::LoadNow(ScenePath::Boot, rt::Scenes::Mode::Only);
}
