// The game as on a phone, whose platform takes down what is asked of it and answers as it is told.
#include <algorithm>
#include <thread>

#include "client/Account/FamilyInfo.h"
#include "engine/Device/Platform.h"
#include "frontend/publisher/Funnel.h"
#include "frontend/publisher/Lumo.h"
#include "frontend/publisher/Patcher.h"
#include "frontend/publisher/Publisher.h"
#include "frontend/publisher/Sdk.h"
#include "frontend/session/Options.h"
#include "frontend/system/ErrorPopup.h"
#include "tests/support/Screens.h"

using engine::PlatformObject, engine::PlatformValue;

namespace {

struct Phone;
struct PhoneClass final : PlatformObject {
  PhoneClass(Phone* phone, std::string_view name) : Owner(phone), Name(name) {}
  PlatformValue Call(std::string_view operation, const Values& values) override;
  PlatformValue Get(std::string_view field) override { return Ref<PlatformObject>(Ref<PhoneClass>::New(Owner, field)); }

  Phone* const Owner;
  const std::string Name;
};

// Each answer comes on a thread of its own, once for each call.
struct Phone : Tests::Screens {
  struct Answer {
    const char* Listener;
    PlatformObject::Values Values;
  };
  static inline Phone* current = nullptr;
  std::string calls;
  OrderedMap<std::string, std::vector<Answer>> answers;
  OrderedMap<std::string, PlatformValue> state;
  OrderedMap<std::string, Ref<PlatformObject>> listeners;  // of the last calls
  OrderedMap<std::string, std::string> arguments;          // of the last calls: a truth, whole, real, Text, Object each

  Phone() {
    current = this;
    engine::Application::Platform = engine::Application::PlatformKind::Phone;
    engine::Platform::FindClass = [](std::string_view name) { return Ref<PlatformObject>(Ref<PhoneClass>::New(current, name)); };
    state["getLoginType"] = int32_t{WYQA::NotLogined};
    state["getCountry"] = 410;
    for (const char* quiet : {"setCorvaneAnalyticsUserInfo", "pushInit", "setLocale", "getInstance", "getLocale", "getServiceId",
                              "isAuthCrashError", "start", "getLoginType", "getCountry"})
      quiet_.push_back(quiet);
  }
  ~Phone() override {
    engine::Platform::FindClass = nullptr;
    engine::Application::Platform = engine::Application::PlatformKind::Desktop;
    Lumo().User = nullptr, Lumo().Login = {}, Lumo().Status = {}, Lumo().LoginType = WYQA::NotLogined, Lumo().IsGuest = false;
    Patcher::Reported = {};
    Patcher::Connect();
    CloseError();
  }
  std::string Take() { return std::exchange(calls, ""); }
  void Say(const char* operation, const char* json) { answers[operation] = {{"onResult", {json}}}; }
  static void Frames(int32_t count = 6) {
    for (int32_t i = 0; i < count; ++i) engine::Scene::RunFrame(0.1f);
  }

  PlatformValue Hear(std::string_view operation, const PlatformObject::Values& values) {
    std::string& kinds = arguments[std::string(operation)] = "";
    for (const PlatformValue& value : values) kinds += "-twrTO"[static_cast<size_t>(value.What)];
    if (std::ranges::find(quiet_, operation) == quiet_.end()) {
      calls += operation;
      for (const PlatformValue& value : values)
        if (value.What == PlatformValue::Is::Text)
          calls.append(" ").append(value.Text.view());
        else if (value.What == PlatformValue::Is::Whole)
          calls += Format(" {0}", value.Whole);
      calls += '\n';
    }
    if (const auto* known = answers.Find(operation))
      for (const Answer& answer : *known) std::thread([&] { values.back().Object->Call(answer.Listener, answer.Values); }).join();
    if (!values.empty()) listeners[operation] = values.back().Object;
    const auto* value = state.Find(operation);
    return value ? *value : PlatformValue();
  }

