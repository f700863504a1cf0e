/*
 * Reaches the engine and the client through the parent object; a component without a parent has no
 * engine and counts its client as gone.
 */
#include "zone/Objects/FOComponent.h"

#include "zone/Contracts/RepresentData.h"
#include "zone/Engine/Client.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components {

Ptr<GameEngine> FOComponent::GetEngine() const { return parent_ ? parent_->GetEngine() : nullptr; }

bool FOComponent::ClientDisposed() const {
  const auto client = parent_ ? parent_->Client() : nullptr;
  return !client || !client->IsConnected();
}

void FOComponent::Dispose() {
  // Listeners of Disposed meet a component that has already cleaned up.
  OnDispose();
  Disposed(this);
}

Seq<RepresentData> FOComponent::DataList() { return empty; }

}  // namespace ZoneServerLib::Components
