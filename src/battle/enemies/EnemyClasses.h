#pragma once

void registerEnemyClasses();  // for templates
