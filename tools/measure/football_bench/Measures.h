#pragma once

/// Each prints a table of what good football is, against its targets. `number`: repetitions for each value.
void PrintKeepers(int number);
void PrintKicks(int number);
void PrintPasses(int number);
void PrintDuels(int number);
void PrintPenalties(int number);
void PrintBalance(int number);
void PrintShipped(int number);
void PrintSpeed(int number);
