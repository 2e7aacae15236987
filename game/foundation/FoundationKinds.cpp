#include "game/foundation/FoundationKinds.h"

#include "game/foundation/qnkit/AESCryptService.h"
#include "game/foundation/qnkit/LoggerManager.h"
#include "game/foundation/qnkit/SceneManager.h"
#include "game/foundation/qnkit/Screen.h"
#include "game/foundation/ui/GraphicEffects.h"

void AddFoundation(Engine::ComponentRegistry& kinds) {
  kinds.Add<QNKit::AESCryptService>("AESCryptService");
  kinds.Add<QNKit::AESCryptDemo>("AESCryptDemo");
  kinds.Add<QNKit::LoggerManager>("LoggerManager");
  kinds.Add<QNKit::LoggerSetupper>("LoggerSetupper");
  kinds.Add<QNKit::SceneManager>("SceneManager");
  kinds.Add<QNKit::QualityManager>("QualityManager");
  kinds.Add<QNKit::GameScreen>("GameScreen");
  kinds.Add<TobuKit::Ui::Outline>("RingOutline");  // "Outline" is the engine's, with eight copies
  kinds.Add<TobuKit::Ui::AutoDestructParticles>("AutoDestructParticles");
}
