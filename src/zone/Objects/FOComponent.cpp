#include "zone/Objects/FOComponent.h"

#include "zone/Engine/Client.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components {

Ptr<GameEngine> FOComponent::GetEngine() const { return parent_ ? parent_->GetEngine() : nullptr; }

bool FOComponent::ClientDisposed() const {
  const auto client = parent_ ? parent_->Client() : nullptr;
  return !client || !client->IsConnected();
}

void FOComponent::Dispose() {
  OnDispose();
  Disposed(this);
}

Ptr<IFieldObject> FOComponent::ParentView() { return parent_; }

}  // namespace ZoneServerLib::Components
