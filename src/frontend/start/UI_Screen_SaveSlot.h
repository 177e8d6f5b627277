// The three save slots: shows what is in each, and starts, continues and deletes games.
#pragma once

#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"
#include "gamedata/player/SaveSlots.h"

class UIO_CloudPopup;

class UI_Screen_SaveSlot : public UI_Screen_BaseBruntkeepMenuScreen {
public:
    void createScreenArrangement() override;
    void goBackHandler() override;
    void clearAll();  // deletes whatever the device has stored; no button leads there

private:
    UIO_SlicedPanel& createSlot(int slot);
    void createSummary(UIO_SlicedPanel& panel, const SaveSlots::SlotSummary& game);
    RVSpriteString& createInfoRow(UIO_SlicedPanel& panel, float y, std::string_view icon, std::string_view text);
    void createTrashcan(UIO_SlicedPanel& panel, int slot);
    void createVacancies(UIO_SlicedPanel& panel);
    void createSlotButton(UIO_SlicedPanel& panel, int slot, bool hasData);
    void createCloudButton();

    void proceed(int slot);
    void deleteSlotConfirm(int slot);

    Ref<UIO_CloudPopup> _boxCloud;  // none unless it is open
};
