// Tells the templates which classes battles are made of.
#pragma once

void registerBattleClasses();
