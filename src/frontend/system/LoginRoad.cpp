#include "frontend/system/LoginRoad.h"

#include "client/Session/Client.h"
#include "client/Session/Exceptions.h"
#include "client/Session/ZoneConnections.h"
#include "client/Web/FamilyRequests.h"
#include "client/Web/WaitQueue.h"
#include "engine/Application.h"
#include "foundation/Logger/Log.h"
#include "foundation/Stowlet/DefinitionWord.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/publisher/Lumo.h"
#include "frontend/shell/GameManager.h"
#include "frontend/shell/ProjectEnvironments.h"
#include "frontend/shell/ServerList.h"
#include "frontend/shell/StoredToken.h"
#include "frontend/system/ErrorPopup.h"
#include "frontend/system/SessionValidation.h"
#include "frontend/system/ShownPopups.h"
#include "zone/Contracts/ILocalServer.h"

using namespace ClientLib;
using namespace ClientLib::Exceptions;
using namespace WebGameService::Contracts;
namespace Device = Stowlet::DefinitionWord::Device;

namespace {

constexpr float kPatience = 120;  // seconds, from each word of the queue on
constexpr char kOsVersion[] = "Linux";

Stowlet::Kv7InternalStorage& Settings() { return Globals::Stowlet(); }

// Thrown when the player was told already why the login failed.
struct Refusal : Error {
  Refusal() : Error("The login was refused.") {}
};

void ShowQueueError(const std::exception& error) {
  using enum ServiceCommon::StringNames::EWaitQueueState;
  Logger::Log::Error("Login", "WaitQProcess - {0}", error.what());
  if (const auto* failure = dynamic_cast<const WaitQRequestFailException*>(&error))
    Warn(TextOf(failure->State, {{InvalidTokenError, 1831},
                                 {InvalidWorldError, 1832},
                                 {InternalError, 2093},
                                 {NotFoundWorld, 1832},
                                 {NotServiceTime, 2016},
                                 {MaxQueue, 2094}}));
}

void ShowLoginError(const std::exception& error) {
  using enum AccountLoginResponse::ErrorCode;
  Logger::Log::Error("AccountLoginWithIdCoroutine", "{0}", error.what());
  const auto* failure = dynamic_cast<const AccountLoginException*>(&error);
  const auto code = failure ? failure->ErrorCode : InvalidAccessToken;
  if (code == InvalidAccessToken) StoredToken::Delete();
  if (!failure || code != InvalidAccessToken) Toast(TextOf(code, {{InvalidWyqToken, 1603}, {InvalidAppVersion, 1604}}, 1156));
  if (code != InvalidWyqToken) AskToRestart();
}

}  // namespace

void AskToRestart() { ReportError({.Message = Text(544), .Button = Text(445), .Press = GameManager::RestartGame}); }

LoginRoad::~LoginRoad() { Popups::Current().Uncover(cover_); }

void LoginRoad::Begin() {
  const auto world = FindRow("ServerList", who_.World);
  client().WaitQueue->InitWaitQueue(world ? world->GetStringOrDefault("WaitQueueService") : "", who_.World);
  cover_ = Popups::Current().Cover({.Text = Text(1602), .Seconds = kPatience, .IsLarge = true, .IsClear = true});
  Check()
      .Then(IfAlive([this] { return Wait(); }))
      .Then(IfAlive([this] { return Enter(); }))
      .Then(IfAlive([this] { return FindFamily(); }))
      .Catch(IfAlive([this] { Stop(End::Refused); }));
}

void LoginRoad::Stop(End end) {
  queue_ = {};
  Popups::Current().Uncover(std::exchange(cover_, -1));
  if (end == End::Refused) client().Exit("");
  onEnd_(end);
}

// Whether client and server have the same packets, and the publisher knows the player. Faults are told where they are found.
Promise<> LoginRoad::Check() {
  if (who_.Account) return WYQAValidate(who_.Account);
  return CheckPacketVersion(client(), false).Then(IfAlive([](bool isSame) {
    if (!isSame) throw Refusal();
  }));
}

