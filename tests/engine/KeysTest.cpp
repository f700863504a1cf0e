#include <gtest/gtest.h>

#include "engine/Device/Input.h"
#include "engine/Scene.h"

namespace engine {

TEST(Keys, AreTheSameForAllOfAFrame) {
  Keys::Press(Key::F3);
  Keys::Release(Key::F3);  // quicker than the frame
  Keys::Press(Key::W);
  Keys::Turn(-2);
  EXPECT_TRUE(Keys::IsDown(Key::F3) && Keys::WentDown(Key::F3) && Keys::WentUp(Key::F3));
  EXPECT_EQ(Keys::Axes(), (Vector2{0, 1}));
  EXPECT_EQ(Keys::Wheel(), -2);
  Scene::RunFrame(0);
  EXPECT_FALSE(Keys::IsDown(Key::F3) || Keys::WentUp(Key::F3) || Keys::WentDown(Key::W));
  EXPECT_TRUE(Keys::AreUsed()) << "W is still held";
  EXPECT_EQ(Keys::Wheel(), 0);

  Keys::AreLetters = true;  // as in a text field
  Keys::Press(Key::Escape);
  EXPECT_EQ(Keys::Axes(), Vector2{});
  EXPECT_TRUE(Keys::WentDown(Key::Escape));
  Keys::Press(Key::D1);
  Keys::AreLetters = false;
  EXPECT_FALSE(Keys::WentDown(Key::D1)) << "it was written";
  EXPECT_TRUE(Keys::AreUsed());
  Keys::ReleaseAll();
  Scene::RunFrame(0);
  EXPECT_FALSE(Keys::IsDown(Key::W) || Keys::IsDown(Key::Escape));
  EXPECT_FALSE(Keys::AreUsed());
}

}  // namespace engine
