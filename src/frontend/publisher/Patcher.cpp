/*
 * Drives the patcher object of the phone by operation names and turns its callbacks into the
 * shared `Reported` state. Connect has to find `patcher` first; until then Call only logs an
 * error. Call puts the activity in front of an operation's values and a listener behind them, and
 * what the listener hears is copied and handed to Report on the main thread. Changed settings
 * reach the patcher only when Init or ValidateResource builds a new configuration from them.
 */
#include "frontend/publisher/Patcher.h"

#include <filesystem>
#include <string>
#include <vector>

#include "base/Format.h"
#include "base/Text.h"
#include "engine/Application.h"
#include "engine/Device/Platform.h"
#include "engine/Log.h"
#include "engine/MainThread.h"
#include "frontend/publisher/Sdk.h"

using engine::PlatformObject, engine::PlatformValue;

namespace Patcher {
namespace {

Ref<PlatformObject> patcher;

// A result's values, which come on the patcher's threads: numbers, texts, and lists as "base|extra".
class Results {
 public:
  // Copies every text, since the object is captured by a task for the main thread and outlives the
  // callback that brought the values.
  explicit Results(const PlatformObject::Values& values) {
    for (const PlatformValue& value : values) all_.push_back({value.Whole, std::string(value.Text.view())});
  }
  size_t Count() const { return all_.size(); }
  // Reading past the end gives 0, and Text gives an empty text, so Report may ask for a position
  // that a shorter answer lacks: Error(12) on ten values simply finds no failure.
  int64_t Number(size_t at) const { return at < all_.size() ? all_[at].Number : 0; }
  const std::string& Text(size_t at) const {
    static const std::string none;
    return at < all_.size() ? all_[at].Text : none;
  }
  // Code 0 means no failure. Otherwise the message is the value right behind the code, so Error(1)
  // reads the code at 1 and its text at 2.
  std::optional<Failure> Error(size_t at) const {
    return Number(at) ? std::optional(Failure{static_cast<int32_t>(Number(at)), Text(at + 1)}) : std::nullopt;
  }
  // Names and what belongs to each, as far as both go.
  template <class V, class F>
  Dict<Str, V> Map(size_t names, F read) const {
    Dict<Str, V> map{empty};
    if (Text(names).empty() || Text(names + 1).empty()) return map;
    const auto keys = Split(Text(names), '|'), values = Split(Text(names + 1), '|');
    // Stops at the shorter list: "a|b|c" with "1|2" gives a and b only.
    for (size_t i = 0; i < std::min(keys.size(), values.size()); ++i) map.Set(keys[i], read(values[i]));
    return map;
  }

