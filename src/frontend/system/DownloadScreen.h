// The program's first screen: it brings the game's data up to date, and leads to the login.
#pragma once

#include "base/Str.h"

// Opens it, and begins, or begins anew.
void StartDownloadSequence();

// Where bundles were fetched from last, empty at first: it counts more than what the list of worlds says. A world with other bundles
// changes it.
Str LastAssetBundleServerBaseUrl();
void LastAssetBundleServerBaseUrl(const Str& address);
