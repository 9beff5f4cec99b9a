#pragma once

namespace rt {

/// What the outside world says when somebody plays. Tests change single lines.
inline constexpr const char* playScript = R"(
ads.start: ready
ads.rewarded.load: loaded worker
ads.rewarded.can-show: yes
ads.rewarded.show: opened worker; earned after 1 worker; closed after 1.2 worker
ads.rewarded.destroy: done
ads.interstitial.load: silence
ads.interstitial.can-show: yes
ads.interstitial.show: opened worker; closed after 1.2 worker
ads.interstitial.destroy: done
ads.banner.load: silence
ads.banner.show: done
ads.banner.hide: done
ads.banner.destroy: done
ads.appopen.load: silence
ads.appopen.can-show: no
ads.appopen.show: failed code=3 worker
ads.appopen.destroy: done
ads.inspector: closed
ads.id: failed worker
stadium-ads.start: silence
stadium-ads.camera: done

packs.fetch: done
packs.confirm: allowed after 1

billing.details: all price=0.00
billing.owned: done after 0.3
billing.pay: cancelled after 0.5
billing.consume: consumed

remote-config.bootstrap: available
remote-config.fetch: success

consent.status: not-required
consent.update: updated
consent.form: closed
consent.options: closed
consent.forget: done
consent.purposes: allowed
age.ask: unsupported

analytics.event: done
analytics.property: done
analytics.consent: done
analytics.id: known id=play after 0.2 worker
attribution.start: started
attribution.sharing: done
attribution.tracker: done
attribution.id: failed
attribution.event: done
attribution.revenue: done
social-events.start: done
social-events.ready: yes
social-events.event: done
social-events.purchase: done
video-events.start: started

phone.vibrate: done
phone.toast: done
phone.cut-out: known height=0
phone.open: done
phone.privacy: done
phone.terms: done
phone.mail: done
share.saved: done
share.picture: shared
recorder.available: local
recorder.start: local
recorder.stop: local
recorder.folder: done
recorder.video: done
recorder.share: shared
recorder.saved: done
recorder.failed: done
recorder.full: done
permission.has: no
permission.ask: denied
video.prepare: local
review.ask: done
login.state: local
login.sign-in: local after 0.3
login.sign-out: done
time.ask: system
place.ask: none
)";

/// Lines that go before those above when a person or the robot plays. Tests keep the plain answers.
inline constexpr const char* playSheets = R"(
ads.rewarded.show: sheet title=standin_video_title words=standin_video seconds=1.2; opened worker; earned after 1 worker; closed after 1.2 worker
ads.interstitial.show: sheet title=standin_advert_title words=standin_advert seconds=1.2; opened worker; closed after 1.2 worker
ads.banner.show: strip words=standin_advert
ads.banner.hide: strip
phone.open: sheet words=standin_page
phone.privacy: sheet title=privacy_policy words=standin_privacy
phone.terms: sheet title=terms_of_service words=standin_terms
phone.mail: sheet words=standin_mail
share.saved: sheet words=standin_shared
recorder.saved: sheet words=standin_filmed
recorder.failed: sheet words=standin_not_filmed
recorder.full: sheet words=standin_no_room
billing.pay: sheet title=standin_purchase_title words=standin_purchase yes=paid no=cancelled
)";

}   // namespace rt
