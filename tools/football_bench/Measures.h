#pragma once

/// Each prints a table of what good football is, against its targets.
void PrintKeepers(int shots);
