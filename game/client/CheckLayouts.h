#pragma once

/// Builds every scene and template once, prints all errors and returns their number.
int CheckLayouts();