 private:
  std::vector<std::string_view> quiet_;
};

PlatformValue PhoneClass::Call(std::string_view operation, const Values& values) {
  if (operation == "new") return Ref<PlatformObject>(Ref<PhoneClass>::New(Owner, Name));
  return Name == "corvane.ZQXPatcherConfig" && operation != "setAppId" ? PlatformValue() : Owner->Hear(operation, values);
}

constexpr char kUser[] = R"({"result":{"wyqsn":77,"wyqToken":"secret","wyqaCode":"A1","wyqsnUserInfo":{"name":"Ann"}}})";

TEST_F(Phone, ThePlayerLogsInAndThePublisherHearsOfIt) {
  Say("enterLumo", "{}");
  Say("getUserInfo", R"({"errorCode":5,"errorText":"no user"})");
  EnterLumo();
  Frames();
  EXPECT_EQ(Lumo().Status, LumoServerStatus::NetworkError);
  EXPECT_EQ(Take(), "enterLumo\ngetUserInfo\n");

  Say("login", "{}");
  Say("getUserInfo", kUser);
  LumoSelectLogin();
  state["getLoginType"] = int32_t{WYQA::Guest};
  Frames();
  EXPECT_EQ(Take(), R"(sendFunnel Registration_Start
trackEvent aaaaak
login
getUserInfo
sendFunnel Agreement
trackEvent aaaaam
sendFunnel Registration_Complete
trackEvent aaaaal
getAdvertisingId
getPushPolicy
)");
  EXPECT_EQ(Lumo().Login, LumoLoginConnectState::Connected);
  EXPECT_EQ(Lumo().User->name, "Ann");
  EXPECT_TRUE(Lumo().IsGuest);
  EXPECT_EQ(Lumo().CountryCode, "JA");
}

// The library finds its operations by what they are given, and fails where something lacks. The account and the activity come first.
TEST_F(Phone, OperationsGetAllTheirArguments) {
  state["getPackageName"] = "org.example.game";
  Patcher::Connect();
  PushInit();
  ShowPlate(1);
  ShowWeb("https://example.org", "Terms");
  ShowInAppWebView(20, 30, "https://example.org");
  Share();
  Patcher::GetFilePath("/a");
  Patcher::Current->Init();
  for (const auto& [operation, kinds] : {std::pair("pushInit", "-OOOtT"),
                                         {"showPlate", "-OwTOOOO"},
                                         {"showWeb", "-OTOO"},
                                         {"create", "OT"},
                                         {"share", "-OTTTO"},
                                         {"getFilePath", "OT"},
                                         {"setAppId", "T"}})
    EXPECT_EQ(arguments[operation], kinds) << operation;
  const std::string told = Take();
  EXPECT_NE(told.find(R"(create {"margins":{"left":20,"top":30,"right":20,"bottom":30}})"), std::string::npos) << told;
  EXPECT_NE(told.find("setAppId org.example.game"), std::string::npos) << told;
}

TEST_F(Phone, WhatThePublisherKnowsStandsInTheResult) {
  Say("getAdvertisingId", R"({"result":{"adId":"ad-7"}})");
  Say("getPushPolicy", R"({"result":{"policies":{"adPolicy":{"key":"1","enable":true},"nightPolicy":{"key":"2","enable":true}}}})");
  OptionAlarmAdvertisement(0), OptionAlarmNight(0);
  GetAdvertisingId();
  GetPushPolicy();
  Frames();
  EXPECT_EQ(Lumo().AdvertisingId, "ad-7");
  EXPECT_EQ(OptionAlarmAdvertisement(), 1);
  EXPECT_EQ(OptionAlarmNight(), 1);
}

TEST_F(Phone, AClosedServiceShowsItsBanner) {
  Say("enterLumo", R"({"errorCode":-9})");
  bool isIn = false;
  EnterLumo([&] { isIn = true; });
  Frames();
  EXPECT_EQ(Take(), "enterLumo\nshowBanner 1\n");
  EXPECT_EQ(Lumo().Status, LumoServerStatus::Maintenance);
  EXPECT_FALSE(isIn);
}

// Promotions come one after the other. A touch inside the first one doesn't cost the second its turn.
TEST_F(Phone, PromotionsWaitForEachOther) {
  Lumo().Status = LumoServerStatus::Success;
  Say("getPromotion", "{}");
  Say("showPromotion", R"({"requestTag":54})");
  for (const char* key : {"24", "25", "24"}) UiPromotionBanner(key);
  const auto frames = [] {
    for (int i = 0; i < 6; ++i) CheckPromotionBanner(), Frames(1);
  };
  frames();
  EXPECT_EQ(Take(), "getPromotion 24\nshowPromotion 24\n");
  listeners["showPromotion"]->Call("onResult", {R"({"requestTag":50})"});
  Say("showPromotion", R"({"requestTag":50})");
  frames();
  EXPECT_EQ(Take(), "getPromotion 25\nshowPromotion 25\n");
}

TEST_F(Phone, APatchArrives) {
  Patcher::Connect();
  ASSERT_TRUE(Patcher::Current);
  answers["init"] = {{"onInit", {true, 0, ""}}};
  answers["checkResource"] = {{"onCheckResourceProgress", {3, 9}},
                              {"onCheckResource", {1, int64_t{5000000000}, 20, 9, 1, 0, 0, 0, 0, "base|extra", "3|7", 7, 0, ""}}};
  answers["startDownload"] = {{"onComplete", {"a|b", "/x/a|/x/b", 7, 0, ""}}};
  Patcher::Current->Init();
  Patcher::Current->CheckResource();
  EXPECT_FALSE(Patcher::Reported.IsReady) << "answers come between frames";
  Frames(1);
  EXPECT_EQ(Patcher::Reported.IsReady, true);
  EXPECT_EQ(Patcher::Reported.Resources, Patcher::PatchStatus::UpdateNeeded);
  EXPECT_EQ(Patcher::Reported.Total - Patcher::Reported.Done, 4999999980u);
  EXPECT_EQ(Patcher::Reported.Groups["extra"], 7);
  Patcher::Current->StartDownload();
  Frames(1);
  EXPECT_TRUE(Patcher::Reported.IsOver);
  EXPECT_EQ(Patcher::Reported.Files["b"], "/x/b");
}

// Older patchers report objects.
TEST_F(Phone, AnOlderPatcherIsUnderstood) {
  struct Info final : PlatformObject {
    PlatformValue Call(std::string_view operation, const Values&) override {
      if (operation == "getBuildStatus" || operation == "getPatchStatus") return Ref<PlatformObject>(Ref<Info>::New());
      return operation == "getTotalByte" ? int64_t{500} : operation == "getDownloadedByte" ? int64_t{100} : int64_t{1};
    }
  };
  Patcher::Connect();
  answers["checkVersion"] = {{"onProgress", {3, 9}}, {"onResult", {Ref<PlatformObject>(Ref<Info>::New())}}};
  answers["startDownload"] = {{"onDownloaded", {"a", "/x/a"}}, {"onStop", {}}};
  Patcher::CheckVersion();
  Patcher::Current->StartDownload();
  Frames(1);
  EXPECT_EQ(Patcher::Reported.ToVerify, 9);
  EXPECT_EQ(Patcher::Reported.Build, Patcher::BuildStatus::UpdateNeeded);
  EXPECT_EQ(Patcher::Reported.Total - Patcher::Reported.Done, 400u);
  EXPECT_EQ(Patcher::Reported.Files["a"], "/x/a");
  EXPECT_EQ(Patcher::Reported.Resources, Patcher::PatchStatus::Paused);
}

TEST(FunnelTest, KnowsTheMilestonesOfTheStory) {
  EXPECT_EQ(FunnelOfQuest("me07_14"), "Quest_EP1_Main_Clear_me07_14");
  EXPECT_EQ(FunnelOfQuest("me07_7"), "Quest_EP2_Main_Clear_me07_7");
  EXPECT_EQ(FunnelOfQuest("ME07_7"), "");
  EXPECT_EQ(AttributionToken("01_AppLaunch").size(), 6u);
  EXPECT_NE(AttributionToken("Quest_EP7_Main_Clear_me33_520"), "");
  for (const char* unknown : {"", "CHA_LV_10", "23_IntroTutorial"}) EXPECT_EQ(AttributionToken(unknown), "") << unknown;
}

}  // namespace
