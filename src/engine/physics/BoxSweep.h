// Finds the pairs of bounds that overlap, for the simulation: all of them in order from left to right, each compared
// with those that begin before it ends.
//
// Bullet's own search looks for pairs first and asks whether they may touch afterwards; a thousand splinters in one
// cloud give it hundreds of thousands. Here layers are asked first.
#pragma once

#include <btBulletDynamicsCommon.h>
#include <deque>
#include <vector>

class BoxSweep final : public btBroadphaseInterface {
public:
    btBroadphaseProxy* createProxy(const btVector3& low, const btVector3& high, int shapeType, void* object, int layer,
                                   int touchedLayers, btDispatcher* dispatcher) override;
    void destroyProxy(btBroadphaseProxy* proxy, btDispatcher* dispatcher) override;
    void setAabb(btBroadphaseProxy* proxy, const btVector3& low, const btVector3& high, btDispatcher*) override;
    void getAabb(btBroadphaseProxy* proxy, btVector3& low, btVector3& high) const override;
    void calculateOverlappingPairs(btDispatcher* dispatcher) override;
    btOverlappingPairCache* getOverlappingPairCache() override { return &pairs; }
    const btOverlappingPairCache* getOverlappingPairCache() const override { return &pairs; }

    // what nobody asks for
    void rayTest(const btVector3&, const btVector3&, btBroadphaseRayCallback&, const btVector3&,
                 const btVector3&) override {}
    void aabbTest(const btVector3&, const btVector3&, btBroadphaseAabbCallback&) override {}
    void getBroadphaseAabb(btVector3&, btVector3&) const override {}
    void printStats() override {}

private:
    struct Entry {
        float left, right;
        btBroadphaseProxy* proxy;
        bool isBody;  // not an obstacle; two obstacles never touch
    };

    void sort();
    void dropSeparated(btDispatcher* dispatcher);

    std::deque<btBroadphaseProxy> proxies;
    std::vector<btBroadphaseProxy*> freeProxies;
    std::vector<Entry> entries;  // nearly in order from the step before
    int proxiesMade = 0;
    btHashedOverlappingPairCache pairs;
};
