/*
 * Passes questions about consent and age to the service script and turns its words into values; no
 * state is kept here, so what the script says next is what the caller gets.
 */
#include "runtime/services/Consent.h"

namespace rt {

// A word that is not listed, or no answer, counts as Unknown and not as consent.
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
void Consent::ShowOptions(ServiceReply reply) {
    ServiceScript::Ask("consent.options", {}, std::move(reply));
}
void Consent::Forget() {
    ServiceScript::Ask("consent.forget", {});
}
bool Consent::AllowsPurposes() {
    return ServiceScript::AskNow("consent.purposes").result == "allowed";
}

ServiceAnswer AgeSignals::Query(std::string_view address) {
    return ServiceScript::AskNow("age.ask", address);
}

}   // namespace rt
