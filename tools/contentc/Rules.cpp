#include "tools/contentc/frame/Check.h"
#include "tools/contentc/tables/TableRules.h"

namespace content {

const std::vector<Rule>& Rules() {
    static const std::vector<Rule> rules = TableRules();
    return rules;
}

}   // namespace content
