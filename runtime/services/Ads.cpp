#include "runtime/services/Ads.h"

namespace rt {

namespace {

std::string OperationOf(Ads::Format format, const char* what) {
    constexpr const char* names[] = {"rewarded", "interstitial", "banner", "appopen"};
    return std::string("ads.") + names[static_cast<int>(format)] + "." + what;
}

}   // namespace

void Ads::Start(ServiceReply reply) {
    ServiceScript::Ask("ads.start", {}, std::move(reply));
}
void Ads::Load(Format format, std::string_view unit, ServiceReply reply) {
    ServiceScript::Ask(OperationOf(format, "load"), unit, std::move(reply));
}
bool Ads::CanShow(Format format, std::string_view unit) {
    return ServiceScript::AskNow(OperationOf(format, "can-show"), unit).result == "yes";
}
void Ads::Show(Format format, std::string_view unit, ServiceReply reply) {
    ServiceScript::Ask(OperationOf(format, "show"), unit, std::move(reply));
}
void Ads::Destroy(Format format, std::string_view unit) {
    ServiceScript::Ask(OperationOf(format, "destroy"), unit);
}

void StadiumAds::Fill(std::string_view board, ServiceReply reply) {
    ServiceScript::Ask("stadium-ads.fill", board, std::move(reply));
}
void StadiumAds::Release(std::string_view board) {
    ServiceScript::Ask("stadium-ads.release", board);
}

}   // namespace rt
