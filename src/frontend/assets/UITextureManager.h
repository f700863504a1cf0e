// Loads the pictures of texture widgets, each bundle once for all of them, and lets it go a minute after its last user did.
// Screens call what stands in Icons.h.
#pragma once

#include <vector>

#include "base/Func.h"
#include "base/OrderedMap.h"
#include "engine/Ui/Pictures.h"

namespace engine {
class Bundle;
}
namespace AssetBundles {
struct Load;
}

class UITextureManager final : public engine::Component {
 public:
  using Widget = Ptr<engine::Texture>;
  using OnComplete = Func<void(const Ref<engine::Picture>&)>;
  static Ptr<UITextureManager> Ins();

  // The picture has a bundle of its own, folder/name. A size above 0 scales the widget by it, divided by the picture's longer side.
  void ReqTexture(const Str& folder, const Str& name, Widget widget, const OnComplete& onComplete = {}, float size = -1);
  // A bundle with several: its name in any case, as it is, or for a callback alone, which gives the picture back by its name.
  void ReqTexture2(const Str& bundle, const Str& name, Widget widget, float size = -1);
  void ReqTexture3(const Str& bundle, const Str& name, Widget widget, const OnComplete& onComplete = {}, float size = -1);
  void ReqTexture4(const Str& bundle, const Str& name, const OnComplete& onComplete = {});
  // Widgets do it by themselves.
  void UnLoad(const engine::Texture& widget);
  void UnLoad(const Str& bundle, const Str& name);
  void CleanUp();

  bool IsLoaded(const Str& bundle) const;
  // Its picture is on its way.
  bool IsAwaited(const engine::Texture& widget) const;

 private:
  enum class State : uint8_t { Nothing, Loading, Completed, NotFound };
  struct Request {
    Str AssetName;
    engine::Live<engine::Texture> Widget;
    bool HasWidget;
    float Size;
    OnComplete OnCompleteAction;
  };
  struct Preset : Counted {
    State Is = State::Nothing;
    Ref<engine::Bundle> Bundle;
    OrderedMap<Str, Ref<engine::Picture>> Textures;
    std::vector<Request> Requests;                       // until it is loaded
    std::vector<engine::Live<engine::Texture>> Widgets;  // which show something of it
    std::vector<Str> Names;                              // that callbacks got
    float Idle = -1;                                     // seconds since the last user went; -1: somebody uses it
  };

  void Awake() override;
  void OnDestroy() override;
  void Update() override;
  void LateUpdate() override;
  void Ask(const Str& bundle, const Request& request, bool isOptional = false);
  void Begin(const Str& bundle, const Ref<Preset>& preset);
  static void Complete(const Str& bundle, Preset& preset);
  static void Deliver(const Str& bundle, Preset& preset, const Request& request);
  static void LetGo(Preset& preset);

  OrderedMap<Str, Ref<Preset>> presets_;
  bool areWaiting_ = false;  // some, for the list of bundles
};
