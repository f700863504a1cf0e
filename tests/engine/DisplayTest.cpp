#include <gtest/gtest.h>

#include <cstdlib>
#include <string>

#include "base/Errors.h"
#include "engine/Drawing/Graphics.h"

namespace {

// Else the game would run where nobody sees it.
TEST(Display, OneThatDoesntAnswerIsNone) {
  const char* const named = std::getenv("DISPLAY");
  const std::string before = named ? named : "";
  setenv("DISPLAY", ":7777", 1);
  EXPECT_THROW(engine::FindDisplay(), Error);
  named ? setenv("DISPLAY", before.c_str(), 1) : unsetenv("DISPLAY");
}

}  // namespace
