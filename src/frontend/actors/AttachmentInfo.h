// A thing or an effect that hangs on a bone.
#pragma once

#include "base/Str.h"
#include "engine/Math.h"

struct AttachmentInfo {
  Str modelName = "", parentName = "", className = "";
  engine::Vector3 pos, rot, scl{1, 1, 1};  // in degrees
  bool fixRotation = false;                // an effect that doesn't turn with its bone

  bool IsEmpty() const { return modelName.empty(); }
  bool IsEqual(const AttachmentInfo& other) const;
};
