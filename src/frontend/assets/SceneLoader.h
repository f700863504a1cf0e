// Which scenes belong to what the client does (login, barrack, zone), by the table "SceneData", and the change from one to the next.
#pragma once

#include <vector>

#include "base/Event.h"
#include "client/Session/Client.h"
#include "engine/Assets/Bundles.h"

namespace AssetBundles {
struct Load;
}

namespace WrappedSceneManager {

struct SceneData {
  Str Name, BundleName;   // without a bundle it is one of the game's own
  bool IsCached = false;  // stays when another mode begins
};
// What is loaded after the scenes.
struct AssetData {
  Str Name, BundleName;
  engine::AssetKind ObjectType{};
  Func<void(const Ref<AssetBundles::Load>&)> OnLoadStart;
};

void GenerateSceneList();
const std::vector<SceneData>& GetCurrentScene();
bool ExistsSceneAtCurrentServerMode(std::string_view scene);

// Beside the others. Null if it is there, or if there is none to unload.
Ref<AssetBundles::Load> LoadSceneAsync(const Str& scene, const Str& bundle = "");
Ref<AssetBundles::Load> UnloadScene(const Str& scene);

// Makes the mode's scenes the current ones, and says what that changes.
struct Changes {
  std::vector<SceneData> ToLoad;
  std::vector<Str> ToUnload;
};
Changes GetLoadingQueue(ClientLib::ServerMode mode);

// The change itself, over some frames. A new one ends the one before, but for a scene that is on its way. InvalidOperationError for modes
// without scenes of their own.
void LoadSceneByServerMode(ClientLib::ServerMode mode, const SceneData* zone = nullptr, const std::vector<AssetData>& assets = {});
void LoadSceneOfMovieTool(const SceneData* zone, const std::vector<AssetData>& assets = {});
// All but "Main" goes.
void RestartGame_LoginScene();

// 0 to 1, never back; 0 if there was no change yet.
float Progress();
bool IsLoading();
extern base::Event<bool> OnLoading;  // it begins, it ends

}  // namespace WrappedSceneManager
