// The opening that new players see on phones while the game's data comes. It has its own tables and bundles, plays its cutscenes one after
// the other, and leaves nothing behind.
#include <vector>

#include "base/Format.h"
#include "client/Session/Globals.h"
#include "data/IES/IESTableManager.h"
#include "engine/Application.h"
#include "engine/Device/Files.h"
#include "engine/Log.h"
#include "engine/Ui/Layout.h"
#include "engine/Wait.h"
#include "foundation/Stowlet/DefinitionWord.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/actors/ActorResourceManager.h"
#include "frontend/assets/AssetBundleManager.h"
#include "frontend/assets/SceneLoader.h"
#include "frontend/assets/UITextureManager.h"
#include "frontend/effects/AnimationEvents.h"
#include "frontend/effects/EffectSystem.h"
#include "frontend/effects/FrameTables.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/movies/TimeLinePlayer.h"
#include "frontend/movies/TimeLineTrackManager.h"
#include "frontend/shell/DataLoad.h"
#include "frontend/shell/Opening.h"
#include "frontend/shell/ProjectEnvironments.h"
#include "frontend/sound/BankLoader.h"
#include "frontend/sound/RuntimeManager.h"
#include "frontend/sound/SoundManager.h"
#include "frontend/windows/Fade.h"

namespace Tables = IES::IESTableManager;
using engine::Live, engine::Wait;

namespace {

Str InFolder(const char* part) { return Format("{0}/Opening/{1}", engine::Application::DataPath, part); }

// Errors only go to the log: the others are read all the same.
void LoadTable(const Str& file, const IES::IESParseOptions& how = {}) {
  const Str text = engine::Files::Read(Format("{0}/{1}", InFolder("IES"), file));
  if (text.IsNull())
    engine::Log::Error(Format("[Opening][IES][NotFound] {0}", file));
  else if (!Tables::ParseFromString(text, how))
    engine::Log::Error(Format("[Opening][IES][Invalid] {0}", file));
}

struct OpeningManager final : engine::Component {
 private:
  void Awake() override {
    folder_ = AssetBundleManager::BaseDownloadingURL();
    AssetBundleManager::BaseDownloadingURL(InFolder("AssetBundles"));
    TimeLineTrackManager::IsOpening = true;
    // The game's own banks wait for their bundles; if they are there already, they stay.
    const auto banks = PELBRINStudioBankAssetBundleLoader::instance();
    if (banks && !PELBRINZelkor::RuntimeManager::IsInitialized()) {
      banks->pauseFullLoading = true;
      banks_ = banks;
    }
    GameManager::OnOpenningStarted();
    StartRoutine(Play(this));
  }
  void OnDestroy() override {
    TimeLinePlayer::Stop();
    ZoneBuilder::Clear();
    if (const auto textures = UITextureManager::Ins()) textures->CleanUp();
    ActorResourceManager::Clear();
    EffectSystem::Clear();
    ovk2DFrame::FrameManager::Clear();
    ovkAnimation::EventManager::Clear();
    if (banks_) banks_->Clear();
    AssetBundleManager::Clear();
    AssetBundleManager::BaseDownloadingURL(folder_);
    TimeLineTrackManager::IsOpening = false;
    GameManager::LoadDataInResources();
  }

  static Routine<Wait> Play(Live<OpeningManager> self) {
    auto frame = Wait::Frame();
    const auto list = AssetBundleManager::Initialize();
    while (!list->IsDone()) co_yield frame;
    if (AssetBundleManager::IsReady()) {
      for (auto preload = Preload(); preload.Next();) {
        auto wait = preload.Current();
        co_yield wait;
      }
      SOUND::Init();
      LoadTable("Opening.xml");
    }
    if (!Tables::Contains("Opening")) co_return GameManager::OnOpeningFinished();

    std::vector<Str> movies;
    for (const auto& row : Tables::GetByCategory("Opening", "MovieList")) movies.push_back(row->GetStringOrDefault("MovieName"));
    auto untilDark = Wait::Seconds(.3f);
    for (const Str& movie : movies) {
      if (movie.empty()) continue;
      GameManager::OnOpeningNextStep(movie);
      TimeLinePlayer::Start(movie);
      while (TimeLinePlayer::IsPlay()) co_yield frame;
      FadeOut(0, .3f);
      co_yield untilDark;
    }
    GameManager::OnOpeningNextStep("Finished");
    if (const Str scene = ZoneBuilder::ZoneSceneName(); !scene.empty())
      if (const auto unload = WrappedSceneManager::UnloadScene(scene))
        while (!unload->IsDone()) co_yield frame;
    GameManager::OnOpeningFinished();
  }

  // What the cutscenes need, by the table "Preload". Texts in the player's language come last.
  static Routine<Wait> Preload() {
    LoadTable("Preload.xml");
    if (!Tables::Contains("Preload")) co_return;
    const Str language = Format("Language/{0}", ClientLib::Globals::Stowlet().GetStringByGlobal(Stowlet::DefinitionWord::Device::Language,
                                                                                                ProjectEnvironments::DefaultLanguage));
    std::vector<Str> texts, banks;
    const IES::RowList rows = Tables::GetTable("Preload")->Rows();
    for (const auto& row : rows) {
      const Str file = row->GetStringOrDefault("File"), kind = row->Category();
      if (file.empty()) continue;
      if (kind == "IES") LoadTable(file);
      if (kind == language) texts.push_back(file);
      if (kind == "SoundBank") banks.push_back(file);
      if (kind != "AssetBundle") continue;
      const auto load = AssetBundleManager::LoadAssetBundleAsync(file, engine::AssetKind::Text);
      auto untilThere = Wait::While([load] { return load && !load->IsDone(); });
      co_yield untilThere;
    }
    for (const Str& file : texts) LoadTable(file, GameManager::kTranslate);
    const auto loader = PELBRINStudioBankAssetBundleLoader::instance();
    if (!loader) co_return;
    for (const Str& bank : banks) loader->LoadSoundBank(bank);
    auto untilHeard = Wait::While([] {
      const auto instance = PELBRINStudioBankAssetBundleLoader::instance();
      return instance && instance->IsLoadingAnySoundBanks();
    });
    co_yield untilHeard;
  }

  Str folder_;  // of the bundles, before
  Live<PELBRINStudioBankAssetBundleLoader> banks_;
};
LAYOUT_CLASS(OpeningManager);

}  // namespace
