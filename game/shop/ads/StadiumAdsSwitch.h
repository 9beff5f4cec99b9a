#pragma once

#include <map>
#include <string>

#include "runtime/scene/Component.h"
#include "runtime/services/Script.h"

/// Starts the service that fills the stadium's boards, tells it the camera and reports its earnings. All of
/// it rests while `AdStadiumPlan` is 0. There is one, from its first use on.
class StadiumAdsSwitch : public rt::Component {
public:
    static StadiumAdsSwitch& Instance();

    void EnableStadiumAds();
    void UpdateCameraRef(const rt::Object* camera);   // none: the main one

    // The boards follow none of these.
    void SetGDPRConsent(bool /*accept*/) {}
    void ShowAdBoardInfo(bool /*ingame*/, bool /*forceEnable*/) {}
    void SetMenuMode(bool /*enabled*/) {}

    bool ShowAdInfo = false;   // for developers
    bool AdLoaded = false;     // some board has had an advert in this run

private:
    void Created() override;
    void OnEvent(const rt::ServiceAnswer& event);
    void Earn(const std::string& currency, double revenue);

    bool inited = false;
    std::string toldCamera;
    std::map<std::string, double> _earnedDict;   // by currency; not yet reported
};
