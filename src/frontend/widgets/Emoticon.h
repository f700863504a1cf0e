// Chat texts that begin with a picture: "Smile:Hello".
#pragma once

#include "base/Str.h"
#include "data/IES/Fwd.h"

struct Emoticon {
  Ptr<IES::IESClass> Row;  // null if the text is only that
  Str Text;
};
Emoticon ParseEmoticon(const Str& text);
