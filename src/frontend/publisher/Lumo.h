// The player's account at the publisher, with which phones log in. Elsewhere he has none, and writes a name.
#pragma once

#include <optional>

#include "base/DateTime.h"
#include "base/Enum.h"
#include "base/Event.h"
#include "base/Func.h"
#include "base/Ref.h"
#include "base/Str.h"

namespace base {
template <class T>
class Promise;
}

ENUM(LumoServerStatus, int32_t, Waiting, Success, Maintenance, RegionBlock, AuthCrash, NetworkError);
ENUM(LumoLoginConnectState, int32_t, Disconnect, Connecting, Connected);

struct LumoUserInfo : Counted {
  int64_t wyqsn = 0, CorvaneSN = 0;  // of the account, of the member
  Str wyqToken, wyqaCode;
  int32_t memType = 0;
  Str name, pictureUrl, subID;
  Str platformUser;  // by which the other platform knows him
  int64_t platformNumber = 0;
};

struct LumoState {
  LumoServerStatus Status{};
  LumoLoginConnectState Login{};
  Ref<LumoUserInfo> User;  // none before the login
  int32_t LoginType = -1;  // none yet
  Str LoginTypeText, CountryCode, LanguageCode, ServiceId, AdvertisingId;
  bool IsGuest = false;
  bool RequireGetUserInfo = false;  // what is known of the user, his token among it, may be out of date
  Str Error = "";                   // of the last failure
  int32_t ErrorCode = 0;
  std::optional<base::DateTime> LastMaintenanceCheckTime;
  base::Event<> OnLoginType;
};
LumoState& Lumo();

// Called with the code and the text of an error.
using LumoMessage = Func<void(int32_t code, const Str& text)>;
void EnterLumo(Func<void()> onSuccess = {});
void InitLumoInfo();
// Asks for the user anew; settled once the answer is in.
base::Promise<void> LumoGetUserInfo();
void LumoFastLogin();  // as a guest
void LumoSelectLogin(LumoMessage message = {});
void LumoConnectAccount(const Str& type, LumoMessage message);
void LumoLogout(Func<void()> finish = {});
void LumoUnregister(LumoMessage message);
void RecoverUser(LumoMessage message);
