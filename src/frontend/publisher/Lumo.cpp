/*
 * Logs the player in and out of the publisher's account on phones and keeps the result in the one
 * LumoState that Lumo() hands out. Requests go to the publisher's kit through WYQA, and their
 * answers come back in callbacks that move Login, Status and User on. The ways to log in meet in
 * GetUserInfo, which alone fills in a new user. EnterLumo comes first, since it settles the locale
 * that GetUserInfo derives country and language from. Login is set to Connecting before most
 * requests, so the branches of an answer have to bring it to Connected or Disconnect.
 */
#include "frontend/publisher/Lumo.h"

#include "base/Promise.h"
#include "base/Text.h"
#include "client/Session/Globals.h"
#include "engine/Device/Device.h"
#include "foundation/Logger/Log.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/publisher/Publisher.h"
#include "frontend/publisher/Sdk.h"
#include "frontend/shell/GameManager.h"
#include "frontend/shell/ProjectEnvironments.h"

namespace Log = Logger::Log;
using WYQA::ZQXPResult;
using enum LumoServerStatus;
using enum LumoLoginConnectState;

namespace {

constexpr char kLogger[] = "Publisher";

// The shape of the answer to "getUserInfo". The order of the fields in Set counts, because
// GetUserInfo unpacks them by position.
struct UserInfoResult : ZQXPResult {
  struct Member {
    int32_t memType{};
    Str subID = "", pictureUrl = "", name = "";
    FIELDS(memType, subID, pictureUrl, name)
  };
  struct Corvane {
    int64_t CorvaneSN{};
    FIELDS(CorvaneSN)
  };
  struct Platform {
    int64_t memberSN{};
    Str userId = "";
    FIELDS(memberSN, userId)
  };
  struct Set {
    int64_t wyqsn{};
    Str wyqToken = "", wyqaCode = "";
    Member wyqsnUserInfo;
    Corvane corvaneUserInfo;
    Platform platformUserInfo;
    FIELDS(wyqsn, wyqToken, wyqaCode, wyqsnUserInfo, corvaneUserInfo, platformUserInfo)
  } result;
  FIELDS_OF(ZQXPResult, result)
};
struct LoginResult : ZQXPResult {
  struct Set {
    int32_t loginResultType{};
    FIELDS(loginResultType)
  } result;
  FIELDS_OF(ZQXPResult, result)
};

// Language, country and kind of login go with each other: they are changed here alone.

void LoginType(int32_t type) {
  LumoState& lumo = Lumo();
  // Listeners of OnLoginType hear of real changes only. LumoState starts with -1, so the first
  // known kind counts as one.
  if (lumo.LoginType == type) return;
  constexpr std::pair<int32_t, const char*> kNames[]{
      {WYQA::NotLogined, "NotLogined"}, {WYQA::ZQXJapan, "ZQXJapan"}, {WYQA::FaceBook, "FaceBook"}, {WYQA::Twitter, "Twitter"},
      {WYQA::GooglePlus, "GooglePlus"}, {WYQA::Apple, "Apple"},       {WYQA::Guest, "Guest"}};
  lumo.LoginType = type;
  lumo.IsGuest = type == WYQA::Guest;
  // A kind that isn't in kNames leaves the text empty instead of keeping the name of the kind
  // before.
  lumo.LoginTypeText = "";
  for (const auto& [known, name] : kNames)
    if (known == type) lumo.LoginTypeText = name;
  // Last, so that listeners find number, guest flag and text in agreement.
  lumo.OnLoginType();
}
void ReadLoginType() { LoginType(static_cast<int32_t>(WYQA::Call("getLoginType").Whole)); }
void Status(LumoServerStatus status) {
  // A server status other than Success also ends the login. Success leaves Login as it is, so a
  // request under way stays Connecting.
  if (status != Success) Lumo().Login = Disconnect;
  Lumo().Status = status;
}
void User(const Ref<LumoUserInfo>& user) {
  // Connected goes with a user, Disconnect with none. Without one the kit is asked for the kind of
  // login again; with one the caller must have read it already, as GetUserInfo does.
  Lumo().Login = user ? Connected : Disconnect;
  if (!user) ReadLoginType();
  Lumo().User = user;
}
void Fail(const ZQXPResult& answer) { Lumo().Error = answer.errorDetail, Lumo().ErrorCode = answer.errorCode; }
void Tell(const LumoMessage& message, const ZQXPResult& answer) {
  if (message) message(answer.errorCode, answer.errorText);
}

// The same code for two reasons: the country tells which.
void ShowClosed(const char* when, const ZQXPResult& answer) {
  // A country on the block list makes it RegionBlock, another one Maintenance. Status, banner and
  // log line follow the same choice.
  const auto country = static_cast<WYQA::WYQCountry>(WYQA::Call("getCountry").Whole);
  const bool isBlocked = ProjectEnvironments::IsRegionBlock(EnumName(country));
  Log::Error(kLogger, "{0} - {1} ({2}) {3}", when, isBlocked ? "Region Blocked" : "Maintenance", answer.errorCode, answer.errorText);
  Status(isBlocked ? RegionBlock : Maintenance);
  isBlocked ? ShowRegionBlockedBanner() : ShowMaintenanceBanner();
  Lumo().LastMaintenanceCheckTime = DateTime::Now();
}

// Set by InitLumoInfo and read by GetUserInfo; Korean until then.
WYQA::WYQLocale locale = WYQA::WYQLocale::KO_KR;

void GetUserInfo(const LumoMessage& message = {}, const Func<void()>& then = {}) {
  LumoState& lumo = Lumo();
  // Returns before the answer is in. Callers that need the user must go on in then.
  lumo.Login = Connecting;
  // "KO_KR": web pages and the login know the first part as the country.
  const Str name = EnumName(locale);
  // A name without an underscore gives a single part; both codes then come from the device.
  const auto parts = Split(name, '_');
  lumo.CountryCode = parts.size() > 1 ? Str(parts[0]) : engine::Device::Region();
  lumo.LanguageCode = parts.size() > 1 ? Str(parts[1]) : engine::Device::Language();

  WYQA::Call("getUserInfo", WYQA::Answers<UserInfoResult>([message, then](const UserInfoResult& answer) {
               // Before the branches, because User doesn't read the kind of login when it is given
               // a user.
               ReadLoginType();
               if (answer.errorCode == WYQA::Success) {
                 const auto& [wyqsn, token, code, member, corvane, platform] = answer.result;
                 const auto user = Ref<LumoUserInfo>::New();
                 user->wyqsn = wyqsn, user->CorvaneSN = corvane.CorvaneSN;
                 user->wyqToken = token, user->wyqaCode = code;
                 user->memType = member.memType, user->name = member.name;
                 user->pictureUrl = member.pictureUrl, user->subID = member.subID;
                 user->platformUser = platform.userId, user->platformNumber = platform.memberSN;
                 User(user);
                 // The user is in place before the calls that follow, and Status turns to Success
                 // last: by then user and service id are filled in.
                 Lumo().ServiceId = WYQA::Call("getServiceId").Text;
                 PushInit();
                 GetAdvertisingId();
                 GetPushPolicy();
                 Lumo().RequireGetUserInfo = false;
                 Status(Success);
               } else if (const bool isCrash = WYQA::Call("isAuthCrashError", answer.errorCode).Whole;
                          !isCrash && answer.errorCode == WYQA::Maintenance) {
                 // Here message isn't called and Error stays as it was; the banner tells the
                 // player instead.
                 ShowClosed("GetUserInfo", answer);
               } else {
                 // An auth crash is looked for first, so a code that counts as one ends here even
                 // if it equals Maintenance.
                 Log::Error(kLogger, "LumoGetUserInfo fail : ({0}) {1}", answer.errorCode, answer.errorText);
                 Status(isCrash ? AuthCrash : NetworkError);
                 Fail(answer);
                 Tell(message, answer);
               }
               // Runs after failed answers too. LumoGetUserInfo relies on this to settle its
               // promise, so then has to check for itself whether there is a user.
               if (then) then();
             }));
}

// Settles an account that is in use elsewhere. Success loads the user; otherwise he is dropped and
// message gets the error.
void ResolveAlreadyLoginedUser(const LumoMessage& message) {
  WYQA::Show("resolveAlreadyLoginedUser", WYQA::Answers<LoginResult>([message](const LoginResult& answer) {
               if (answer.errorCode == WYQA::Success) return GetUserInfo(message);
               User(nullptr);
               Tell(message, answer);
             }));
}

// The part that all logins have in common. True if the answer was taken care of.
bool TookCareOf(const LoginResult& answer, const LumoMessage& message) {
  // True means that a further request was started, not that the login worked: callers look at
  // errorCode to tell these apart. After false, the caller has to bring Login back from Connecting
  // itself.
  if (answer.errorCode == WYQA::Success) return GetUserInfo(message), true;
  Log::Error(kLogger, "Login fail : {0}", answer.errorDetail);
  if (answer.errorCode == WYQA::Withdrawing) return RecoverUser(message), true;
  if (answer.errorCode == WYQA::UsedElsewhere) return ResolveAlreadyLoginedUser(message), true;
  return false;
}

// One step goes to two receivers, each with its own spelling of the name.
void RegistrationStep(const char* step, const char* event) {
  FunnelLog(step);
  DrubekEventTracking(event);
}

}  // namespace

