// Shows the activity of nodes on a screen. The line stands in the screen's own file: handler, screen, whether it must be in sight or only
// exist, and what is called with the node's `name` and `id`, and with whether it is `on`:
//
//   DOT(MailElementHandler, UIElement_Mail, Shown, SetRedDot(name, on))
//
//   void OnShown() override {
//     for (const char* box : {"Char", "Family", "Market"})
//       if (RedDots()) RedDots()->Bind(RedDots()->Find("Menu", "Mail", box), Ref<MailElementHandler>::New(this));
//   }
//
// The function may answer false if it can't show the dot yet.
#pragma once

#include "engine/Scene.h"
#include "frontend/dots/Tree.h"

#define DOT(Handler, Screen, Needs, ...)                                                                                        \
  struct Handler final : ::Dots::ScreenHandler<Handler, Screen, ::Dots::Needs> {                                                \
    using ScreenHandler::ScreenHandler;                                                                                         \
    static auto Show(Screen& screen, [[maybe_unused]] const Str& name, [[maybe_unused]] int32_t id, [[maybe_unused]] bool on) { \
      return screen.__VA_ARGS__;                                                                                                \
    }                                                                                                                           \
  };

namespace Dots {

enum Needed { Exists, Shown };

template <class Handler, class Screen, Needed needed>
class ScreenHandler : public NodeActivityHandler {
 public:
  explicit ScreenHandler(Screen* screen) : screen_(screen) {}

  bool OnActivityChanged(const Node& node) final {
    if (!screen_ || (needed == Shown && !screen_->IsActive())) return false;
    return Call(node, node.Activity());
  }
  void InActive(const Node& node) final {
    if (screen_) Call(node, false);
  }

 private:
  bool Call(const Node& node, bool on) {
    if constexpr (std::is_same_v<decltype(Handler::Show(*screen_, node.Name, node.Id, on)), bool>) {
      return Handler::Show(*screen_, node.Name, node.Id, on);
    } else {
      Handler::Show(*screen_, node.Name, node.Id, on);
      return true;
    }
  }

  const engine::Live<Screen> screen_;
};

}  // namespace Dots
