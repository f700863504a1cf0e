#include "engine/Device/Input.h"

#include <bitset>

namespace engine {

bool Keys::AreLetters = false;

namespace {

using Set = std::bitset<256>;
Set down, wentDown, wentUp;
float wheel = 0;
Vector2 stick;
bool isPressed = false;  // also a letter

bool IsLetter(Key key) { return Keys::AreLetters && key != Key::Escape; }
bool Has(const Set& set, Key key) { return set[static_cast<size_t>(key)] && !IsLetter(key); }

}  // namespace

void Keys::Press(Key key) {
  isPressed = true;
  if (IsLetter(key)) return;  // and stays one if the text ends within the frame
  const auto at = static_cast<size_t>(key);
  if (!down[at]) wentDown.set(at);  // a key that is held repeats itself
  down.set(at);
}
void Keys::Release(Key key) {
  const auto at = static_cast<size_t>(key);
  if (down[at]) wentUp.set(at);
  down.reset(at);
}
void Keys::ReleaseAll() {
  wentUp |= down;
  down.reset();
  stick = {};
}
void Keys::Turn(float notches) { wheel += notches; }
void Keys::Tilt(Vector2 value) { stick = value; }
Vector2 Keys::Stick() { return stick; }
bool Keys::AreUsed() {
  constexpr float kWorn = 0.2f;  // what a stick may tell that nobody touches
  return isPressed || down.any() || wheel != 0 || stick.Length() > kWorn;
}
void Keys::EndFrame() {
  wentDown.reset();
  wentUp.reset();
  wheel = 0;
  isPressed = false;
}

bool Keys::IsDown(Key key) { return Has(down, key) || Has(wentDown, key); }
bool Keys::WentDown(Key key) { return Has(wentDown, key); }
bool Keys::WentUp(Key key) { return Has(wentUp, key); }
float Keys::Wheel() { return wheel; }
Vector2 Keys::Axes() {
  const auto along = [](Key less, Key alsoLess, Key more, Key alsoMore) {
    return static_cast<float>(IsDown(more) || IsDown(alsoMore)) - static_cast<float>(IsDown(less) || IsDown(alsoLess));
  };
  return {along(Key::Left, Key::A, Key::Right, Key::D), along(Key::Down, Key::S, Key::Up, Key::W)};
}

}  // namespace engine
