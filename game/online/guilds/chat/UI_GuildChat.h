#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/net/link/GameMsgListener.h"
#include "game/ui/controls/ISwitchedPanel.h"
#include "runtime/scene/Template.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/ScrollView.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

class StringID;
class UI_RequestEnergy;
namespace Srv {
class ChatRequestEnergy;
class ChatText;
}   // namespace Srv

/// The guild's feed: texts and requests for energy. It is fetched once a login and then grows by pushes, also
/// while another panel is shown. What muted and former members have said gets no row.
class UI_GuildChat : public rt::Component, public ISwitchedPanel, public IReceiveGameMessage {
public:
    static void Describe(rt::Fields<UI_GuildChat>& saved);

    void OnSwitchOn() override;
    void ReceiveGameMessage(const Common::GameMessage& message) override;

private:
    void Created() override;
    void Enabled() override;
    void Update() override;
    static rt::Routine AskWhoIsOnline();
    rt::Routine ScrollToBottom();
    static void OnChat();
    static void OnRequestEnergy();
    void ShowGuild();

    void Refresh();
    rt::Object* AddChatItem(const Srv::ChatText& text);
    rt::Object* AddNews(const Srv::ChatText& text);
    void AddRequestEnergy(const Srv::ChatRequestEnergy& request);
    rt::Object& AddRow(const std::string& path);
    UI_RequestEnergy* RequestRowOf(int playerId) const;
    void DestroyAllContent();
    void PayForHelp(int helpedId);

    rt::Ref<rt::Button> chatBtn, requestEnergyBtn;
    rt::Ref<rt::Object> content, noMessages;
    rt::Ref<rt::ScrollView> scrollRect;
    rt::Ref<rt::UiImage> guildFlag;
    rt::Ref<rt::UiText> guildName, onlineCount;
    rt::Ref<rt::Object> medal, aniTargetMedal;
    rt::Ref<rt::Object> requestEnergyPanel, requestEnergyShowTimePanel;
    rt::Ref<StringID> remainRequestTimeTex;
    std::string mychatItemPath = "Assets/GameData/UI/Windows/Guild/MyChatTextItem";
    std::string oppchatItemPath = "Assets/GameData/UI/Windows/Guild/OppChatTextItem";
    std::string newsPath = "Assets/GameData/UI/Windows/Guild/GuildNews";
    std::string asksPath = "Assets/GameData/UI/Windows/Guild/GuildAsks";
    std::string requestEnergyPath = "Assets/GameData/UI/Windows/Guild/RequestEnergy";

    std::map<std::string, std::shared_ptr<rt::Template>> origins;   // by path
    std::vector<rt::Ref<UI_RequestEnergy>> allRequestEnergy;
    std::map<int, rt::Ref<rt::Object>> textRows;   // by arrival; none for what is not shown
    bool haveQueryRecent = false;
    int membersOnline = 0;
    int shownMinutes = -1;   // of the wait
};
