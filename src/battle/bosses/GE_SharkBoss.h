// The flying shark. It circles the battlefield, leans into the turns, and spares nobody below.
#pragma once

#include "battle/bosses/DeathThroes.h"
#include "battle/bosses/Menace.h"

class GE_SharkBoss : public Menace {
public:
    void init() override;
    void onStep() override;
    void fields(Fields& f) override;
    bool isBoss() const override { return true; }

    void doFeralBehaviour() override;
    void setAttackDisplay(bool rewind) override;
    void killUnit(GE_BaseUnit* killedBy) override;
    void updateShadowPosition() override;

private:
    void setTargetPositionByIndex();
    void bank();

    int _positionIndex = 0;     // of the place on its round that it flies to
    Vec3 _proxyTargetPosition;  // that place; what it steers to sweeps there in an arc
    bool knowsItsWay = false;
    Ref<SceneObject> sharkBody;
    float _bobSin = 0.0f;
    float _bank = 0.0f;  // degrees
    DeathThroes throes;
};
