#pragma once

#include <string>
#include <string_view>

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"

/// Every message of the accounts and the play-time limits. Its parameter is "words", "words|kind" or
/// "words|kind|switch"; the kind decides what the buttons do. The texts are those of the one country that
/// asks for them.
class Win_Tips : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_Tips>& saved);

    void OnOpen(const std::any& parameter) override;

    static void Open(std::string tip);
    /// Closes all windows, then the transfer if one is due, else the menu.
    static void EnterGame();
    /// It holds one of the words of "shielding_words.txt".
    static bool IsUnlegal(std::string_view text);   // sic

    static constexpr const char* Unlegal = "内容含有敏感词汇，请重新输入。";
    static constexpr const char* TimeUp = "今日游戏时长已耗尽，明天将会恢复，请好好休息吧。|timeup";
    static constexpr const char* TimeLimit =
        "根据国家相关规定，每日22：00至次日8：00未成年人不可登录游戏。|timeup";
    static constexpr const char* GuestTimeUp =
        "您的游戏时间已经达到1小时，您将无法再使用游客身份登陆游戏。|gtimeup";
    static constexpr const char* GuestPurchase = "根据国家相关规定，游客模式下用户不可进行充值和付费消费。";
    static constexpr const char* EightPurchase = "根据国家相关规定，不可向8岁以下的玩家提供付费服务。";
    static constexpr const char* SixteenPurchase =
        "根据国家相关规定，8~16岁的玩家单次付费不可大于50元。\n\n当月剩余可付费金额：{0}元";
    static constexpr const char* SixteenTotal =
        "根据国家相关规定，8~16岁的玩家月累计付费不可大于200元。\n\n当月剩余可付费金额：{0}元";
    static constexpr const char* EighteenPurchase =
        "根据国家相关规定，16岁以上的未成年玩家月累计付费不可大于400元。\n\n当月剩余可付费金额：{0}元";
    static constexpr const char* DailyLimit =
        "尊敬的玩家您好，根据国家相关规定，未成年玩家每日游戏时间不得超过1.5小时。\n\n剩余时间：{0}小时{1}"
        "分钟|child";
    static constexpr const char* Verify =
        "当前账号尚未实名认证，请进行实名认证。\n\n游客模式剩余时间：{0}分钟|name";
    static constexpr const char* Restart = "登陆成功，请重启游戏。|restart";
    static constexpr const char* Guest =
        "游客身份登陆进入游戏只能试玩1小时，且游戏记录无法保存，游戏内无法进行充值与消费，您确认使用游客身份"
        "进入游戏吗？|guest";
    static constexpr const char* Tenmin = "您好，当前剩余游戏时间已不足10分钟。\n\n剩余时间：0小时9分钟";
    static constexpr const char* Purchase = "游戏尚未正式上线，未开通充值付费。";
    static constexpr const char* EightVerify =
        "系统识别到您的真实信息显示您未满8岁，您将在每日22时至次日8时不可登入游戏，法定节假日每日累计不得超过"
        "3小时，其他时间每日累计不得超过1.5小时，且在游戏中不可充值。\n\n您确定进入游戏吗？|nameconfirm";
    static constexpr const char* SixteenVerify =
        "系统识别到您的真实信息显示您未满16岁，您将在每日22时至次日8时不可登入游戏，法定节假日每日累计不得超"
        "过3小时，其他时间每日累计不得超过1."
        "5小时，且在游戏中单次充值不得超过50元人民币，每月充值金额累计不得超过200元人民币。\n\n您确定进入游戏"
        "吗？|nameconfirm";
    static constexpr const char* EighteenVerify =
        "系统识别到您的真实信息显示您未满18岁，您将在每日22时至次日8时不可登入游戏，法定节假日每日累计不得超"
        "过3小时，其他时间每日累计不得超过1."
        "5小时，且在游戏中单次充值不得超过100元人民币，每月充值金额累计不得超过400元人民币。\n\n您确定进入游"
        "戏吗？|nameconfirm";
    static constexpr const char* GloryJourney = "欢迎来到荣耀征程界面，此界面为玩家的生涯纪录展示。|GJ";

private:
    void SetUp(std::string_view kind, bool entersGame);
    void OfferOtherWay(const char* windowId, const char* label);

    rt::Ref<rt::Button> confirmBtn, closeBtn;
    rt::Ref<rt::Object> root;   // of the next two
    rt::Ref<rt::Button> variableBtn1, variableBtn2;
    rt::Ref<rt::UiText> notice;
};
