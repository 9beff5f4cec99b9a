#include "game/net/Register.h"

#include "game/net/link/CampScore.h"
#include "game/net/link/GameMsgListener.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/web/WebServices.h"
#include "runtime/scene/Registry.h"
#include "runtime/web/Client.h"

static rt::Routine AskAboutCamps(PZ::Utils::CampRequest asked) {
    rt::WebRequest request;
    request.address = asked.path;
    for (const auto& [name, value] : asked.form) request.form.push_back({name, value});
    rt::WebAnswer answer;
    co_await Common::Util::AskServer(request, &answer);
    if (answer.IsOk()) asked.onOk(answer.body);
}

void RegisterNet() {
    rt::Register<PlayerSetting>("PlayerSetting");
    rt::Register<GameMsgListener>("GameMsgListener");
    PZ::Utils::SendCampRequestsWith(
        [](PZ::Utils::CampRequest request) { rt::StartRoutine(AskAboutCamps(std::move(request))); });
}
