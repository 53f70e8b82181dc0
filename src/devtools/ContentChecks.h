#pragma once

#include <string>
#include <vector>

/// What a table or a layout cannot see by itself: whether the content keeps what it promises. Each check answers what is
/// wrong, a message each. They need a world, and read the tables as people write them.
namespace Orvane::ContentChecks {

/// What a player can own has to come from somewhere.
std::vector<std::string> EverythingHasASource();
/// Coins and scout tickets are counted by the backend, and come only with a key that it knows, in the number that stands there.
/// It knows all other keys in the tables, too.
std::vector<std::string> CountedPrizesHaveKeys();
/// The numbers in the tables are those of rows, sounds and stories that exist, and no match lacks what it is played with.
std::vector<std::string> NumbersLeadSomewhere();
/// The backend's tables can be read, without which nobody gets in, and it finds all that it sells.
std::vector<std::string> CatalogueHolds();
/// The game leaves no row out.
std::vector<std::string> TablesCanBeRead();
/// Each list of downloads is that of a version which builds of this content ask for.
std::vector<std::string> DownloadsAreAskedFor();
/// No mission asks for more than there is.
std::vector<std::string> MissionsCanBeDone();
/// Something counts what each of them asks for, and each star as well.
std::vector<std::string> MissionsAreCounted();
/// No match asks for a star that its own rules forbid, or lays a thing that is of no use by them, and each form has a match.
std::vector<std::string> MatchesKeepTheirRules();
/// Told team powers are true to a fifth, and no match is more than a quarter stronger than all before it.
std::vector<std::string> PowersAreTold();
/// A match that costs more stamina on a harder level brings more experience there.
std::vector<std::string> HarderLevelsBringMore();
/// What a shop sells costs something that the player can have.
std::vector<std::string> GoodsCanBeBought();
/// Also where nothing lies on the pitch, a file says so.
std::vector<std::string> StagesHavePitches();
/// Whoever opens a place finds all of its matches.
std::vector<std::string> StagesStandOnMaps();
/// Each page that a screen opens has been written.
std::vector<std::string> PagesExist();
/// Pages and teachers speak of buttons and matches by the names that they have.
std::vector<std::string> QuotedNamesExist();
/// The odds of a draw are those by which the backend draws, and "up" stands only where somebody comes more often.
std::vector<std::string> OddsTellTheTruth();
/// Whoever buys equipment has read what it gives, from which level on it can be worn, and by whom if not by everybody.
std::vector<std::string> EquipmentExplainsItself();
/// Whoever passes for a player has a team whose name a player could have given: his card cuts a longer one.
std::vector<std::string> TeamNamesFitCards();

/// Each column of a table is filled somewhere, and each kind that can stand there does, so that a player meets what the game
/// can do. `Excels/WithoutExample.txt` lists the others, and why.
std::vector<std::string> FeaturesHaveExamples();
/// Where a kind stands in a table, the game knows it.
std::vector<std::string> KindsExist();
/// Whatever effect the game asks for by its name can be heard.
std::vector<std::string> SoundsExist();

// What screens and lessons ask of each other, beside their sources.
/// Each layout that a screen asks for has been made.
std::vector<std::string> LayoutsExist();
/// Each button, slider and list that a screen speaks of stands in one of its layouts.
std::vector<std::string> ControlsExist();
/// Somebody sends what lessons can wait for and what screens listen to.
std::vector<std::string> SignalsAreSent();

// Texts by their keys, beside the sources that ask for them.
std::vector<std::string> TextsExist();
std::vector<std::string> TextsOnce();
/// What follows a comma would else be taken for the note beside the text, and not be shown.
std::vector<std::string> TextsWhole();
/// "{0}" is filled in one way, "${0}" in another.
std::vector<std::string> TextsFilled();
/// No words are wider or higher than their part.
std::vector<std::string> TextsFit();
/// No text lies half on a picture or on another text.
std::vector<std::string> TextsStandFree();
/// Nor has one nearly the colour of its ground.
std::vector<std::string> TextsCanBeSeen();

std::vector<std::string> All();

}  // namespace Orvane::ContentChecks
