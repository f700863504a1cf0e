// What a component lets out when it is called ends that call alone. The log tells where it was:
//
//   UIElement_LoreBook, OnEnable, at Window/Contents/LoreBook: Object reference not set ...
#pragma once

#include <exception>
#include <string>
#include <string_view>

namespace engine {

class Component;
class GameObject;

void LogFailure(const Component& component, std::string_view call, const std::exception& error);
// From the top of the tree: "Window/Contents/LoreBook".
std::string PathOf(const GameObject& object);

}  // namespace engine
