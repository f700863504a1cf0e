#include "frontend/shell/ServerList.h"

#include "base/Dict.h"
#include "base/Format.h"
#include "base/Json.h"
#include "base/Text.h"
#include "client/Session/Globals.h"
#include "data/IES/IESTableManager.h"
#include "engine/Application.h"
#include "engine/Log.h"
#include "engine/PlayerPrefs.h"
#include "foundation/Stowlet/DefinitionWord.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "foundation/Util/StringParserNew.h"
#include "foundation/Util/VersionHelper.h"
#include "frontend/shell/ProjectEnvironments.h"
#include "services/WebRequestHelper/Http.h"

namespace ServerList {

using engine::Application::Version;
using engine::Log::Error;
using engine::Log::Message;
using IES::IESClass;
using WebRequestHelper::HttpClient;
using WebRequestHelper::HttpResponse;
using WebRequestHelper::HttpStatusCode;
using Action = IES::IESParseOptions::ResolveAction;

namespace {

constexpr IES::IESParseOptions kReplace{Action::Replace, Action::Replace, Action::Replace};
constexpr char kTable[] = "ServerList";

Str selected = "";

// How the JSON form names a world's values: "Vora_Name_ko", and just "Vora" for the last one.
struct Property {
  std::string_view suffix;
  const char* name;
};
constexpr Property kProperties[] = {{"_Name", "Name"}, {"_Name_ko", "Name_ko"}, {"_Name_jp", "Name_jp"}, {"", "WaitQueueService"}};

// The address of this version's list; empty, and logged, if there is none.
Str FindList(const HttpResponse& index) {
  if (index.StatusCode != HttpStatusCode::OK) {
    Error(Format("Version check CDN request error : {0}", index.StatusCode));
    return "";
  }
  if (index.Content.empty()) {
    Error("Version check CDN request error : content is empty.");
    return "";
  }
  Dict<Str, Str> lists;
  Json::Decode(index.Content, lists);
  const Str* url = lists.Find(Version);
  if (url && !url->empty()) return *url;
  Error(Format("Not found serverlist for current version  [curVersion : {0}, CDN Version : ]", Version));
  return "";
}

}  // namespace

Routine<engine::Wait> GetServerList() {
  if (ProjectEnvironments::ServerListUrl.empty()) co_return;
  Util::Version version;
  if (!Util::VersionHelper::TryParse(Version, version) || version < Util::Version{0, 1, 0}) {
    Message(Format("GetServerList - fail to appVersion : {0}", Version));
    co_return;
  }

  const auto index = HttpClient(std::string(ProjectEnvironments::ServerListUrl)).Send({});
  engine::Wait wait = engine::Wait::While([&index] { return !index.Done(); });
  co_yield wait;
  const Str url = FindList(index.Response());
  if (url.empty()) co_return;

  const auto list = HttpClient(std::string(url)).Send({});
  wait = engine::Wait::While([&list] { return !list.Done(); });
  co_yield wait;
  const HttpResponse& answer = list.Response();
  if (answer.StatusCode != HttpStatusCode::OK) {
    Error(Format("Server list CDN request error : {0}", answer.StatusCode));
  } else if (answer.Content.starts_with("<?xml")) {
    Message(Format("serverList Parse : {0}", IES::IESTableManager::ParseFromString(answer.Content, kReplace)));
  } else if (answer.Content.starts_with('{')) {
    ReadServerList(answer.Content);
  }
}

void ReadServerList(std::string_view json) {
  Dict<Str, Str> members;
  Json::Decode(json, members);
  bool isRandom = false;
  Str blocked = "";
  OrderedMap<Str, OrderedMap<std::string_view, Str>> worlds;
  for (const auto& [key, value] : members) {
    if (key == "RandomOrder") {
      isRandom = Util::StringParserNew::ToBool(value);
    } else if (key == "RegionBlockList") {
      blocked = value;
    } else {
      const Property* property = kProperties;
      while (!key.view().ends_with(property->suffix)) ++property;
      auto& world = worlds[Replace(key, property->suffix, "")];
      if (!value.empty()) world[property->name] = value;
    }
  }

  const auto table = Ref<IES::IESTable>::New(kTable);
  int32_t id = 0;
  for (const auto& [className, world] : worlds) {
    ++id;  // also for one without a name, which is left out
    const auto row = Ref<IESClass>::New(className, id);
    for (const char* name : {"Name", "Name_ko", "Name_jp"})
      if (const Str* text = world.Find(name); text && !row->ContainsKey("Name")) row->Set("Name", *text);
    if (!row->ContainsKey("Name")) continue;
    for (const auto& [name, text] : world)
      if (name != "Name") row->Set(name, text);
    table->AddClass(row);
  }
  IES::IESTableManager::AddTable(table, kReplace);
  engine::PlayerPrefs::SetInt("ServerListRandomOrder", isRandom);
  engine::PlayerPrefs::SetString("RegionBlockList", blocked);
  Message(Format("GetServerList - regionBlock: {0}", blocked));
}

void AddLocalServices() {
  const auto table = Local.WaitQueue.empty() ? nullptr : IES::IESTableManager::GetTable(kTable);
  if (!table || table->Rows().empty()) return;
  const IESClass& first = *table->Rows().front();
  IES::IESTableManager::ParseFromString(
      Format(R"(<idspace id="{0}"><class ClassId="{1}" ClassName="{2}" WaitQueueService="{3}" AssetBundleServer="{4}"/></idspace>)", kTable,
             first.ClassId(), first.ClassName(), Local.WaitQueue, Local.Bundles),
      {Action::Merge, Action::Merge, Action::Replace});
}

const Str& SelectedServerClassName() { return selected; }

void SelectedServerClassName(const Str& className) {
  if (className == selected) return;
  if (!IES::IESTableManager::Contains(kTable)) Error("Data Not Parsed!");
  const auto row = IES::IESTableManager::GetClass(kTable, className);
  Message(Format("SelectedServer {0}:{1}", row->ClassId(), row->ClassName()));
  selected = row->ClassName();
  ClientLib::Globals::Stowlet().Set(Stowlet::DefinitionWord::Device::LastSelectServer, selected);
}

}  // namespace ServerList
