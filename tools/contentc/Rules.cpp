#include "tools/contentc/frame/Check.h"

namespace content {

const std::vector<Rule>& Rules() {
    static const std::vector<Rule> rules = {};
    return rules;
}

}   // namespace content
