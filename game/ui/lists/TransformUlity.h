#pragma once

#include <vector>

#include "runtime/scene/Object.h"

namespace TransformUlity {   // sic

/// The rows of a short list: copies `initTemplate` until `content` has so many, shows that many and hides the
/// rest. A template that lies in `content` itself is no row.
template <class T>
std::vector<T*> EnsureChildCount(rt::Object& content, const rt::Object& initTemplate, int count) {
    const int templates = initTemplate.Parent() == &content;
    while (content.ChildCount() < count + templates) initTemplate.Copy(content);
    std::vector<T*> rows;
    for (int place = 0; place < content.ChildCount(); ++place) {
        rt::Object& row = content.Child(place);
        const bool isUsed = &row != &initTemplate && std::ssize(rows) < count;
        row.SetActive(isUsed);
        if (isUsed) rows.push_back(row.Get<T>());
    }
    return rows;
}

}   // namespace TransformUlity
