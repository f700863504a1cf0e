/*
 * Compares two attachments, names and flag exactly, vectors with a small tolerance.
 */
#include "frontend/actors/AttachmentInfo.h"

bool AttachmentInfo::IsEqual(const AttachmentInfo& other) const {
  const auto isNear = [](engine::Vector3 a, engine::Vector3 b) {
    const engine::Vector3 way = a - b;
    // The squared distance, so points less than 0.00001 apart are equal.
    return way.x * way.x + way.y * way.y + way.z * way.z < 1e-10f;
  };
  return modelName == other.modelName && parentName == other.parentName && className == other.className &&
         fixRotation == other.fixRotation && isNear(pos, other.pos) && isNear(rot, other.rot) && isNear(scl, other.scl);
}
