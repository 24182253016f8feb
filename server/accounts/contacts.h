#pragma once
#include "server/call.h"

// A player's phone number and e-mail address, once it is proved whose they are.
namespace velmora::server {

constexpr int kPhoneReward = 300, kEmailReward = 200;

// Pays for a confirmed "phone" or "email": once to each player, and once for each number and address, whoever
// has it later. Returns what it has paid.
int rewardContact(World& world, Player& player, const char* kind, const std::string& contact, int coins);

int emailReward(World& world, const Player& player);  // what a confirmed address would bring the player

// Writes a letter to the player's address. Who opens the link in it has confirmed the address.
void writeConfirmationLetter(World& world, const Player& player);
Json confirmEmail(Call& call);  // from the page behind that link

}  // namespace velmora::server
