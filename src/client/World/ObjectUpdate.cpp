#include "client/World/ObjectUpdate.h"

#include "client/World/FieldObject.h"
#include "client/World/FieldObject_Client.h"
#include "foundation/Logger/Log.h"

namespace ClientLib {
namespace {

// One object's error ends its own step only. Objects may come and go meanwhile.
template <class Objects, class Step>
void ForEachGuarded(const Objects& objects, Step step) {
  for (const auto& [handle, object] : objects) {
    const auto held = object;
    try {
      step(*held);
    } catch (const std::exception& error) {
      Logger::Log::ErrorN("FieldObject", 100, "{0} - {1}", held->ToString(), error.what());
    }
  }
}

}  // namespace

void UpdateFieldObjects(Client& client, double elapsedTime) {
  ForEachGuarded(client.GetFieldObjectList(), [=](FieldObject& fo) { fo.Update(elapsedTime); });
}
void UpdateFieldObjects_Client(Client& client, double elapsedTime) {
  ForEachGuarded(client.GetClientFieldObjects(), [=](FieldObject_Client& fo) { fo.Update(elapsedTime); });
}
void PostUpdateFieldObjects(Client& client, double elapsedTime) {
  ForEachGuarded(client.GetFieldObjectList(), [=](FieldObject& fo) { fo.PostUpdate(elapsedTime); });
}

}  // namespace ClientLib
