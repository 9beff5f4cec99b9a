#pragma once

namespace textswithnames {

/// Prints each text of the career that takes a name, in the game's language, as it reads with a club, with a
/// country, with one in the plural and with one that begins with a vowel; a hero's with one of his, until
/// match 8 without any.
void Print();

}   // namespace textswithnames
