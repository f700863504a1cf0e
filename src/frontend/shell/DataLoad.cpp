/*
 * Loads the game's data over many frames and then starts the client on it. ReloadXML runs
 * LoadDataAndInit on the game loop's component, so Begin must have come before. The tables and
 * behaviour trees are read bundle by bundle, then come the server list, the player's language and
 * at last Init. The outcome lies in isLoaded and failure, which CompletedDataLoad and
 * DataLoadError hand out. A change of language is a routine of its own and reports through a
 * promise.
 */
#include "frontend/shell/DataLoad.h"

#include "base/Format.h"
#include "behavior/BehaviorTree/BTObjectManager.h"
#include "client/Control/ClientBehaviorLib.h"
#include "client/Session/Globals.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/Serialization/MessagePackSerializer.h"
#include "engine/Application.h"
#include "engine/Device/Files.h"
#include "engine/Log.h"
#include "engine/Wait.h"
#include "foundation/Stowlet/DefinitionWord.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/assets/AssetBundleManager.h"
#include "frontend/assets/SceneLoader.h"
#include "frontend/assets/ZoneData.h"
#include "frontend/shell/Display.h"
#include "frontend/shell/GameLoop.h"
#include "frontend/shell/GameManager.h"
#include "frontend/shell/PlayerInput.h"
#include "frontend/shell/ProjectEnvironments.h"
#include "frontend/shell/ServerList.h"
#include "frontend/sound/SoundManager.h"

