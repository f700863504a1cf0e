// The publisher's library on phones, whose operations are called by name. It answers on threads of its own; here answers come between
// frames, in the order in which they were given.
//
//   WYQA::Call("getUserInfo", WYQA::Answers<WYQA::UserInfoResult>([](const WYQA::UserInfoResult& answer) { ... }));
//
// Elsewhere nothing happens, and what is asked for is empty.
#pragma once

#include <string>

#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Json.h"
#include "base/Seq.h"
#include "engine/Application.h"
#include "engine/Device/Platform.h"
#include "engine/MainThread.h"

inline bool IsPhone() { return engine::Application::Platform == engine::Application::PlatformKind::Phone; }
inline bool IsIPhone = false;  // set by the program's start

namespace WYQA {

using engine::PlatformObject, engine::PlatformValue;

enum ErrorCode : int32_t {
  Success = 0,
  Maintenance = -9,  // or the game doesn't run in the country
  UsedElsewhere = 1202,
  Withdrawing = 1301,
  LoginCancelled = 10006,
  PromotionEmpty = 95001,
  Cancelled = 99999
};
enum LoginType : int32_t { NotLogined = -1, ZQXJapan = 9, FaceBook = 101, Twitter = 102, GooglePlus = 103, Apple = 110, Guest = 9999 };
ENUM(WYQLocale, int32_t, ETC, JA_JP = 8, KO_KR, TH_TH = 26, EN_US = 114);
ENUM(WYQCountry, int32_t, None, Korea = 410);

struct ZQXPResult {
  int32_t errorCode{};
  Str errorText = "", errorDetail = "";
  int32_t requestTag{};
  FIELDS(errorCode, errorText, errorDetail, requestTag)
};

// What the phone shows now; none elsewhere.
PlatformValue Activity();
// With that, for what shows something.
enum class Needs : uint8_t { Nothing, Activity };
PlatformValue Call(const char* operation, Needs needs, PlatformObject::Values values);
template <class... Values>
PlatformValue Call(const char* operation, const Values&... values) {
  return Call(operation, Needs::Nothing, PlatformObject::Values{PlatformValue(values)...});
}
template <class... Values>
PlatformValue Show(const char* operation, const Values&... values) {
  return Call(operation, Needs::Activity, PlatformObject::Values{PlatformValue(values)...});
}

// What the library calls back, by the names of its listeners' operations ("onResult", "onClick", "onFail", "onDismiss", "onExit"). It hands
// over a JSON text.
using Heard = Func<void(std::string_view operation, const std::string& json)>;
Ref<PlatformObject> Listener(Heard heard);
template <class Result>
Ref<PlatformObject> Answers(Func<void(const Result&)> then) {
  return Listener([then](std::string_view, const std::string& json) {
    Result result;
    Json::Decode(json, result);
    if (then) then(result);
  });
}

}  // namespace WYQA
