#include <gtest/gtest.h>

#include "driver/CmpTestingCloud.h"
#include "engine/scene/Scene.h"

TEST(CloudTester, SendsEachValueAndListsTheNewestFirst) {
    std::string sent;
    TRV_Cloud::upload = [&](const std::string& packed) { return sent = packed, true; };
    CmpTestingCloud& tester = SceneObject::create("cloud tester").add<CmpTestingCloud>();
    tester.TemplateSetBool("hasData", true);
    tester.TemplateSetInt("gems", 12);
    EXPECT_EQ(tester.buffer, "TRV_Cloud.Set<int>(\"gems\", 12);\nTRV_Cloud.Set<bool>(\"hasData\", True);");
    EXPECT_NE(sent.find("hasData~True~gems~12"), std::string::npos);
    TRV_Cloud::upload = nullptr;
    Scene::reset();
}
