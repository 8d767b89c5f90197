#pragma once
// For developers: every widget in every state on one sheet of paper. Drawn by tools/viewsheet --widgets.
#include "foundation/ui/view.h"

class DeveloperWidgets : public Screen {
public:
    DESCRIBE(DeveloperWidgets)
    Task<> Initialize(Args args) override;
};
