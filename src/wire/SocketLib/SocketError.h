// Why a connection failed or ended: the system's error number.
#pragma once

#include <cstdint>
#include <string_view>

namespace SocketLib {

enum class SocketError : int32_t { Success = 0 };

// "Success", "ECONNREFUSED", ...
std::string_view NameOf(SocketError error);

}  // namespace SocketLib
