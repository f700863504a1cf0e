#include "client/Session/NoticeMsgUtil.h"

#include <vector>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Session/Globals.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"

namespace ClientLib {
namespace {

constexpr char kLogger[] = "NoticeMsgUtil";

// Replaces "[idspace:key]" or "[idspace:key:property]" by the value in the tables; other texts stay as they are.
Str Resolve(const Str& arg) {
  const std::string_view text = arg;
  if (!text.starts_with('[') || !text.ends_with(']')) return arg;
  const std::string_view reference = Trim(text, "[]");
  const auto parts = Split(reference, ':');
  if (parts.size() != 2 && parts.size() != 3) return arg;
  int32_t classId;
  const Ptr<IES::IESClass> row =
      TryParse(parts[1], classId) ? IES::IESTableManager::GetClass(parts[0], classId) : IES::IESTableManager::GetClass(parts[0], parts[1]);
  if (row) return IES::GetName(*row, parts.size() == 3 ? IES::Key(parts[2]) : IES::Key("Name"));
  Logger::Log::Warn(kLogger, "not found refClass - {0}", reference);
  return "";
}

}  // namespace

Str Models::NoticeMsgUtil::Parse(Ptr<IES::IESClass> noticeClass, const Seq<Str>& args) {
  if (!noticeClass) {
    Logger::Log::Error(kLogger, "noticeClass is null");
    return {};
  }
  const Str message = noticeClass->GetStringOrDefault("Message");
  const int32_t count = noticeClass->GetIntOrDefault("ArgsCount");
  if (args.empty()) return message;
  if (count != static_cast<int32_t>(args.size())) {
    Logger::Log::Debug(kLogger, "not matched args count - ArgsCount:{0}, argsList:{1}", count, args.size());
    return {};
  }
  std::vector<FormatArg> values;
  std::vector<Str> texts;
  for (const Str& arg : args) texts.push_back(Resolve(arg));
  for (const Str& text : texts) values.emplace_back(text);
  try {
    return FormatV(message, values.data(), values.size());
  } catch (const Error& error) {
    Logger::Log::Error(kLogger, "format error - msg:{0}, args:{1}, {2}", message, Join(", ", texts), error.Message());
    return {};
  }
}

Str Device::Language() { return Globals::Stowlet().GetStringByGlobal("Device_Language", "ko"); }

}  // namespace ClientLib
