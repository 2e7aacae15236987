#include "game/features/filmeditor/CinemaTimeline.h"
