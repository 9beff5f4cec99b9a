#include "game/ui/dialogs/IngameReviewManager.h"

#include <string>

#include "runtime/core/Log.h"
#include "runtime/services/Phone.h"

void IngameReviewManager::LaunchIngameRewiew() {
    rt::Review::Ask([](const rt::ServiceAnswer& answer) {
        const std::string error = answer.result == "failed" ? answer.Text("text") : "NoError";
        rt::Log::Info("IngameReviewManager {0}{1}",
                      answer.result == "failed" ? "launchFlowOperation.Error :" : "Error :", error);
    });
}
