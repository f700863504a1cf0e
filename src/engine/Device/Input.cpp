#include "engine/Device/Input.h"

#include <SDL2/SDL_events.h>

#include <bitset>

namespace engine {

bool Keys::AreLetters = false;

namespace {

using Set = std::bitset<256>;
Set down, wentDown, wentUp;
float wheel = 0;

bool Has(const Set& set, Key key) { return set[static_cast<size_t>(key)] && (!Keys::AreLetters || key == Key::Escape); }

}  // namespace

void Keys::Press(Key key) {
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
}
void Keys::Turn(float notches) { wheel += notches; }
void Keys::EndFrame() {
  wentDown.reset();
  wentUp.reset();
  wheel = 0;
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

namespace {

Key KeyOf(SDL_Keycode code) {
  if (code >= SDLK_a && code <= SDLK_z) return static_cast<Key>(static_cast<int>(Key::A) + code - SDLK_a);
  if (code >= SDLK_0 && code <= SDLK_9) return static_cast<Key>(static_cast<int>(Key::D0) + code - SDLK_0);
  if (code >= SDLK_F1 && code <= SDLK_F12) return static_cast<Key>(static_cast<int>(Key::F1) + code - SDLK_F1);
  switch (code) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK:
      return Key::Escape;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
      return Key::Return;
    case SDLK_SPACE:
      return Key::Space;
    case SDLK_TAB:
      return Key::Tab;
    case SDLK_BACKSPACE:
      return Key::Backspace;
    case SDLK_DELETE:
      return Key::Delete;
    case SDLK_INSERT:
      return Key::Insert;
    case SDLK_HOME:
      return Key::Home;
    case SDLK_END:
      return Key::End;
    case SDLK_PAGEUP:
      return Key::PageUp;
    case SDLK_PAGEDOWN:
      return Key::PageDown;
    case SDLK_LEFT:
      return Key::Left;
    case SDLK_RIGHT:
      return Key::Right;
    case SDLK_UP:
      return Key::Up;
    case SDLK_DOWN:
      return Key::Down;
    case SDLK_LSHIFT:
    case SDLK_RSHIFT:
      return Key::Shift;
    case SDLK_LCTRL:
    case SDLK_RCTRL:
      return Key::Control;
    case SDLK_LALT:
    case SDLK_RALT:
      return Key::Alt;
    default:
      return Key::Unknown;
  }
}

}  // namespace

void TakeInput(const SDL_Event& event) {
  switch (event.type) {
    case SDL_KEYDOWN:
      return Keys::Press(KeyOf(event.key.keysym.sym));
    case SDL_KEYUP:
      return Keys::Release(KeyOf(event.key.keysym.sym));
    case SDL_MOUSEWHEEL:
      return Keys::Turn(event.wheel.preciseY);
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) Keys::ReleaseAll();
  }
}

}  // namespace engine
