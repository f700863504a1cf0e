#include "frontend/shell/StoredToken.h"

#include <fcntl.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <unistd.h>

#include <memory>
#include <string>

#include "base/Format.h"
#include "client/Session/Globals.h"
#include "engine/Application.h"
#include "engine/Device/Files.h"
#include "engine/Log.h"
#include "foundation/Stowlet/DefinitionWord.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"

namespace StoredToken {

using Stowlet::EKeyType;
using Stowlet::DefinitionWord::Device::AccssTkn, Stowlet::DefinitionWord::Device::AccssTknExTime;

namespace {

constexpr int kKey = 32, kNonce = 12, kTag = 16;  // bytes

Stowlet::Kv7InternalStorage& Settings() { return ClientLib::Globals::Stowlet(); }
const uint8_t* Bytes(std::string_view text) { return reinterpret_cast<const uint8_t*>(text.data()); }
uint8_t* Bytes(std::string& text) { return reinterpret_cast<uint8_t*>(text.data()); }

// Made when it is first needed. Empty if it can't be kept.
std::string Key() {
  if (engine::Application::SavedPath.empty()) return {};
  const Str path = Format("{0}/token.key", engine::Application::SavedPath);
  if (const Str key = engine::Files::Read(path); key.size() == kKey) return std::string(key);
  std::string key(kKey, '\0');
  engine::Files::Delete(path);
  const int file = RAND_bytes(Bytes(key), kKey) == 1 ? open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600) : -1;
  if (file < 0) return {};
  const bool isKept = write(file, key.data(), kKey) == kKey;
  close(file);
  return isKept ? key : std::string();
}

// AES-256-GCM, one way or the other. For sealed text the tag is read, else written. False: it was sealed with another key, or changed.
bool Crypt(bool seals, const std::string& key, std::string_view nonce, std::string& text, std::string& tag) {
  const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  std::string result(text.size(), '\0');
  int done = 0, rest = 0;
  const bool isDone = EVP_CipherInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, Bytes(std::string_view(key)), Bytes(nonce), seals) &&
                      EVP_CipherUpdate(cipher.get(), Bytes(result), &done, Bytes(std::string_view(text)), static_cast<int>(text.size())) &&
                      (seals || EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, kTag, tag.data())) &&
                      EVP_CipherFinal_ex(cipher.get(), Bytes(result) + done, &rest) &&
                      (!seals || EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, kTag, tag.data()));
  text = result;
  return isDone;
}

std::string ToHex(std::string_view bytes) {
  constexpr char kDigits[] = "0123456789abcdef";
  std::string hex;
  for (const char byte : bytes) {
    hex += kDigits[static_cast<uint8_t>(byte) >> 4];
    hex += kDigits[byte & 15];
  }
  return hex;
}
std::string FromHex(std::string_view hex) {
  const auto digit = [](char c) { return c >= 'a' && c <= 'f' ? c - 'a' + 10 : c >= '0' && c <= '9' ? c - '0' : 0; };
  std::string bytes;
  for (size_t i = 0; i + 1 < hex.size(); i += 2) bytes += static_cast<char>(digit(hex[i]) << 4 | digit(hex[i + 1]));
  return bytes;
}

}  // namespace

Str Load() {
  const Str sealed = Settings().Has(EKeyType::Global, AccssTkn) ? Settings().GetStringByGlobal(AccssTkn, "") : Str("");
  const std::string bytes = FromHex(sealed), key = Key();
  if (bytes.size() <= kNonce + kTag || key.empty()) return "";
  std::string tag = bytes.substr(kNonce, kTag), token = bytes.substr(kNonce + kTag);
  return Crypt(false, key, std::string_view(bytes).substr(0, kNonce), token, tag) ? Str(token) : Str("");
}

void Save(const Str& token) {
  const std::string key = Key();
  std::string nonce(kNonce, '\0'), tag(kTag, '\0'), text(token);
  if (key.empty() || RAND_bytes(Bytes(nonce), kNonce) != 1 || !Crypt(true, key, nonce, text, tag)) return Delete();
  Settings().Set(AccssTkn, ToHex(nonce + tag + text));
}

void Delete() {
  for (const char* name : {AccssTkn, AccssTknExTime}) Settings().Delete(EKeyType::Global, name);
}

int64_t ExpiresAt() {
  return Settings().Has(EKeyType::Global, AccssTknExTime) ? Settings().Get<int64_t>(EKeyType::Global, AccssTknExTime) : 0;
}
void ExpiresAt(int64_t ticks) { Settings().Set(AccssTknExTime, ticks); }

}  // namespace StoredToken
