#pragma once
// The program itself.

struct Application {
    static constexpr const char* Version = "1.1.01";
};
