#include "frontend/publisher/Lumo.h"

#include "base/Promise.h"

LumoState& Lumo() {
  static LumoState state;
  return state;
}

void EnterLumo(Func<void()>) {}
void InitLumoInfo() {}
Promise<> LumoGetUserInfo() {
  Lumo().RequireGetUserInfo = false;
  return Promise<>::Resolved();
}
void LumoSelectLogin(LumoMessage) {}
void LumoConnectAccount(const Str&, LumoMessage) {}
void LumoLogout(Func<void()>) {}
void LumoUnregister(LumoMessage) {}
void RecoverUser(LumoMessage) {}
