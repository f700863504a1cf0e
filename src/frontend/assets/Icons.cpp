#include "frontend/assets/Icons.h"

#include "base/Format.h"
#include "base/Text.h"
#include "data/IES/IESClass.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/NameSource.h"
#include "engine/Drawing/DrawnSprites.h"
#include "engine/Log.h"
#include "frontend/assets/UITextureManager.h"

namespace UI {
namespace {

// Signs are drawn by their names; whatever is called otherwise is a portrait, or lies in a bundle.
const IES::NameSource kIcons("icon", [](std::string_view, std::string_view name) {
  return !name.starts_with("icon_") || engine::DrawnSprites::Has(name);
});

// The path's last part; empty, with a line in the log, if it has one only.
Str NameOf(const Str& path) {
  const size_t slash = path.view().rfind('/');
  if (slash != std::string_view::npos) return path.view().substr(slash + 1);
  engine::Log::Error(Format("Invalid assetBundlePath {0}", path));
  return "";
}

Ptr<IES::IESClass> FindJob(int32_t jobClassId) {
  const auto job = IES::IESTableManager::GetClass("Job", jobClassId);
  if (!job) engine::Log::Error(Format("Not Found Job Class. : {0}", jobClassId));
  return job;
}

}  // namespace

// Where nobody loads bundles, pictures are drawn by their names.
void RequestTexture(const Str& folder, const Str& name, TextureWidget texture, const TextureCallback& onComplete, float size) {
  if (!texture) return;
  if (const auto manager = UITextureManager::Ins())
    manager->ReqTexture(folder, name, texture, onComplete, size);
  else
    texture->Load(folder, name);
}
void RequestTexture(const IES::IESClass& row, TextureWidget texture, const TextureCallback& onComplete, float size) {
  RequestTexture(row.GetStringOrDefault("TexturePath"), row.GetStringOrDefault("Icon"), texture, onComplete, size);
}
void RequestTexture2(const Str& path, TextureWidget texture, float size) {
  if (const Str name = NameOf(path); !name.empty()) RequestTexture3(ToLower(path), name, texture, {}, size);
}
void RequestTexture3(const Str& bundle, const Str& name, TextureWidget texture, const TextureCallback& onComplete, float size) {
  if (!texture) return;
  if (const auto manager = UITextureManager::Ins())
    manager->ReqTexture3(bundle, name, texture, onComplete, size);
  else
    texture->Load(bundle, name);
}
void RequestTexture4(const Str& bundle, const Str& name, const TextureCallback& onComplete) {
  if (const auto manager = UITextureManager::Ins()) manager->ReqTexture4(bundle, name, onComplete);
}
void RequestTexture5(const Str& path, TextureWidget texture, const TextureCallback& onComplete, float size) {
  if (const Str name = NameOf(path); !name.empty()) RequestTexture3(ToLower(path), name, texture, onComplete, size);
}

void SetDungeonKeyIcon(std::string_view category, TextureWidget texture) {
  constexpr struct {
    std::string_view Category;
    const FixedIcon& Icon;
  } kKeys[]{{"DayofWeekDungeon", SetDayofWeekDungeonKeyIcon},
            {"InfiniteDungeon", SetInfiniteDungeonKeyIcon},
            {"GameMoneyDungeon", SetGameMoneyDungeonKeyIcon},
            {"CooperationDungeon", SetCooperationDungeonKeyIcon}};
  for (const auto& key : kKeys)
    if (key.Category == category) return key.Icon(texture);
  SetScenarioDungeonKeyIcon(texture);
}

void SetJobIcon(TextureWidget texture, int32_t jobClassId) {
  if (const auto job = FindJob(jobClassId)) RequestTexture(*job, texture);
}
void SetBaseJobIcon(TextureWidget texture, int32_t jobClassId) {
  const auto job = FindJob(jobClassId);
  if (!job) return;
  const IES::RowList line = IES::IESTableManager::GetByCategory("Job", job->Category());
  if (line.empty()) return engine::Log::Error(Format("Not Found FirstJob Class. : {0}", job->Category()));
  RequestTexture(*line.front(), texture);
}

Str FillIconName(const Str& iconName, const Str& job, int32_t gender) {
  std::string filled;
  std::string_view rest = iconName;
  for (size_t open; (open = rest.find('{')) != rest.npos;) {
    const size_t close = rest.find('}', open);
    if (close == rest.npos) break;
    const std::string_view key = rest.substr(open + 1, close - open - 1);
    filled += rest.substr(0, open);
    if (key == "gender") filled += gender == 2 ? "f" : "m";
    if (key == "job") {
      const auto row = IES::IESTableManager::GetClass("Job", job);
      if (row) filled += ToLower(row->Category());
    }
    rest.remove_prefix(close + 1);
  }
  return filled + std::string(rest);
}
void SetItemIconByJob(const Str& job, int32_t gender, const Str& iconName, const Str& texturePath, TextureWidget texture, float size) {
  if (!iconName.empty()) RequestTexture(texturePath, FillIconName(iconName, job, gender), texture, {}, size);
}
void SetItemIcon(const Str& job, int32_t gender, const IES::IESClass& row, TextureWidget texture, float size) {
  SetItemIconByJob(job, gender, row.GetStringOrDefault("Icon"), row.GetStringOrDefault("TexturePath"), texture, size);
}

}  // namespace UI
