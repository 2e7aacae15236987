#pragma once

/// Builds every scene and template once. Prints all faults and gives their number.
int CheckLayouts();
