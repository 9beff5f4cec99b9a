#include "runtime/services/Consent.h"

namespace rt {

Consent::Status Consent::Current() {
    const std::string status = ServiceScript::AskNow("consent.status").result;
    if (status == "not-required") return Status::NotRequired;
    if (status == "required") return Status::Required;
    if (status == "obtained") return Status::Obtained;
    return Status::Unknown;
}
void Consent::Update(ServiceReply reply) {
    ServiceScript::Ask("consent.update", {}, std::move(reply));
}
void Consent::ShowForm(ServiceReply reply) {
    ServiceScript::Ask("consent.form", {}, std::move(reply));
}
void Consent::Forget() {
    ServiceScript::Ask("consent.forget", {});
}
bool Consent::AllowsPurposes() {
    return ServiceScript::AskNow("consent.purposes").result == "allowed";
}

void AgeSignals::Ask(ServiceReply reply) {
    ServiceScript::Ask("age.ask", {}, std::move(reply));
}

}   // namespace rt
