#include "frontend/actors/ActorResourceManager.h"

namespace ActorResourceManager {

void ReserveRoot(const Str&) {}
void ReserveController(const Str&) {}
void ReservePart(const Str&) {}
void ReserveAttachment(const Str&) {}
bool IsReserveLoading() { return false; }
void Clear(int32_t) {}
void RemoveUnusedAssets() {}

}  // namespace ActorResourceManager
