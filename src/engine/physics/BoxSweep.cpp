/*
 * Keeps one entry per proxy, sorted by the left end of its bounds, and fills Bullet's pair cache
 * from them. setAabb changes only the proxy; the next calculateOverlappingPairs drops the pairs
 * that came apart, copies the new ends into the entries, sorts them and sweeps for new pairs.
 */
#include "engine/physics/BoxSweep.h"

#include <algorithm>

btBroadphaseProxy* BoxSweep::createProxy(const btVector3& low, const btVector3& high, int, void* object, int layer,
                                         int touchedLayers, btDispatcher*) {
    // A deque leaves its elements where they are as it grows, so the proxies handed out stay
    // valid.
    if (freeProxies.empty()) freeProxies.push_back(&proxies.emplace_back());
    btBroadphaseProxy* const proxy = freeProxies.back();
    freeProxies.pop_back();
    *proxy = btBroadphaseProxy(low, high, object, layer, touchedLayers);
    // A reused proxy gets a new number too; the hashed pair cache finds its pairs by these.
    proxy->m_uniqueId = ++proxiesMade;
    const bool isBody = btRigidBody::upcast(static_cast<const btCollisionObject*>(object)) != nullptr;
    entries.push_back({low.x(), high.x(), proxy, isBody});
    return proxy;
}

void BoxSweep::destroyProxy(btBroadphaseProxy* proxy, btDispatcher* dispatcher) {
    // The pairs point to the proxy, so they must go before it can be handed out again.
    pairs.removeOverlappingPairsContainingProxy(proxy, dispatcher);
    entries.erase(std::ranges::find(entries, proxy, &Entry::proxy));
    freeProxies.push_back(proxy);
}

void BoxSweep::setAabb(btBroadphaseProxy* proxy, const btVector3& low, const btVector3& high, btDispatcher*) {
    proxy->m_aabbMin = low;
    proxy->m_aabbMax = high;
}

void BoxSweep::getAabb(btBroadphaseProxy* proxy, btVector3& low, btVector3& high) const {
    low = proxy->m_aabbMin;
    high = proxy->m_aabbMax;
}

void BoxSweep::calculateOverlappingPairs(btDispatcher* dispatcher) {
    dropSeparated(dispatcher);
    sort();
    for (auto entry = entries.begin(); entry != entries.end(); ++entry) {
        const btBroadphaseProxy& proxy = *entry->proxy;
        // Sorted by left end, so the first one beyond the right end finishes the search: with
        // bounds from 0 to 2, others that begin at 1 and 2 are compared, and one at 3 stops it.
        for (auto other = entry + 1; other != entries.end() && other->left <= entry->right; ++other) {
            if (!(entry->isBody || other->isBody) ||
                !(proxy.m_collisionFilterMask & other->proxy->m_collisionFilterGroup))
                continue;
            if (TestAabbAgainstAabb2(proxy.m_aabbMin, proxy.m_aabbMax, other->proxy->m_aabbMin,
                                     other->proxy->m_aabbMax))
                pairs.addOverlappingPair(entry->proxy, other->proxy);
        }
    }
}

void BoxSweep::sort() {
    for (Entry& entry : entries) {
        entry.left = entry.proxy->m_aabbMin.x();
        entry.right = entry.proxy->m_aabbMax.x();
    }
    // Insertion sort, cheap while little has changed places: of left ends 1, 4, 3 only the 4 moves
    // up.
    for (size_t index = 1; index < entries.size(); ++index) {
        const Entry entry = entries[index];
        size_t place = index;
        for (; place > 0 && entries[place - 1].left > entry.left; --place) entries[place] = entries[place - 1];
        entries[place] = entry;
    }
}

void BoxSweep::dropSeparated(btDispatcher* dispatcher) {
    btBroadphasePairArray& all = pairs.getOverlappingPairArray();
    // Backwards, because the cache fills a hole with its last pair, and that one has been looked
    // at already.
    for (int index = all.size(); index-- > 0;) {
        const btBroadphaseProxy &one = *all[index].m_pProxy0, &other = *all[index].m_pProxy1;
        if (!TestAabbAgainstAabb2(one.m_aabbMin, one.m_aabbMax, other.m_aabbMin, other.m_aabbMax))
            pairs.removeOverlappingPair(all[index].m_pProxy0, all[index].m_pProxy1, dispatcher);
    }
}
