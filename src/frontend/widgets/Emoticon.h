// Chat texts that begin with a picture: "Smile:Hello".
#pragma once

#include "base/Str.h"
#include "data/IES/Fwd.h"
#include "frontend/kit/View.h"

struct Emoticon {
  Ptr<IES::IESClass> Row;  // null if the text is only that
  Str Text;
};
Emoticon ParseEmoticon(const Str& text);
// A player's words in a text that has marks: his own stay letters, and change no colours.
Str Literal(std::string_view words);

// The picture, among other parts of a balloon or a line.
struct UISlot_Emoticon final : Slot {
  Use<engine::Texture> texture;
  FIELDS(texture)

  // As large as its row says, also before it has come. Null: none is shown, which is 0 high.
  engine::Vector2 Show(Ptr<IES::IESClass> emoticon);
};