 private:
  struct Value {
    int64_t Number;
    std::string Text;
  };
  std::vector<Value> all_;
};

void ReadGroups(const Results& results, size_t at) {
  // The view points into the middle of a longer text and has no end mark of its own, which atoll
  // needs; hence the copy. Text that is no number counts as 0.
  Reported.Groups = results.Map<int64_t>(at, [](std::string_view version) { return std::atoll(std::string(version).c_str()); });
}
void ReadSizes(const Results& results, size_t at) {
  Reported.Total = static_cast<uint64_t>(results.Number(at)), Reported.Done = static_cast<uint64_t>(results.Number(at + 1));
}
// A negative number means that there is no status. ValuesOf uses -1 in this way for a status
// object that is null.
template <class Status>
std::optional<Status> StatusAt(const Results& results, size_t at = 0) {
  return results.Number(at) < 0 ? std::nullopt : std::optional(static_cast<Status>(results.Number(at)));
}
// Older patchers report an object, whose values these are.
PlatformObject::Values ValuesOf(std::string_view what, PlatformObject& result) {
  // Code, then message: the places from which Error(0) reads them.
  if (what == "onError") return {result.Call("getCode"), result.Call("getMessage")};
  const auto status = [&](const char* name) {
    const Ref<PlatformObject> object = result.Call(name).Object;
    return object ? object->Call("getCode") : PlatformValue(-1);
  };
  // The order is what Report expects of "onResult" and "onProgress": build at 0, files at 1, then
  // total before done from 2 on.
  return {status("getBuildStatus"), status("getPatchStatus"), result.Call("getTotalByte"), result.Call("getDownloadedByte")};
}

// Each operation has its own layout of values, and a name that isn't listed changes nothing. Where
// Error is assigned, an answer without a failure also clears the one before.
void Report(std::string_view what, const Results& results) {
  if (what == "onInit") {
    Reported.IsReady = results.Number(0) != 0;
    Reported.Error = results.Error(1);
  } else if (what == "onCheckBuild") {
    Reported.Build = StatusAt<BuildStatus>(results);
    Reported.Error = results.Error(1);
  } else if (what == "onCheckResourceProgress" || what == "onValidateResourceProgress" || (what == "onProgress" && results.Count() == 2)) {
    // "onProgress" comes here only with exactly two values. With any other count, such as the four
    // that ValuesOf makes, it falls through to the branch that it shares with "onResult".
    Reported.Verified = static_cast<int32_t>(results.Number(0)), Reported.ToVerify = static_cast<int32_t>(results.Number(1));
  } else if (what == "onCheckResource") {
    // The whole download in four numbers, then the part that is under way.
    ReadSizes(results, 1);
    // Names at 9, versions at 10. Value 11 isn't read, and the failure starts at 12.
    ReadGroups(results, 9);
    Reported.Error = results.Error(12);
    Reported.Resources = StatusAt<PatchStatus>(results);
  } else if (what == "onDownloadProgress") {
    // Here the first four values are passed over: total and done are at 4 and 5, group names at 8
    // and versions at 9.
    ReadSizes(results, 4);
    ReadGroups(results, 8);
  } else if (what == "onComplete") {
    // Replaces the whole list, while "onFileDownloaded" and "onDownloaded" add to it file by file.
    Reported.Files = results.Map<Str>(0, [](std::string_view path) { return Str(path); });
    Reported.Error = results.Error(3);
    // Set after a failure as well as a success, so `Error` tells which of them it was.
    Reported.IsOver = true;
  } else if (what == "onCheckPatchVersion") {
    Reported.Error = results.Error(1);
    Reported.Resources = StatusAt<PatchStatus>(results);
  } else if (what == "onValidateResource" || what == "onError") {
    Reported.Error = results.Error(0);
    Reported.IsOver = true;
  } else if (what == "onFileDownloaded" || what == "onDownloaded") {
    for (const auto& [name, path] : results.Map<Str>(0, [](std::string_view path) { return Str(path); })) Reported.Files.Set(name, path);
  } else if (what == "onResult" || what == "onProgress") {
    Reported.Build = StatusAt<BuildStatus>(results);
    Reported.Resources = StatusAt<PatchStatus>(results, 1);
    ReadSizes(results, 2);
  } else if (what == "onStop") {
    Reported.Resources = PatchStatus::Paused;
  }
}

// Used both for the configuration and for Folder's fallback, so that the two agree on the place.
Str Root() { return Settings.FileRoot.empty() ? engine::Application::SavedPath : Settings.FileRoot; }

// The order of arguments is activity, the operation's own values, listener: groups "a|b" with
// verification go out as activity, "a|b", true, listener. With `answers` false there is no
// listener, and nothing comes into `Reported`.
void Call(const char* operation, PlatformObject::Values values = {}, bool answers = true) {
  if (!patcher) return engine::Log::Error("ZQXPatcher: Error, missing config to start.");
  values.insert(values.begin(), WYQA::Activity());
  if (answers)
    values.push_back(engine::Platform::Listen([](std::string_view what, const PlatformObject::Values& results) {
      const Ref<PlatformObject> object = results.empty() ? nullptr : results[0].Object;
      // The captures are made right here, on the patcher's thread: the object's getters are called
      // and all texts copied before the task is queued, so the main thread never touches the
      // patcher's object.
      engine::RunOnMainThread(
          [what = std::string(what), results = Results(object ? ValuesOf(what, *object) : results)] { Report(what, results); });
    }));
  patcher->Call(operation, values);
}
// Without groups no argument is added at all, not even an empty text; with two of them it is one
// text such as "a|b".
PlatformObject::Values Groups(const Seq<Str>& groups) {
  if (groups.empty()) return {};
  return {Str(Join("|", groups))};
}

// By which the phone knows the program.
Str AppId() {
  // The activity is asked only when no name is set. If there is no activity either, the name stays
  // empty.
  const Ref<PlatformObject> activity = Settings.PackageName.empty() ? WYQA::Activity().Object : nullptr;
  return activity ? activity->Call("getPackageName").Text : Settings.PackageName;
}
// Null if there is no such class.
Ref<PlatformObject> Configuration() {
  const auto settings = engine::Platform::Find("corvane.ZQXPatcherConfig");
  const auto config = settings ? settings->Call("new").Object : nullptr;
  if (!config) return nullptr;
  const auto set = [&](const char* operation, const PlatformValue& value) { config->Call(operation, {value}); };
  set("setDebugMode", Settings.DebugMode);
  set("setAppId", AppId());
  set("setAutoMoveToMarket", Settings.AutoMoveToMarket);
  set("setAllowCellular", Settings.AllowsCellular);
  set("setFileRoot", Root());
  set("setLanguage", Settings.Language);
  set("setTextureFormat", Settings.TextureFormat);
  set("setQualityLevel", Settings.QualityLevel);
  set("setStreamingAssetsPath", engine::Application::DataPath);
  set("setStorageRate", Settings.StorageRate);
  set("setUseNewApi", true);
  if (Settings.MaxDownload > 0) set("setConcurrentNumber", Settings.MaxDownload);
  // Only these messages are left out when empty; language and texture format are passed on in any
  // case.
  for (const auto& [operation, text] :
       {std::pair("setDownloadCompletedMessage", Settings.CompletedMessage),
        std::pair("setDownloadProgressMessage", Settings.ProgressMessage), std::pair("setDownloadFailedMessage", Settings.FailedMessage)})
    if (!text.empty()) set(operation, text);
  return config;
}

struct PhonePatcher final : IPatcher {
  void Init() override {
    // The configuration goes in before "init" is called. It is null if its class isn't found, and
    // is handed over even so.
    if (patcher) patcher->Call("setConfig", {Configuration()});
    Call("init");
  }
  void CheckBuild() override { Call("checkBuild"); }
  void CheckResource() override { Call("checkResource"); }
  void StartDownload() override { Call("startDownload"); }
  void ResumeDownload() override { Call("resumeDownload"); }
  Str Folder() const override {
    // Asks for the platform's own bundle file and takes the folder around it:
    // "/x/AssetBundlesAndroid" gives "/x". If the patcher knows no such file, the path is put
    // together from the root.
    const Str path = GetFilePath(IsIPhone ? "AssetBundlesiOS" : "AssetBundlesAndroid");
    return path.empty() ? Str(Format("{0}/PUB/Resource", Root())) : Str(std::filesystem::path(path.view()).parent_path().string());
  }
};

}  // namespace

void Connect() {
  static PhonePatcher ofThePhone;
  patcher = IsPhone() ? engine::Platform::Find("corvane.ZQXPatcher") : nullptr;
  if (patcher) {
    Current = &ofThePhone;
  } else if (Current == &ofThePhone) {
    // Cleared only if it is this patcher, so that one set from elsewhere stays.
    Current = nullptr;
  }
}

void CheckResource(const Seq<Str>& groups, bool needVerify) {
  auto values = Groups(groups);
  values.push_back(needVerify);
  Call("checkResource", values);
}
void CheckPatchVersion(const Seq<Str>& groups) { Call("checkPatchVersion", Groups(groups)); }
void CheckVersion(const Seq<Str>& groups, bool needVerify) {
  auto values = Groups(groups);
  values.push_back(needVerify);
  Call("checkVersion", values);
}
// Passes a configuration built anew from the present settings, not the one that Init gave.
void ValidateResource() { Call("validateResource", {Configuration()}); }
void StopDownload() { Call("stopDownload"); }
void RemoveAllPatch() { Call("removeAllPatch", {}, false); }
void MoveToMarket() { Call("moveToMarket", {}, false); }

Seq<Str> GetFileList() {
  Seq<Str> files{empty};
  // Asked without activity or listener: the list is the return value itself, and `Reported` isn't
  // touched.
  const Str list = patcher ? patcher->Call("getFileList").Text : Str();
  for (const std::string_view file : Split(list.view(), '|'))
    if (!file.empty()) files.Add(file);
  return files;
}
void SetFileList(const Seq<Str>& files) {
  // An empty list isn't passed on, so it can't be used to clear one that was set before.
  if (patcher && !files.empty()) patcher->Call("setFileList", {Str(Join("|", files))});
}
Str GetFilePath(std::string_view name) {
  // One leading slash is taken off, so "/ui/a" asks for "ui/a", and "/" alone counts as no name.
  if (name.starts_with('/')) name.remove_prefix(1);
  return patcher && !name.empty() ? patcher->Call("getFilePath", {WYQA::Activity(), Str(name)}).Text : Str("");
}

}  // namespace Patcher
