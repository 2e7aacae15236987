#include "game/features/main/Vesk.h"

#include <filesystem>

#include "engine/device/Device.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/content/ContentLoader.h"
#include "game/content/InitFurnitureAsset.h"
#include "game/core/services/AppLogger.h"
#include "game/core/services/DirectoryUtility.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/URLConfiguration.h"
#include "game/platform/NativePlatformManager.h"
#include "game/protocol/ApiClient.h"
#include "game/ui/toolkit/UIConstant.h"

namespace Halvo {
namespace {

namespace fs = std::filesystem;

constexpr const char* OUTER_FURNITURE = "bundlefurniture";
constexpr int64_t LITTLE_SPACE = 512;  // MB
/// Pictures of the player's avatar. They can't be downloaded, only drawn again.
const std::vector<std::string> OWN_AVATAR{"self_cloth.key", "self_front.png", "self_front.meta", "self_back.png",
                                          "self_back.meta"};

std::string Public() { return PersistentDataPathUtility::GetPersistentDataPath(); }
std::string Private() { return PersistentDataPathUtility::GetSecretPersistentDataPath(); }
std::string Temporary() { return Device::Current().PathOf(Device::Folder::Cache); }

/// Runs a step whose failure must not prevent the game from starting.
template <class F> bool TryStep(std::string_view failure, F step) {
  try {
    step();
    return true;
  } catch (const std::exception& e) {
    Log::Error(failure, e.what());
    return false;
  }
}

/// The source is deleted even if copying has failed, because all of it can be created again.
void Move(const std::string& name, const std::string& from, const std::string& to, std::string_view direction) {
  const std::string source = from + "/" + name, target = to + "/" + name;
  if (!fs::exists(source)) return;
  TryStep(StringUtility::join(name, " to ", direction, " migration error :"), [&] {
    if (fs::exists(target)) return;
    if (fs::is_directory(source)) DirectoryUtility::Replace(source, target, false);
    else fs::copy_file(source, target);
  });
  TryStep("", [&] { fs::remove_all(source); });
}

void TrimTextures(const std::string& folder) {
  TryStep("Failed delete persistentDataPath/tex ", [&] {
    DirectoryUtility::DeleteContentFile(folder, OWN_AVATAR);
    if (!fs::is_directory(folder)) return;
    std::vector<std::string> folders;
    for (auto& entry : fs::directory_iterator(folder)) {
      if (entry.is_directory()) folders.push_back(entry.path());
    }
    for (auto& path : folders) fs::remove_all(path);
  });
  TryStep("Failed Create persistentDataPath/tex ", [&] { fs::create_directories(folder); });
}

void LogStep(const char* place) { Engine::Log::Breadcrumb("Init", {{"key", place}}); }

}  // namespace

void Vesk::OnStart() {
  using Local = LocalPreferences;
  Local::LastStartUpProgress.Set(Local::CurrentStartUpProgress.Get());
  Local::LastStartUpStatus.Set(Local::CurrentStartUpStatus.Get());
  Local::CurrentStartUpProgress.Set(StartUpProgress::Launch);
  Local::CurrentStartUpStatus.Set(StartUpStatus::NonError);
  LogStep("Vesk.Start start");

  for (const auto font : {UIConstant::FontNameArial, UIConstant::FontNameHiragino, UIConstant::FontNameHiraginoBold,
                          UIConstant::FontNameVesk}) {
    UIConstant::LoadFont(font);
  }
  Logger::Initialize({LoggerType::AppLogger, LoggerType::ClientVeskClient});
  ApiClient::Instance().Client.emplace(URLConfiguration::APIUrl());
  NativePlatformManager::Instance().Init(
      {*_mainPresenter, [root = _mainPresenter](CommandRef command) { root->ExecuteCommand(std::move(command)); }},
      {*_mainPresenter, [root = _mainPresenter](std::string text) {
         root->Pipe(ProjectScene::CommonUI(), "ShowErrorToast", std::move(text));
       }});
  LogStep("Vesk.Start 1");

  if (Public() != Private()) {
    Move("ab", Private(), Public(), "public");
    Move("tex", Private(), Public(), "public");
    Move("logs", Public(), Private(), "private");
    Move("time.dic", Public(), Private(), "private");
  }
  LogStep("Vesk.Start 2");
  TrimTextures(Public() + "/tex");
  const auto free = NativePlatformManager::Instance().GetDiscFreeSpaceMB();
  if (free && *free < LITTLE_SPACE) {
    Engine::Log::Breadcrumb("Init", {{"key", "AutoCacheClear"}, {"discFreeSpaceMB", std::to_string(*free)}});
    TryStep("Failed AutoCacheClear: ", AutoCacheClear);
  }
  LogStep("Vesk.Start end");
}

void Vesk::AutoCacheClear() {
  AppLogger::Instance().Debug("AutoCacheClear");
  DirectoryUtility::DeleteContentDirectory(Public() + "/ab", {"faq", "gacha", "sound", OUTER_FURNITURE});
  DirectoryUtility::DeleteContentFileStartsWith(Public() + "/ab/area", "thumb_area_thumbnail_");
  const std::string temporary = Temporary();
  DirectoryUtility::Delete(temporary + "/tex", false);
  DirectoryUtility::Delete(temporary + "/logs", false);  // copies for mails to the support desk
  std::vector<fs::path> numberedFolders;
  for (auto& entry : fs::directory_iterator(temporary)) {
    if (entry.is_directory() && IsNumber(entry.path().filename().string())) numberedFolders.push_back(entry.path());
  }
  for (auto& path : numberedFolders) fs::remove_all(path);
}

bool Vesk::IsNumber(std::string_view text) {
  if (text.starts_with('-')) text.remove_prefix(1);
  return !text.empty() && text.find_first_not_of("0123456789") == text.npos;
}

void Vesk::DeleteContentCache() {
  for (const char* name : {"/ab", "/tex"}) DirectoryUtility::Delete(Private() + name, false);
  DirectoryUtility::DeleteContentDirectory(
      Public() + "/ab", {"faq", "gacha", OUTER_FURNITURE, "npc", "animalavatar", "sound", "fishing", "area"});
  DirectoryUtility::Delete(Temporary() + "/tex", false);
  DirectoryUtility::Delete(Public() + "/fbs", false);
  DirectoryUtility::DeleteContentFile(Public() + "/ab/furniture", InitFurnitureAsset());
}

REGISTER_COMPONENT(Vesk);

}  // namespace Halvo
