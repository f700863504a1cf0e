/*
 * Fetches asset bundles in routines that wait over several frames and hands the banks in them to
 * the RuntimeManager. Start runs LoadAll for the banks needed from the beginning; LoadSoundBank
 * runs LoadOne for a single bank, which normally waits until LoadAll is through. bankLoads_ links
 * the calls: it has an entry from the request until success, or for good after a failure, and the
 * IsLoading methods read it. The last part builds text banks out of the IES tables and uses NameOf
 * to give them back the spelling they were asked for in.
 */
#include "frontend/sound/BankLoader.h"

#include <algorithm>
#include <set>

#include "base/Format.h"
#include "base/Text.h"
#include "data/IES/IESClass.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Assets/StandIns.h"
#include "engine/Log.h"
#include "engine/Sound/Sounds.h"
#include "engine/Wait.h"
#include "frontend/assets/AssetBundleManager.h"
#include "frontend/sound/RuntimeManager.h"

using namespace engine;
using PELBRINZelkor::RuntimeManager::HasBankLoaded, PELBRINZelkor::RuntimeManager::LoadBank;

using Loader = PELBRINStudioBankAssetBundleLoader;
LAYOUT_CLASS(PELBRINStudioBankAssetBundleLoader);

bool Loader::ShowLog = true;

namespace {

Live<Loader> instance;

// Bundles are asked for in small letters: "Master" gives "soundbank/master".
Str BundleOf(std::string_view bank) { return Format("soundbank/{0}", ToLower(bank)); }

// False, with a line in the log, if there is no bank in it.
bool Take(const Load& load, const Str& bundle) {
  // One bank that throws ends the loop, and the bundle counts as failed even if banks before it
  // went through.
  try {
    for (const Ref<Asset>& bank : load.Assets) LoadBank(*bank);
    if (!load.Assets.empty()) return true;
    Log::Warning(Format("[PELBRIN] There is no bank in {0}.", bundle));
  } catch (const std::exception& error) {
    Log::Error(Format("[PELBRIN] {0}", error.what()));
  }
  return false;
}

}  // namespace

Ptr<Loader> Loader::instance() { return ::instance.get(); }

void Loader::Start() {
  // While one loader is held here, a further one neither takes its place nor starts a second
  // LoadAll.
  if (::instance) return;
  ::instance = this;
  StartRoutine(LoadAll(this));
}

Routine<Wait> Loader::LoadAll(Live<Loader> self) {
  auto untilReady = Wait::While([self] { return !AssetBundleManager::IsReady() || self->pauseFullLoading; });
  co_yield untilReady;
  std::vector<Str> bundles;
  // Each master bank brings two bundles: "Master" gives "soundbank/master" and
  // "soundbank/master.strings". They stand first in the list, and Take later follows its order.
  for (std::string_view bank : Split(self->MasterBanks, ',', true)) {
    bundles.push_back(BundleOf(bank));
    bundles.push_back(Format("{0}.strings", BundleOf(bank)));
  }
  const auto exceptions = Split(self->preloadExceptionPrefix, ',', true);
  for (std::string_view bank : Split(self->Banks, ',', true))
    if (std::none_of(exceptions.begin(), exceptions.end(), [&](std::string_view text) { return Contains(bank, text); }))
      bundles.push_back(BundleOf(bank));
  if (bundles.empty()) {
    Log::Error("[PELBRIN] Settings are not found.");
    co_return;
  }
  std::vector<Ref<Load>> loads;
  for (const Str& bundle : bundles) loads.push_back(AssetBundleManager::LoadAssetBundleAsync(bundle, AssetKind::Text));
  auto untilLoaded =
      Wait::While([loads] { return !std::all_of(loads.begin(), loads.end(), [](const auto& load) { return load->IsDone(); }); });
  co_yield untilLoaded;
  // A bundle that fails only leaves its line in the log; the others still load, and the loader
  // still counts as initialized.
  for (size_t i = 0; i < loads.size(); ++i) Take(*loads[i], bundles[i]);
  PELBRINZelkor::RuntimeManager::FinishAssetBundleBankLoading();
  // Lets the LoadOne routines that wait for the start go on, so it comes after the last bank.
  self->isInitialized_ = true;
}

