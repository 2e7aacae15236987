#include "game/client/Prepare.h"

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/MoveAsideUnreadable.h"
#include "engine/data/KeyValueStore.h"
#include "engine/media/page/PageView.h"
#include "engine/media/sound/SoundSource.h"
#include "engine/motion/Motion.h"
#include "engine/net/Trust.h"
#include "engine/render/Render.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Ui.h"
#include "game/core/names/Constant.h"
#include "game/core/services/Settings.h"
#include "game/platform/LocalAccount.h"

using namespace Engine;

void PrepareGame(const DeviceSettings& device, const std::string& settings) {
  const auto phone = std::make_shared<LocalDevice>(device);
  Device::Use(phone);
  const std::string own = Device::Current().PathOf(Device::Folder::Private);
  for (const char* const file : {"/playing", "/preferences.json"}) Files::MoveAsideUnreadable(own + file);
  static const auto claim = Files::FileLock::TryLock(own + "/playing");
  if (!claim)
    throw std::runtime_error(
        "the game is already running with this data. Use --data FOLDER to start it for another player");
  Log::CatchCrashes(own + "/crash.txt");
  KeyValueStore::Open(own + "/preferences.json");
  WebPage::SetStorageFolder(own + "/pages");
  Halvo::Settings::Load(settings);
  // Cached drawings and films keep their names when their content changes, so a new content version clears the cache.
  if (const auto version = Halvo::Settings::Text("contentVersion"); !version.empty()) {
    CatchAndLog([&] { phone->ClearOutdatedCache("bin", version); });
  }
  // The settings come from a server on this machine.
  if (const auto pem = Halvo::Settings::Text("trustedCertificate"); !pem.empty()) {
    Trust::SetExtraCertificates(pem);
    phone->Connect(Device::Service::Account, std::make_shared<Halvo::LocalAccount>(own + "/account.json"));
    phone->Connect(Device::Service::SignIn, std::make_shared<Halvo::LocalSignIn>());
  }

  ComponentRegistry& kinds = ComponentRegistry::Instance();
  RegisterRenderTypes(kinds);
  RegisterUiTypes(kinds);
  RegisterMotionTypes(kinds);
  RegisterSoundTypes(kinds);
  RegisterPageTypes(kinds);
  SortingLayers::Set({Halvo::SortingLayerDefine::ALL.begin(), Halvo::SortingLayerDefine::ALL.end()});
}
