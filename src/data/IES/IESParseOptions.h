// The treatment of a table, row or property that is read a second time.
#pragma once

#include <cstdint>

namespace IES {

struct IESParseOptions {
  enum class ResolveAction : int32_t {
    Merge,         // into the one that is there
    MergeIfExist,  // the same, but what is new is dropped
    Ignore,        // report it and keep the one that is there
    Replace
  };

  ResolveAction TableResolver = ResolveAction::Ignore;
  ResolveAction ClassResolver = ResolveAction::Ignore;
  ResolveAction PropertyResolver = ResolveAction::Ignore;
};

}  // namespace IES
