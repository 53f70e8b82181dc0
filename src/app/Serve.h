#pragma once

#include "app/Options.h"

/// Not a game, but the server of many, until somebody stops it. Answers the program's exit code.
int Serve(const Options& options);