LumoState& Lumo() {
  static LumoState state;
  return state;
}

void InitLumoInfo() {
  if (!IsPhone()) return;
  using enum WYQA::WYQLocale;
  // The language saved on the device, or the project's default if none was saved.
  const Str language = ClientLib::Globals::Stowlet().GetStringByGlobal("Device_Language", ProjectEnvironments::DefaultLanguage);
  constexpr std::pair<const char*, WYQA::WYQLocale> kLocales[]{{"ko", KO_KR}, {"en", EN_US}, {"jp", JA_JP}, {"th", TH_TH}};
  // The kit's own locale holds unless the saved language is in kLocales. "th" sets both the kit
  // and locale to TH_TH; a language not listed changes neither.
  locale = static_cast<WYQA::WYQLocale>(WYQA::Call("getLocale").Whole);
  for (const auto& [name, known] : kLocales)
    if (language == name) WYQA::Call("setLocale", static_cast<int32_t>(locale = known));
  ReadLoginType();
}

// onSuccess runs only if entering succeeds, and then after the answer about the user. Elsewhere
// than on phones it isn't called.
void EnterLumo(Func<void()> onSuccess) {
  if (!IsPhone()) return;
  PushInit();
  InitLumoInfo();
  // After InitLumoInfo, so that the screens the kit shows on entering already have the chosen
  // locale.
  Lumo().Status = Waiting, Lumo().Login = Disconnect;
  WYQA::Show("enterLumo", WYQA::Answers<ZQXPResult>([onSuccess](const ZQXPResult& answer) {
               // Done for a success as well, so the error of an earlier try doesn't linger.
               Fail(answer);
               if (answer.errorCode == WYQA::Success) {
                 GetUserInfo({}, onSuccess);
               } else if (answer.errorCode == WYQA::Maintenance) {
                 ShowClosed("EnterLumo", answer);
                 // Must leave here: the Status(Success) at the end would overwrite what ShowClosed
                 // has just set.
                 return ReadLoginType();
               } else {
                 Log::Error(kLogger, "Lumo_OnLumoEnter fail ({0}) {1}", answer.errorCode, answer.errorText);
                 // After an auth crash the kit isn't asked for the kind of login.
                 if (!WYQA::Call("isAuthCrashError", answer.errorCode).Whole) ReadLoginType();
               }
               // Without a user, the login screen lets him choose how to log in.
               Status(Success);
             }));
}

