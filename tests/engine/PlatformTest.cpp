#include <gtest/gtest.h>

#include <thread>

#include "engine/Device/Platform.h"
#include "engine/MainThread.h"
#include "engine/Scene.h"

namespace engine {

// Answers on a thread of its own, as a phone does.
struct Login final : PlatformObject {
  PlatformValue Call(std::string_view operation, const Values& values) override {
    if (operation == "isReady") return true;
    std::thread([&] { values.back().Object->Call("onDone", {7}); }).join();
    return {};
  }
};

TEST(Platform, AnswersReachTheMainThread) {
  EXPECT_FALSE(Platform::Find("Login"));
  Platform::FindClass = [](std::string_view name) { return name == "Login" ? Ref<PlatformObject>(Ref<Login>::New()) : nullptr; };
  const auto login = Platform::Find("Login");
  EXPECT_EQ(login->Call("isReady").Whole, 1);

  int64_t heard = 0;
  const auto main = std::this_thread::get_id();
  login->Call("start", {"ann", Platform::Listen([&](std::string_view operation, const PlatformObject::Values& values) {
                          RunOnMainThread([&, code = values[0].Whole] {
                            EXPECT_EQ(std::this_thread::get_id(), main);
                            heard = code;
                            RunOnMainThread([&] { heard = -heard; });  // in the frame after
                          });
                        })});
  EXPECT_EQ(heard, 0);
  Scene::RunFrame(0);
  EXPECT_EQ(heard, 7);
  Scene::RunFrame(0);
  EXPECT_EQ(heard, -7);
  Platform::FindClass = nullptr;
}

}  // namespace engine
