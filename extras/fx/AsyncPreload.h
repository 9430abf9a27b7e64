#pragma once
// FXManager::PreloadFX for games that fetch effects while a battle goes on, and mustn't wait for the disk. This game
// loads all effects of its units before the battle begins.

#include "engine/time/Routine.h"

#include <string>

Engine::Routine PreloadFXAsync(std::string id);
