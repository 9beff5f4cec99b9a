#pragma once

#include "tools/contentc/frame/Check.h"

namespace content {

// What is won can be shown.

void ChestsPayLooksThatExist(Check& check);
void CardsHaveNameAndPicture(Check& check);
void EventsPayTheirItems(Check& check);
void DuelRanksCanBeLeft(Check& check);
void BadgesHavePictures(Check& check);

}   // namespace content
