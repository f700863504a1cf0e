// A client that asks the stand-in web game service:
//
//   server.On<GuildLeave>([](Account&, const GuildLeave&) { return true; });
//   const bool hasLeft = Wait(WebReqGuildLeave(client));
#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "base/Promise.h"
#include "client/Account/FamilyInfo.h"
#include "services/LocalServices/WebGameServer.h"
#include "tests/client/FakeZone.h"
#include "tests/support/LogLines.h"

namespace Tests {

struct Online : testing::Test {
  LogLines log;
  LocalServices::WebGameServer server;
  FakeZone zone;
  ClientLib::Client client;
  ClientLib::Family::FamilyInfo& family = *client.FamilyData;

  // The family is "Us", and in no zone.
  Online() {
    client.InitWebClient(server.Url(), "");
    client.SetAccessToken("local-us");
    client.ConnectToPrivate(zone);
    family.FamilyName = "Us";
  }

  void RunUntil(const Func<bool()>& condition) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (!condition()) {
      ASSERT_LT(std::chrono::steady_clock::now(), end) << "waited in vain";
      client.Update(0.001);
      std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
  }
  // Throws the error of a rejected one.
  template <class T>
  T Wait(const Promise<T>& promise) {
    RunUntil([&] { return !promise.IsPending(); });
    if constexpr (!std::is_void_v<T>) return promise.Value();
  }
  // Of a promise that is or will be rejected.
  template <class T>
  std::string ErrorOf(const Promise<T>& promise) {
    RunUntil([&] { return !promise.IsPending(); });
    std::string text = "none";
    promise.Then([] {}, [&](const std::exception& error) { text = error.what(); });
    return text;
  }
};

}  // namespace Tests
