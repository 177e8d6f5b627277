// A box that rays and bodies hit; part of its object, turned and scaled with it.
#pragma once

#include <string>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class BoxCollider : public Component {
public:
    std::string name;  // its own, besides the object's; screens know their controls by it

    Vec3 center() const { return ownCenter; }
    Vec3 size() const { return ownSize; }
    void setCenter(Vec3 center);
    void setSize(Vec3 size);

    void onEnable() override;
    void onDisable() override;
    void onDestroy() override;
    void onMoved() override;
    void fields(Fields& f) override;

private:
    Vec3 ownCenter;
    Vec3 ownSize{1.0f};
};
