// Splits a command line into words and "quoted phrases"; \" is a quote that doesn't end one.
#pragma once

#include "base/Seq.h"
#include "base/Str.h"

namespace Util {

struct SimpleTokenizer {
  // The character right after a closing quote is dropped, whatever it is.
  Seq<Str> Tokenize(std::string_view line) const;
};

}  // namespace Util
