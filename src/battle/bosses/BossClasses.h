#pragma once

void registerBossClasses();  // for templates