Promise<> LumoGetUserInfo() {
  if (!IsPhone()) {
    Lumo().RequireGetUserInfo = false;
    return Promise<>::Resolved();
  }
  Promise<> promise;
  // The promise is settled by failed answers as well, so whoever waits for it has to look at
  // Status or User for the outcome.
  GetUserInfo({}, [promise]() mutable { promise.Resolve(); });
  return promise;
}

void LumoFastLogin() {
  if (!IsPhone()) return Log::Error(kLogger, "unknown platform");
  // Tries a guest login first. If that is refused for a reason TookCareOf doesn't handle, the kit
  // lets the player choose a login.
  WYQA::Show("login", static_cast<int32_t>(WYQA::Guest), WYQA::Answers<LoginResult>([](const LoginResult& answer) {
               // After a success GetUserInfo reads the kind of login itself; on the way to
               // recovery or resolving it is read here.
               if (TookCareOf(answer, {})) return answer.errorCode ? ReadLoginType() : void();
               WYQA::Show("login", WYQA::Answers<LoginResult>([](const LoginResult& chosen) {
                            if (TookCareOf(chosen, {})) return;
                            User(nullptr);
                            // Starts over with the guest login, and so goes round until an answer
                            // is taken care of.
                            LumoFastLogin();
                          }));
             }));
}

