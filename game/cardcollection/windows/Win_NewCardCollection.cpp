/*
 * Fills an announcement window whose description depends on the word it is opened with; either
 * button just closes it.
 */
#include "game/cardcollection/windows/Win_NewCardCollection.h"

#include "game/cardcollection/views/CardLook.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"

void Win_NewCardCollection::Describe(rt::Fields<Win_NewCardCollection>& saved) {
    saved("closeBtn", &Win_NewCardCollection::closeBtn);
    saved("playBtn", &Win_NewCardCollection::playBtn);
    saved("title", &Win_NewCardCollection::title);
    saved("desc", &Win_NewCardCollection::desc);
}

void Win_NewCardCollection::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(closeBtn);
    CloseOnClick(playBtn);
    title->SetString(CardLook::ThemedId("_collection"));
    // The word ends the text id: "restart" gives "_collection_restart", so a new word from an
    // opener needs a text too.
    desc->SetString(CardLook::ThemedId("_collection_" + ParameterAs<std::string>(parameter)));
}
