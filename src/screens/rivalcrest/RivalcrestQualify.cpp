/*
 * Sets up the gate of two qualifying rounds on top of RivalcrestBase: the first locks just the
 * entry when the ticket is lacking, the second lets a player either enter or cheer.
 */
#include "screens/rivalcrest/RivalcrestQualify.h"

#include "masterdata/Data.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {
constexpr const char *FIRST = "MenuPrefabs/Subs/sub_rival_crest_first", *SECOND = "MenuPrefabs/Subs/sub_rival_crest_second";
constexpr std::string_view ENTRY = "button_entry", CHEER = "button_cheer";
}  // namespace

RivalcrestQualify1st::RivalcrestQualify1st(const LeagueMatchInfo& league) : RivalcrestBase(league, FIRST) {}

void RivalcrestQualify1st::CheckEntranceGate(bool admitted) {
  // True locks the button, hence the negation, and RivalcrestBase ignores a press on a locked one.
  // The state is written either way on each call, because a ticket may arrive while the board is
  // open.
  board().InvalidateButton(!admitted, ENTRY);
  board().SetText(Data::GetText("RIVAL_CREST_QUALIFY_1ST_FOOTER_MESSAGE", true), {"text_message", "message"});
}

RivalcrestQualify2nd::RivalcrestQualify2nd(const LeagueMatchInfo& league) : RivalcrestBase(league, SECOND) {}

void RivalcrestQualify2nd::CheckEntranceGate(bool admitted) {
  board().InvalidateButton(!admitted, ENTRY);
  // The opposite of the line above, so exactly one of the two buttons is unlocked.
  board().InvalidateButton(admitted, CHEER);
  const auto set = [this](std::string_view button, const char* title, const char* detail) {
    board().SetText(Data::GetText(title, true), {"text_title", button});
    board().SetText(Data::GetText(detail, true), {"text_explanation", button});
  };
  set(ENTRY, "RIVAL_CREST_2ND_ENTRY_TITLE", "RIVAL_CREST_2ND_ENTRY");
  set(CHEER, "RIVAL_CREST_2ND_CHEER_TITLE", f_receiveDateFlag ? "RIVAL_CREST_2ND_CHEER_OVER" : "RIVAL_CREST_2ND_CHEER");
  // In a finished round UpdateBoard puts its own text over this one right after the call.
  const char* message = admitted ? "RIVAL_CREST_QUALIFY_2ND_ADMITTED_MESSAGE" : "RIVAL_CREST_QUALIFY_2ND_FOOTER_MESSAGE";
  board().SetText(Data::GetText(message, true), {"text_message", "message"});
}

}  // namespace Orvane
