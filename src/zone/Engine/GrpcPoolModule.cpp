#include "zone/Engine/GrpcPoolModule.h"

#include <chrono>

#include "base/Errors.h"
#include "base/Json.h"
#include "foundation/Logger/Log.h"
#include "services/WebRequestHelper/Http.h"

namespace ZoneServerLib::Modules {

namespace {

struct DaemonServerWebList {
  Seq<Str> GrpcList;
  FIELDS(GrpcList)
};

bool Read(const WebRequestHelper::HttpResponse& response, DaemonServerWebList& list) {
  if (response.Status != WebRequestHelper::ResponseStatus::Completed) return false;
  try {
    base::Json::Decode(response.Content, list);
    return response.StatusCode == WebRequestHelper::HttpStatusCode::OK;
  } catch (const FormatError&) {
    return false;
  }
}

}  // namespace

GrpcPoolModule::GrpcPoolModule(std::string configServerUri, std::string worldName, bool scaleOutFlag, Waits waits)
    : configServerUri_(std::move(configServerUri)), worldName_(std::move(worldName)), scaleOutFlag_(scaleOutFlag), waits_(waits) {}

void GrpcPoolModule::OnAdded(GameEngine&) {
  if (scaleOutFlag_) loop_.Start([this](const std::stop_token& stop) { return Refresh(stop); });
}

double GrpcPoolModule::Refresh(const std::stop_token& stop) {
  WebRequestHelper::HttpClient client(configServerUri_);
  client.DefaultHeaders.Add("Connection", "close");
  const auto exchange = client.Send({.Resource = "/daemon/grpc/" + worldName_});
  while (!exchange.Done()) {
    if (stop.stop_requested()) return 0;
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
  }

  DaemonServerWebList list;
  if (!Read(exchange.Response(), list)) {
    Logger::Log::Error("GrpcPoolModule", "config server response invalid.");
    return waits_.retry;
  }
  // An empty list means that the service doesn't know the endpoints yet.
  if (!list.GrpcList.empty()) {
    const std::lock_guard guard(lock_);
    addresses_ = {list.GrpcList.begin(), list.GrpcList.end()};
  }
  return waits_.refresh;
}

std::vector<std::string> GrpcPoolModule::GrpcList() const {
  const std::lock_guard guard(lock_);
  return addresses_;
}

}  // namespace ZoneServerLib::Modules