namespace GameManager {

using engine::Wait, engine::Log::Error, engine::Log::Message;
using IES::IESTableManager::AddTables;
using Stowlet::DefinitionWord::Device::Language;

namespace {

constexpr char kTables[] = "data/load_when_boot_pack";
constexpr char kWritten[] = "ko";  // the language in which the tables are written

// Kept so that a new load or a new change of language can stop the one still under way.
engine::RoutineHandle loading, translating;
bool isLoaded = false;
Str failure;  // of the load

Ref<Load> TakeTexts(const Str& bundle) { return AssetBundleManager::LoadAssetBundleAsync(bundle, engine::AssetKind::Text); }
Wait Until(const Ref<Load>& load) {
  return Wait::While([load] { return !load->IsDone(); });
}

// Each text of the bundle; one that can't be read leaves the others. The last error, if there was one.
Str Read(const Str& bundle, const Load& load, Func<void(const engine::Asset&)> read) {
  Str last;
  const auto note = [&last](const Str& error) {
    Error(error);
    last = error;
  };
  // A bundle without texts counts as missing, and the method ends before UnloadAssetBundle.
  if (load.Assets.empty()) {
    note(Format("not found assetbundle '{0}'", bundle));
    return last;
  }
  for (const auto& text : load.Assets) {
    // Caught per text: if the second of three is broken, the first and third are still read, and
    // the caller gets the second's error.
    try {
      read(*text);
    } catch (const std::exception& error) {
      note(Format("{0}, {1}: {2}", bundle, text->Name, error.what()));
    }
  }
  AssetBundleManager::UnloadAssetBundle(bundle);
  return last;
}

Str PackOf(const Str& language) { return Format("data/language/{0}_pack", language); }

Routine<Wait> Translate(Str language) {
  const Str bundle = PackOf(language);
  const auto texts = TakeTexts(bundle);
  auto untilThere = Until(texts);
  co_yield untilThere;
  // A missing pack is no failure here, so the routine ends before Read, which would log an error
  // for an empty bundle.
  if (texts->Assets.empty()) {
    const bool isChosen = language != ProjectEnvironments::DefaultLanguage;  // else nobody misses it
    if (isChosen) Message(Format("Nothing is translated into \"{0}\": the game goes on in the language that it was written in.", language));
    co_return;
  }
  Read(bundle, *texts,
       [](const engine::Asset& text) { AddTables(IES::Serialization::MessagePackSerializer::Deserialize(text.Bytes), kTranslate); });
}

// Out of the language of now: first what was written comes back.
Routine<Wait> ChangeLanguage(Str language, Promise<> done) {
  // The tables as written are merged over those in use. Without this, a text that the new language
  // lacks would keep the words of the language before.
  const auto tables = TakeTexts(kTables);
  auto untilThere = Until(tables);
  co_yield untilThere;
  Read(kTables, *tables,
       [](const engine::Asset& text) { AddTables(IES::Serialization::MessagePackSerializer::Deserialize(text.Bytes), kTranslate); });
  if (language != kWritten) {
    for (auto texts = Translate(language); texts.Next();) {
      auto wait = texts.Current();
      co_yield wait;
    }
  }
  done.Resolve();
}

// All that is the same in each language. The tables come first.
constexpr struct {
  const char* Bundle;
  void (*Read)(const engine::Asset& file);
} kData[] = {
    {kTables, [](const engine::Asset& file) { AddTables(IES::Serialization::MessagePackSerializer::Deserialize(file.Bytes)); }},
    {"data/clientlib/load_when_boot/client_bt_pack",
     [](const engine::Asset& tree) {
       BehaviorTree::BTObjectManager::ParseFromString(tree.Bytes, Format("{0}.xml", tree.Name), BehaviorLib::ClientBehaviorLib);
     }},
    {"data/shared_client_zone/load_when_boot/server_bt_pack", [](const engine::Asset& tree) { ZoneData::AddTree(tree.Name, tree.Bytes); }},
};

// Runs after the tables are in; an exception from any step ends it and becomes the failure in
// LoadDataAndInit.
void Init() {
  const double start = engine::Time::realtime();
  Message("GameManager.Init");
  WrappedSceneManager::GenerateSceneList();
  SOUND::Init();
  LoadGameOption();
  InitClient();
  HookInput();
  ClientLib::Globals::InitZoneLinkGraph();
  ClientLib::Globals::InitDropInfo(false);
  Message(Format("GameManager.Init Completed. elapsed: {0}", engine::Time::realtime() - start));
}

Routine<Wait> LoadDataAndInit() {
  auto frame = Wait::Frame();
  co_yield frame;
  const double start = engine::Time::realtime();

  ZoneData::Clear();
  ZoneData::UseGrounds();
  for (const auto& [bundle, read] : kData) {
    const auto files = TakeTexts(bundle);
    auto untilThere = Until(files);
    co_yield untilThere;
    const Str error = Read(bundle, *files, read);
    // The function pointer tells which row this is: an error in the tables ends the load with
    // isLoaded still false, while one in the trees has merely been logged by Read.
    if (read == kData[0].Read && !error.IsNull()) {  // without the others there is a game
      failure = error;
      co_return;
    }
  }

  for (auto servers = ServerList::GetServerList(); servers.Next();) {
    auto wait = servers.Current();
    co_yield wait;
  }
  const Str language = ClientLib::Globals::Stowlet().GetStringByGlobal(Language, ProjectEnvironments::DefaultLanguage);
  if (language != kWritten) {
    // Must follow the tables, since kTranslate merges into what exists and adds nothing.
    for (auto texts = Translate(language); texts.Next();) {
      auto wait = texts.Current();
      co_yield wait;
    }
  }
  Message(
      Format("IES load completed. elapsed : {0}, tables: {1}", engine::Time::realtime() - start, IES::IESTableManager::Tables().size()));
  try {
    // isLoaded is set last, so CompletedDataLoad gives true only when every step of Init has gone
    // through.
    Init();
    isLoaded = true;
  } catch (const std::exception& error) {
    Error(error.what());
    failure = error.what();
  }
}

}  // namespace

void LoadDataInResources() {
  IES::IESTableManager::Clear();
  const Str folder = Format("{0}/resources/ies/", engine::Application::DataPath);
  for (const Str& file : engine::Files::Walk(folder))
    if (!IES::IESTableManager::ParseFromString(engine::Files::Read(Format("{0}{1}", folder, file))))
      Error(Format("IES Parsing failed. : {0}", file));
  ServerList::AddLocalServices();
}

void ReloadXML() {
  // The old routine is stopped first; else two loads would fill the same tables and both write
  // isLoaded and failure.
  loading.Stop();
  isLoaded = false;  // at once: the title waits for it
  failure = {};
  loading = Loop()->StartRoutine(LoadDataAndInit());
}
bool CompletedDataLoad() { return isLoaded; }
const Str& DataLoadError() { return failure; }

bool HasLanguagePack(const Str& language) {
  // Looks for the bundle under the name that Translate loads, so both must take it from PackOf.
  return engine::Files::Exists(Format("{0}/{1}", AssetBundleManager::BaseDownloadingURL(), PackOf(language)));
}
Promise<> ChangeLanguagePack(const Str& language) {
  // Stored before the routine starts: the next LoadDataAndInit reads the same key.
  ClientLib::Globals::Stowlet().Set(Language, language);
  translating.Stop();
  const Promise<> done;
  translating = Loop()->StartRoutine(ChangeLanguage(language, done));
  return done;
}

}  // namespace GameManager
