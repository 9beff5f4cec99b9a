/*
 * Keeps the behaviour and saved fields of `StringID` and changes only how the label registers with
 * the loader.
 */
#pragma once

#include "game/ui/texts/StringID.h"
#include "runtime/scene/Fields.h"

/// The same for rich labels.
class StringIDTMP : public StringID {
public:
    static void Describe(rt::Fields<StringIDTMP>& saved) { saved.Inherit<StringID>(); }

private:
    void Register(bool isAlive) override;
};