// For the token with which one gets into an account, and the address of the web game service.
Promise<> LoginRoad::Wait() {
  if (who_.IsAgain) {
    // This machine's own service answers elsewhere each time.
    const auto world = FindRow("ServerList", who_.World);
    const auto& own = ServerList::Local;
    const bool isOwn = world && !own.Game.empty() && world->GetStringOrDefault("WaitQueueService") == own.WaitQueue;
    const Str address = isOwn ? own.Game : Settings().GetStringByGlobal(Device::GameServUrl, "");
    if (address.empty()) {
      Logger::Log::Error("Relogin", "Relogin Fail: Not found saved GameServerUrl");
      throw Refusal();
    }
    client().InitWebClient(address, who_.World);
    token_ = StoredToken::Load();
    return Promise<>::Resolved();
  }
  queue_ = client().OnWaitResp.Subscribe([this](const WaitQueueResp* answer) { ShowPlace(answer); });
  return client()
      .WaitQueue->DoWaitQueue(who_.World)
      .Then(IfAlive([this](const WaitQResult& result) {
              queue_ = {};
              token_ = result.token;
              client().InitWebClient(result.gameServerUrl, who_.World);
              Settings().Set(Device::GameServUrl, result.gameServerUrl);
            }),
            [](const std::exception& error) {
              ShowQueueError(error);
              throw Refusal();
            });
}

void LoginRoad::ShowPlace(const WaitQueueResp* answer) {
  using enum WaitQueue::EWaitQueueState;
  if (!answer || (answer->State != StartWait && answer->State != KeepWait)) return CloseQuestion();
  Popups::Current().WaitAnew({.Seconds = kPatience, .IsClear = true});
  Ask(Question{.Message = Format("{0}: {1}", Text(1833), answer->WaitQueueLength),
               .Buttons = {{Text(199), [this] { client().WaitQueue->CancelWaitQueue(); }}}});
}

Promise<> LoginRoad::Enter() {
  Toast(Text(1148));
  const Str language = Settings().GetStringByGlobal(Device::Language, ProjectEnvironments::DefaultLanguage);
  const Str system = EnumName(engine::Application::Platform);
  const auto send = [&] {
    if (!who_.Account && who_.IsAgain) return WebReqAccountReLogin(client(), who_.World, who_.Id, token_, language, kOsVersion, system);
    if (!who_.Account) return WebReqAccountLogin(client(), who_.World, who_.Id, token_, language, kOsVersion, system);
    const auto fill = [&](auto request) {
      request.WorldName = who_.World, request.Language = language, request.OsVersion = kOsVersion, request.OsType = system;
      request.WyqAccountInfo = who_.Account;
      request.AppVer = engine::Application::Version, request.MarketId = ProjectEnvironments::Market, request.Adid = Lumo().AdvertisingId;
      request.CorvaneSN = Lumo().User ? Lumo().User->CorvaneSN : 0;
      return request;
    };
    if (who_.IsAgain) {
      auto request = fill(AccountReLoginLumo());
      request.AccessToken = token_;
      return WebReqAccountReLogin(client(), request);
    }
    auto request = fill(AccountLoginLumo());
    request.WaitQueueToken = token_;
    return WebReqAccountLogin(client(), request);
  };
  return Try(send).Then(IfAlive([this](const AccountLoginResponse& answer) {
                          if (answer.Error == AccountLoginResponse::ErrorCode::AccountBlocked) {
                            ShowNotice(answer.BanReasonText.IsNull() ? "" : answer.BanReasonText);
                            throw Refusal();
                          }
                          if (client().LocalServer()) client().LocalServer()->SetWorld(who_.World);
                          Settings().Set(Device::LastEnterID, who_.Id);
                          Settings().Set(Device::LastEnterWorld, who_.World);
                        }),
                        [](const std::exception& error) {
                          ShowLoginError(error);
                          throw Refusal();
                        });
}

Promise<> LoginRoad::FindFamily() {
  Toast(Text(1293));
  return WebReqFamilyLogin(client()).Then(IfAlive([this](bool hasFamily) { Stop(hasFamily ? End::HasFamily : End::HasNoFamily); }),
                                          [](const std::exception& error) {
                                            Logger::Log::Error("WebReqFamilyLogin", "{0}", error.what());
                                            Toast(Text(1156));
                                            AskToRestart();
                                            throw Refusal();
                                          });
}
