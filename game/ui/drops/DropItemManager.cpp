#include "game/ui/drops/DropItemManager.h"

#include "game/core/services/Logger.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

void DropItemManager::Initialize() {
  if (_pool) return;
  _pool = Node::Create("dropItem_pool", &Host()).Add<DropItemPool>();
  _pool->SetTemplate(UIComponentFactory::Make<DropItemView>("hud/DropItem"));
}

Task<bool> DropItemManager::Load() {
  if (_pool) co_await _pool->Preload(10, 5);
  else Log::Error("DropItemManager not initialized.");
  co_await NextFrame();
  _isLoaded = true;
  co_return true;
}

DropItemView* DropItemManager::GetDropItemView() {
  if (_pool) return &_pool->Rent();
  Log::Error("error GetDropItemView _pool == null");
  return nullptr;
}

void DropItemManager::ReturnDropItemView(DropItemView& icon) {
  if (!_pool) return;
  if (_pool->Contains(icon)) return Log::Debug("this dropItem exists pool!!:  ", icon.Host().Name);
  icon.Reset();
  _pool->Return(icon);
}

void DropItemManager::Shrink() {
  if (_pool) _pool->Shrink(20);
}

void DropItemManager::Remove() {
  if (_pool) _pool->Host().Destroy();
}

}  // namespace Halvo
