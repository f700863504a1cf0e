// Fetches files without stopping the frame.
#pragma once

#include "base/Routine.h"
#include "base/Str.h"
#include "engine/Wait.h"

struct DownloadTextRequest : Counted {
  const Str baseUrl, resource;  // the address is both together, as they are
  const uint64_t length;        // 0: nobody knows, but it isn't long
  bool isDone = false;          // with or without success
  Str bytes;
  Str error;  // absent after a success

  DownloadTextRequest(const Str& base, const Str& name, uint64_t size = 0) : baseUrl(base), resource(name), length(size) {}
};

class IDownloadMethod {
 public:
  // The caller runs the routine and waits for the request's isDone.
  virtual Routine<engine::Wait> Download(const Ref<DownloadTextRequest>& request) = 0;
  virtual void Cleanup() = 0;

 protected:
  ~IDownloadMethod() = default;
};

class HttpDownloadMethod final : public IDownloadMethod {
 public:
  Routine<engine::Wait> Download(const Ref<DownloadTextRequest>& request) override;
  void Cleanup() override {}
};
