// The base of all components of field objects. A component belongs to its
// object, which calls it in the order in which the components were added.
#pragma once

#include <type_traits>

#include "base/Event.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Components {

class FOComponent {
 public:
  // Raised when the component is disposed of.
  base::Event<FOComponent*> Disposed;

  FOComponent() = default;
  FOComponent(const FOComponent&) = delete;
  virtual ~FOComponent() = default;

  // Null before OnAdded and after OnDispose.
  Ptr<FieldObject> Parent() const { return parent_; }
  Ptr<GameEngine> GetEngine() const;
  // Whether the player has gone, or there never was one. Later answers of the service are then dropped.
  bool ClientDisposed() const;
  void HandleMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) { OnReceiveMsg(sender, msgId, msgBody); }
  void Dispose();

  // Times are in seconds. An object calls the first three only on classes that override them.
  virtual void OnUpdate(double elapsedTime) {}
  virtual void OnLateUpdate(double elapsedTime) {}
  virtual void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}
  virtual void OnAdded() {}
  virtual void OnRemoved() {}
  virtual void OnDispose() {}
  virtual void OnChangedParentScript() {}
  // Called when the player's client has been sent everything for its entry into the world.
  virtual void OnEnterWorld() {}
  // The component's data for inspection tools.
  virtual Seq<RepresentData> DataList();

 private:
  friend FieldObject;

  FieldObject* parent_ = nullptr;
};

// Which of these functions a class overrides.
struct Hooks {
  bool update, lateUpdate, receive;

  template <class T>
  static constexpr Hooks Of() {
    return {!std::is_same_v<decltype(&T::OnUpdate), decltype(&FOComponent::OnUpdate)>,
            !std::is_same_v<decltype(&T::OnLateUpdate), decltype(&FOComponent::OnLateUpdate)>,
            !std::is_same_v<decltype(&T::OnReceiveMsg), decltype(&FOComponent::OnReceiveMsg)>};
  }
};

}  // namespace ZoneServerLib::Components
