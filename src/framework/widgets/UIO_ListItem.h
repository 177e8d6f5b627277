// A row of a list: a frame with a title. Some rows open at a tap, and grow to show more.
#pragma once

#include <string_view>

#include "framework/screens/UIO_SlicedPanel.h"

class UIO_ListItem : public RVBaseObject {
public:
    // Its frame, once. Its place is the middle of it.
    void buildPanel(std::string_view title, float width, float height, const Color& color);
    void buildBox(std::string_view title, float width, const Color& titleColor);  // which can grow, below its title bar
    void setColor(const Color& color);                                            // of the frame, not of its title
    UIO_SlicedPanel& header() const { return *headerObj; }

    bool isExpanded = false;
    float expansionLevel() const { return openness; }  // 0 closed, 1 open

    float w() const override { return headerObj ? headerObj->w() : 1.0f; }
    float h() const override { return height; }
    BoxCollider* addCustomBoxCollider() override;
    void onStep() override;

protected:
    void takePanel(UIO_SlicedPanel& panel);  // a frame of its own kind

    virtual void onOpened() {}
    virtual void onClosed() {}

    // What shows only while it is open, counted from the title bar's middle.
    RVBaseObject& expandedContent() const { return *content; }
    void setHeights(float closed, float moreWhenOpen);

private:
    RVBaseObject& addPart(std::string_view sprite);
    void arrangeBGItems();  // for its height

    Ref<UIO_SlicedPanel> headerObj;
    Ref<RVBaseObject> ground, sideAObj, sideBObj, BottomObj;  // only a box has them
    Ref<RVBaseObject> content;
    Ref<BoxCollider> touchBox;

    float height = 1.0f;
    float closedHeight = 125.0f, moreWhenOpen = 0.0f;
    float openness = 0.0f;
    bool wasExpanded = false;  // in the last frame
};