void LumoSelectLogin(LumoMessage message) {
  if (!IsPhone()) return;
  Lumo().Login = Connecting;
  RegistrationStep("Registration_Start", "11_Registration_Start");
  WYQA::Show("login", WYQA::Answers<LoginResult>([message](const LoginResult& answer) {
               if (TookCareOf(answer, message)) {
                 // Recovery or resolving is under way, so the registration isn't logged as
                 // complete.
                 if (answer.errorCode) return;
                 RegistrationStep("Agreement", "13_Agreement");
                 RegistrationStep("Registration_Complete", "12_Registration_Complete");
               } else if (answer.errorCode == WYQA::LoginCancelled && Lumo().LoginType != WYQA::NotLogined) {
                 GetUserInfo(message);  // an earlier login still stands
               } else {
                 // Takes Login back from Connecting to Disconnect.
                 User(nullptr);
               }
             }));
}

void LumoLogout(Func<void()> finish) {
  if (!IsPhone()) return;
  // With nobody logged in there is nothing to ask the kit and no restart; finish runs at once.
  if (!Lumo().User) return finish ? finish() : void();
  try {
    WYQA::Call("logout", WYQA::Answers<ZQXPResult>([finish](const ZQXPResult& answer) {
                 // The user is dropped and the game restarted whatever the answer says; an error
                 // is only kept for display or later reading.
                 User(nullptr);
                 GameManager::RestartGame();
                 Lumo().Error = answer.errorText, Lumo().ErrorCode = answer.errorCode;
                 if (finish) finish();
               }));
  } catch (const std::exception& error) {
    // The request itself threw, so the state is cleared by hand to the same end as in the
    // callback. finish isn't run on this path.
    Lumo().Login = Disconnect;
    ReadLoginType();
    Lumo().User = nullptr;
    GameManager::RestartGame();
    Log::Error(kLogger, "Lumo_Logout Failed! {0}", error.what());
  }
}

