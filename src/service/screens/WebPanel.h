// Takes the place of a web page where the device can't show one over the game: it says where the page is, and has the
// two buttons that such pages have.
#pragma once

// From now on, whoever opens a page gets a panel.
void showWebPagesAsPanels();
