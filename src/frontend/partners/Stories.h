// Where partners come from: a page to read, and the films of some fellows.
#pragma once

#include "base/Str.h"
#include "data/IES/Fwd.h"

// The page of a fellow or a kupole, over the screen of partners.
void OpenStoryBoard(Ptr<IES::IESClass> partner);
// Between two curtains. The back key doesn't end it.
void ShowStoryVideo(const Str& video);