void LumoConnectAccount(const Str& type, LumoMessage message) {
  if (!IsPhone()) return;
  Lumo().Login = Connecting;
  // Asked anew, since the choice below depends on the kind of login that holds now.
  ReadLoginType();
  const int32_t before = Lumo().LoginType;
  // An account already tied to one of these networks can't be changed to another. Login goes back
  // to what the user implies, undoing the Connecting above.
  if (before == WYQA::FaceBook || before == WYQA::Twitter || before == WYQA::GooglePlus || before == WYQA::Apple) {
    Log::Warn(kLogger, "LoginTypeChange is not allowed.");
    Lumo().Login = Lumo().User ? Connected : Disconnect;
    return;
  }
  // Nothing to connect yet, so this becomes an ordinary login, which logs its own registration
  // start.
  if (before == WYQA::NotLogined) return LumoSelectLogin(message);

  RegistrationStep("Registration_Start", "11_Registration_Start");
  // Reads the kind of login again when it is called, so the log holds the one after the change.
  // Without a user it writes an empty id and 0.
  const auto log = [type](const Str& error) {
    ReadLoginType();
    const auto& user = Lumo().User;
    ZqxLog_User_AccountSync(type, Lumo().LoginType, user ? user->platformUser : "", user ? user->platformNumber : 0, error);
  };
  WYQA::Show("showAccountMenu", WYQA::Answers<LoginResult>([type, message, log](const LoginResult& answer) {
               if (answer.errorCode == WYQA::Success) {
                 // Logging waits for the user's answer, so that after a success it describes the
                 // refreshed account; the restart comes after the log.
                 GetUserInfo(message, [log] {
                   log({});
                   GameManager::RestartGame();
                 });
               } else if (answer.errorCode != WYQA::Cancelled) {
                 // Before User(nullptr), because log takes the account's ids from Lumo().User.
                 log(answer.errorText);
                 Tell(message, answer);
                 User(nullptr);
                 GameManager::RestartGame();
               } else if (type == "ingame") {
                 // Cancelled from within the game: the same user is set again, which turns
                 // Connecting back into Connected, or into Disconnect if there is none. The event
                 // is raised by hand because an unchanged kind wouldn't raise it.
                 User(Ref<LumoUserInfo>(Lumo().User));
                 Lumo().OnLoginType();
               } else {
                 Lumo().LoginType == WYQA::NotLogined ? User(nullptr) : GetUserInfo(message);
               }
             }));
}

void LumoUnregister(LumoMessage message) {
  if (!IsPhone()) return;
  Lumo().Login = Connecting;
  // The account's number is taken now, while the user is still there, and kept for the log after
  // the answer; 0 if there is none.
  WYQA::Call("unregisterService",
             WYQA::Answers<ZQXPResult>([message, member = Lumo().User ? Lumo().User->wyqsn : 0](const ZQXPResult& answer) {
               if (answer.errorCode != WYQA::Success) {
                 Lumo().Error = answer.errorText, Lumo().ErrorCode = answer.errorCode;
                 Tell(message, answer);
                 Lumo().Login = Disconnect;
                 return;
               }
               ZqxLog_User_Leave(member, "31");
               User(nullptr);
               GameManager::RestartGame();
             }));
}

void RecoverUser(LumoMessage message) {
  if (!IsPhone()) return;
  Lumo().Login = Connecting;
  WYQA::Show("recoverUser", WYQA::Answers<LoginResult>([message](const LoginResult& answer) {
               if (answer.errorCode == WYQA::UsedElsewhere) {
                 // Unlike ResolveAlreadyLoginedUser, this drops the user even after a success, so
                 // the player has to log in again.
                 WYQA::Show("resolveAlreadyLoginedUser", WYQA::Answers<LoginResult>([message](const LoginResult& resolved) {
                              Tell(message, resolved);
                              User(nullptr);
                            }));
               } else if (answer.errorCode != WYQA::Success) {
                 User(nullptr);
                 GameManager::RestartGame();
               } else {
                 // Logged only after the answer about the user, since the account's number comes
                 // with it; 0 if he couldn't be loaded.
                 GetUserInfo(message, [] { ZqxLog_User_Leave(Lumo().User ? Lumo().User->wyqsn : 0, "21"); });
               }
             }));
}
