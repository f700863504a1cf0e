#include "frontend/publisher/Lumo.h"

LumoState& Lumo() {
  static LumoState state;
  return state;
}

void EnterLumo(Func<void()>) {}
void InitLumoInfo() {}
void LumoSelectLogin(LumoMessage) {}
void LumoConnectAccount(const Str&, LumoMessage) {}
void LumoLogout(Func<void()>) {}
void LumoUnregister(LumoMessage) {}
void RecoverUser(LumoMessage) {}
