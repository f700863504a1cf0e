// Declares this folder's enumerations and types.
#pragma once

#include <cstdint>

namespace ServiceCommon {

enum class DaemonMode : int32_t;
enum class ChannelStatus : int32_t;
enum class EMarketServiceAction : int32_t;
enum class ServiceResponseCode : int32_t;
enum class EPlayWikiCategory : uint8_t;
struct ChannelInfo;
struct ChannelEndPointInfo;
struct SimpleChannelInfo;
struct DaemonInfo;
struct CashSimpleInfo;
struct WYQAccountInfo;
class FamilyCash;

namespace StringNames {
enum class EItemBorn : uint8_t;
enum class ChannelType : uint8_t;
enum class EWaitQueueState : int32_t;
}  // namespace StringNames

}  // namespace ServiceCommon