void Loader::LoadSoundBank(const Str& bank) {
  if (bank.empty() || HasBankLoaded(bank) || bankLoads_.Find(bank)) return;
  // Set before the routine starts, so that a second call returns above and IsLoadingSoundBank is
  // already true while the routine waits; MusicLayer::PlayMusic asks it right after this call.
  bankLoads_[bank] = Is::Loading;
  StartRoutine(LoadOne(this, bank));
}
// The name is taken by value because the caller's string may be gone when the routine goes on
// after a wait.
Routine<Wait> Loader::LoadOne(Live<Loader> self, Str bank) {
  // Waits for the end of LoadAll, unless pauseFullLoading holds that back: then single banks load
  // without it.
  auto untilReady = Wait::While([self] { return !(self->pauseFullLoading || self->isInitialized_) || !AssetBundleManager::IsReady(); });
  co_yield untilReady;
  const Str bundle = BundleOf(bank);
  const Ref<Load> load = AssetBundleManager::LoadAssetBundleAsync(bundle, AssetKind::Text);
  auto untilLoaded = Wait::While([load] { return !load->IsDone(); });
  co_yield untilLoaded;
  const bool isLoaded = Take(*load, bundle);
  AssetBundleManager::UnloadAssetBundle(bundle);
  if (!isLoaded) {
    // The entry stays, so LoadSoundBank won't try this bank again, while IsLoadingSoundBank turns
    // false and whoever waits for the bank can go on.
    self->bankLoads_[bank] = Is::Failed;
    co_return;
  }
  PELBRINZelkor::RuntimeManager::FinishAssetBundleBankLoading();
  // With the entry gone, LoadSoundBank goes by HasBankLoaded alone.
  self->bankLoads_.Remove(bank);
  if (ShowLog) Log::Message(Format("[PELBRIN][Load][SoundBank] {0}", bank));
}

bool Loader::IsLoadingSoundBank(const Str& bank) const {
  const Is* load = bankLoads_.Find(bank);
  return load && *load == Is::Loading;
}
bool Loader::IsLoadingAnySoundBanks() const {
  return std::any_of(bankLoads_.begin(), bankLoads_.end(), [](const auto& each) { return each.second == Is::Loading; });
}
void Loader::UnloadSoundBank(const Str& bank) { PELBRINZelkor::RuntimeManager::UnloadBank(bank); }
void Loader::Clear() { PELBRINZelkor::RuntimeManager::ClearBanks(); }

// Finds "Master" for "master". A bank loaded on demand is found through bankLoads_, where LoadOne
// keeps its entry until the bundle has been read. An unknown name comes back as it is.
Str Loader::NameOf(std::string_view bundle) const {
  for (std::string_view bank : Split(MasterBanks, ',', true))
    if (EqualsIgnoreCase(bank, bundle)) return bank;
  for (std::string_view bank : Split(Banks, ',', true))
    if (EqualsIgnoreCase(bank, bundle)) return bank;
  for (const auto& [bank, is] : bankLoads_)
    if (EqualsIgnoreCase(bank, bundle)) return bank;
  return bundle;
}

// Banks that no file has, as the tables would have them.
namespace {

struct BankText {
  std::string text;
  std::set<Str> names;

  // An endless one sounds until it is stopped; all others end, also those that could go on.
  void Add(std::string_view event, std::string_view bus, sound::Role role, float near = 0, float far = 0, bool isEndless = false) {
    // Without a slash rfind gives npos, and npos + 1 wraps to 0, so "click" stays whole;
    // "event:/se/click" gives "click" too.
    const std::string_view name = event.substr(event.rfind('/') + 1);
    // Only the last part of the path is compared: of two events that share it, the first one wins.
    if (name.empty() || !names.insert(name).second) return;
    const Str path = Contains(event, "event:/") ? Str(event) : Str(Format("event:/{0}/{1}", bus, event));
    text += Format("{0} bus:/{1} {2} {3} {4}\n", path, bus, isEndless ? 0 : sound::Sounds::OfGame().SecondsOf(name, role), near, far);
  }
};

IES::RowList Rows(std::string_view table) {
  return IES::IESTableManager::Contains(table) ? IES::IESTableManager::GetTable(table)->Rows() : IES::RowList();
}

Ref<Asset> MakeBank(std::string_view, std::string_view name) {
  const auto bank = Ref<Asset>::New();
  bank->Name = Loader::instance() ? Loader::instance()->NameOf(name) : Str(name);
  BankText text;
  // The rows of "Sound" come first, so a sound that is in both tables keeps its own distances; 6
  // and 30 go only to names that are new.
  if (name == "master") {
    for (const Ptr<IES::IESClass> row : Rows("Sound"))
      text.Add(row->GetStringOrDefault("SoundName"), row->GetStringOrDefault("Bus", "se"), sound::Role::Effect,
               static_cast<float>(row->GetOrDefault("Near")), static_cast<float>(row->GetOrDefault("Far")), row->Category() == "Ambient");
    for (const Ptr<IES::IESClass> row : Rows("EffectSound")) text.Add(row->GetStringOrDefault("Sound"), "se", sound::Role::Effect, 6, 30);
  } else if (name.starts_with("bgm_")) {
    // Cuts off "bgm_": the bank "bgm_Town" gets the one event "event:/bgm/Town".
    text.Add(bank->Name.view().substr(4), "bgm", sound::Role::Music);
  } else {
    for (const Ptr<IES::IESClass> row : Rows("SoundBank"))
      for (const Str& each : IES::GetStringArray(*row, "BankNames"))
        if (EqualsIgnoreCase(each, name)) text.Add(row->ClassName(), "skilvoice", sound::Role::Voice);
    // An unknown name gives null. A name with ".strings" passes with an empty text, since LoadAll
    // asks for such a bundle with each master bank.
    if (text.text.empty() && !name.ends_with(".strings")) return {};
  }
  bank->Bytes = text.text;
  return bank;
}
const StandIns::Maker kBanks{AssetKind::Text, "soundbank", MakeBank};

}  // namespace
