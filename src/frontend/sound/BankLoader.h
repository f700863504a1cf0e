// Brings the banks of sounds from their bundles: at the start those that every sound needs, later single ones, such as a track's or a
// voice's.
#pragma once

#include "base/Fields.h"
#include "base/OrderedMap.h"
#include "base/Routine.h"
#include "engine/Ui/Layout.h"

struct PELBRINStudioBankAssetBundleLoader final : engine::Component {
  static Ptr<PELBRINStudioBankAssetBundleLoader> instance();  // null before the scene "Main" is there
  static bool ShowLog;

  bool pauseFullLoading = false;  // holds back what is loaded at the start
  // Names with commas between them. Other banks that hold one of the last texts in their names aren't loaded at the start.
  Str MasterBanks = "Master", Banks = "", preloadExceptionPrefix = "bgm_,voice_";
  FIELDS(pauseFullLoading, MasterBanks, Banks, preloadExceptionPrefix)

  // Nothing, if it is there, on its way, or has failed before.
  void LoadSoundBank(const Str& bank);
  bool IsLoadingSoundBank(const Str& bank) const;
  bool IsLoadingAnySoundBanks() const;
  void UnloadSoundBank(const Str& bank);
  void Clear();

  // As it was asked for: bundles have their names in small letters.
  Str NameOf(std::string_view bundle) const;

 private:
  void Start() override;
  static base::Routine<engine::Wait> LoadAll(engine::Live<PELBRINStudioBankAssetBundleLoader> self);
  static base::Routine<engine::Wait> LoadOne(engine::Live<PELBRINStudioBankAssetBundleLoader> self, Str bank);

  bool isInitialized_ = false;
  enum class Is : uint8_t { Loading, Failed };
  OrderedMap<Str, Is> bankLoads_;
};
