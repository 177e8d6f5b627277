// One node of the skill tree: a skill, its place in the tree, and the frames that show it. It is as large as its frame.
#pragma once

#include "framework/sprites/RVBaseObject.h"
#include "gamedata/kinds/GE_HeroSkill.h"

class UIO_SkillTreeNode : public RVBaseObject {
public:
    Ref<GE_HeroSkill> skill;
    int column = 0, row = 0;
    bool isLocked = false;  // it cannot be trained yet
    Ref<RVBaseObject> nodeFrame;
    Ref<RVBaseObject> nodeFrameSelected;  // in its place while the node is selected

    float w() const override { return nodeFrame ? nodeFrame->w() : 1.0f; }
    float h() const override { return nodeFrame ? nodeFrame->h() : 1.0f; }
};
