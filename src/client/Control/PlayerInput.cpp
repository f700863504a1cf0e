#include "client/Control/PlayerInput.h"

#include "client/World/FieldObject.h"

namespace ClientLib {

Util::Vec2 LookDir(const Client& client) { return client.Player ? client.Player->LookDir() : Util::Vec2(); }
void LookDir(Client& client, Util::Vec2 value) {
  if (client.Player) client.Player->LookDir(value);
}

}  // namespace ClientLib
