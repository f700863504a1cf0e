#include "zone/Combat/FocCollider.h"

namespace ZoneServerLib::Components::Basic {

float FocCollider::Height() { return {}; }
bool FocCollider::CollideHostileOnly() { return {}; }
void FocCollider::CollideHostileOnly(bool value) {}
bool FocCollider::Passive() { return {}; }
void FocCollider::Passive(bool value) {}
bool FocCollider::ResponseEnabled() { return {}; }
void FocCollider::ResponseEnabled(bool value) {}
bool FocCollider::IsReversal() { return {}; }
Vec2 FocCollider::Position() { return {}; }
float FocCollider::Radius() { return {}; }
float FocCollider::Width() { return {}; }
Str FocCollider::Type() { return {}; }
CollisionData FocCollider::Test(Ptr<ICollider> other, bool reversal) { return {}; }
void FocCollider::OnAdded() {}
void FocCollider::OnRemoved() {}

}  // namespace ZoneServerLib::Components::Basic
