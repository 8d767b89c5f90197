#pragma once
#include "foundation/ui/view.h"

// For developers: every widget in every state on one sheet of paper. Drawn by tools/viewsheet --widgets.
class DeveloperWidgets : public Screen {
public:
    DESCRIBE(DeveloperWidgets)
    Task<> Initialize(Args args) override;
};
