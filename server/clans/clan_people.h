#pragma once
#include "server/world.h"

// What the server's own players do in people's clans and about those who want to join theirs. Each answers
// after a while, by the clock.
namespace velmora::server {

void expectAnswer(World& world, const Clan& clan, int64_t request);  // if one of them leads the clan
void answerRequest(World& world, int64_t request);
void considerInvitation(World& world, int64_t invitation);
void answerInvitation(World& world, int64_t invitation);

// A clan with people in it: every few hours somebody asks to join, gives coins or says something. `lookIn`
// lets that begin within minutes.
void lookIn(World& world, const Clan& clan);
void goOn(World& world, Clan& clan);

}  // namespace velmora::server
