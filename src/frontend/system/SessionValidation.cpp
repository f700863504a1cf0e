#include "frontend/system/SessionValidation.h"

#include <iterator>

#include "client/Session/Client.h"
#include "client/Web/WaitQueue.h"
#include "engine/Application.h"
#include "foundation/Logger/Log.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Popups.h"
#include "frontend/kit/Text.h"
#include "frontend/kit/Wait.h"
#include "frontend/publisher/Lumo.h"
#include "wire/Packet/PacketList.h"

using WebGameService::Contracts::WYQAValidation;

namespace {

constexpr char kLog[] = "WYQAValidate";
constexpr float kPauses[]{1, 1, 2, 3, 5, 8, 10};  // in seconds, before each further try
constexpr int32_t kTries = std::size(kPauses);

// A check with all its tries. Its calls hold it until it is settled.
struct Validation : Counted {
  Ref<ServiceCommon::WYQAccountInfo> Account;
  const Promise<> Result;
  int32_t InfoTries = 0, Tries = 0;

  void Next() {
    const Ref<Validation> self(this);
    if (Lumo().Status == LumoServerStatus::Maintenance) return Refuse("The publisher's service is being maintained.");
    if (Lumo().RequireGetUserInfo) {
      LumoGetUserInfo().Finally([self] { self->Pause(TextId(2092), self->InfoTries); }).Catch([] {});
      return;
    }
    InfoTries = 0;
    client()
        .WaitQueue->WebReqWyqaValidation(Account, EnumName(engine::Application::Platform))
        .Finally([] { Lumo().RequireGetUserInfo = true; })
        .Then([self](const WYQAValidation::Response& answer) { self->Judge(answer); },
              [self](const std::exception& error) {
                Logger::Log::Error(kLog, "{0}", error.what());
                self->Pause(TextId(2117), self->Tries);
              });
  }

  void Judge(const WYQAValidation::Response& answer) {
    using enum WYQAValidation::Response::ErrorCode;
    switch (answer.Error) {
      case None:
        if (answer.PacketVersion == Packet::PacketList::PacketHashCode) return Result.Resolve();
        client().OnFailedPacketVersion(true);
        return Refuse("The world speaks another version of the protocol.");
      case AppVersionError:
        Confirm(Text(2114));
        return Refuse("The game has to be installed anew.");
      case WyqTokenError:
      case WyqTokenRequestFail:
      case WyqTokenResponseException:
        Confirm(Format("{0}\n(error code: {1})", Text(2115), static_cast<int32_t>(answer.Error)));
        return Refuse("The account's token isn't valid.");
      default:
        Logger::Log::Warn(kLog, "WebReqWyqaValidation response.Error == {0}", EnumName(answer.Error));
        Pause(TextId(2117), Tries);
    }
  }

  void Pause(int32_t text, int32_t& tries) {
    if (tries >= kTries) {
      Confirm(Text(2118));
      return Refuse("There were too many tries.");
    }
    Popups::Current().WaitAnew({.Text = Format("{0}({1}/{2})", Text(text), tries + 1, kTries), .Seconds = 30, .IsClear = true});
    WaitFor(kPauses[tries++]).Then([self = Ref<Validation>(this)] { self->Next(); });
  }
  void Refuse(const char* why) { Result.Reject(Error(why)); }
};

}  // namespace

Promise<> WYQAValidate(const Ref<ServiceCommon::WYQAccountInfo>& account) {
  const auto check = Ref<Validation>::New();
  check->Account = account;
  check->Next();
  return check->Result;
}
