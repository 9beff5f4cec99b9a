/*
 * Asks the phone's service for the rating form and only logs the answer. Any result other than
 * "refused" or "failed" is logged as no error, also one unknown here.
 */
#include "game/ui/dialogs/IngameReviewManager.h"

#include "runtime/core/Log.h"
#include "runtime/services/Phone.h"

void IngameReviewManager::LaunchIngameRewiew() {
    rt::Review::Ask([](const rt::ServiceAnswer& answer) {
        if (answer.result == "refused")
            rt::Log::Info("IngameReviewManager requestFlowOperation.Error :{0}", answer.Text("text"));
        else if (answer.result == "failed")
            rt::Log::Info("IngameReviewManager launchFlowOperation.Error :{0}", answer.Text("text"));
        else
            rt::Log::Info("IngameReviewManager Error :NoError");
    });
}
