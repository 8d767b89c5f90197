#pragma once
// What the writers of tables share.
#include <filesystem>
#include <fstream>
#include <string>

[[noreturn]] void Fail(const std::string& why);
double Amount(const std::string& text);  // "12.5A"
std::string Text(double amount);
std::ofstream Table(const std::string& type, const std::string& list);

// Asks the present game how fast the foes strike.
void WriteCampaign(const std::filesystem::path& file);

// Weapons, armour, skills and pets.
void WriteItems(const std::filesystem::path& file);
