/*
 * Keeps the table of trial scenes and looks them up by name. Each entry ties a name to a sentence
 * on what is seen, to the function that fills an engine::Scene, and to the number of frames until
 * all of it is there. TrialScenes hands out the whole table in its written order, and
 * FindTrialScene picks one entry from it; neither builds anything. The caller runs build itself on
 * a scene of its own. A new scene needs a declaration here, an entry in the table and a definition
 * in some source file.
 */
#include "scenes/Scenes.h"

#include <algorithm>

// These declarations stand outside the unnamed namespace because the functions are defined in
// other source files. Inside it they would have internal linkage, and the linker would not join
// them to those definitions. The parameter has to stay the same on both sides: a definition that
// takes something else is a different overload and leaves this one undefined. As the table takes
// the address of each function, a missing definition shows when the program is linked, not when
// the scene is opened.
void BuildBackend(engine::Scene& scene);
void BuildViewer(engine::Scene& scene);
void BuildTalk(engine::Scene& scene);
void BuildBoards(engine::Scene& scene);
void BuildFriends(engine::Scene& scene);
void BuildCard(engine::Scene& scene);
void BuildStamps(engine::Scene& scene);
void BuildGreetings(engine::Scene& scene);
void BuildClips(engine::Scene& scene);
void BuildControls(engine::Scene& scene);
void BuildDialogs(engine::Scene& scene);
void BuildDisplays(engine::Scene& scene);
void BuildDraw(engine::Scene& scene);
void BuildEffects(engine::Scene& scene);
void BuildEvent(engine::Scene& scene);
void BuildFigures(engine::Scene& scene);
void BuildHome(engine::Scene& scene);
void BuildLadder(engine::Scene& scene);
void BuildLayouts(engine::Scene& scene);
void BuildLeague(engine::Scene& scene);
void BuildScoreAttack(engine::Scene& scene);
void BuildCrest(engine::Scene& scene);
void BuildCrestSecond(engine::Scene& scene);
void BuildConvention(engine::Scene& scene);
void BuildLesson(engine::Scene& scene);
void BuildLineup(engine::Scene& scene);
void BuildLoading(engine::Scene& scene);
void BuildMap(engine::Scene& scene);
// The name in the table need not follow the function: this one is opened as "foxes", and
// BuildStrongEnemy as "ice". Look in SCENES before searching for a scene by its function.
void BuildTeamEvent(engine::Scene& scene);
void BuildStrongEnemy(engine::Scene& scene);
void BuildStage(engine::Scene& scene);
void BuildMatch(engine::Scene& scene);
void BuildMatching(engine::Scene& scene);
void BuildDuel(engine::Scene& scene);
void BuildThings(engine::Scene& scene);
void BuildChoice(engine::Scene& scene);
void BuildMenus(engine::Scene& scene);
void BuildDaily(engine::Scene& scene);
void BuildGround(engine::Scene& scene);
void BuildGrowth(engine::Scene& scene);
void BuildBook(engine::Scene& scene);
void BuildCards(engine::Scene& scene);
void BuildGuide(engine::Scene& scene);
void BuildMissions(engine::Scene& scene);
void BuildRecords(engine::Scene& scene);
void BuildModels(engine::Scene& scene);
void BuildNews(engine::Scene& scene);
// The three shops are "books", "buttons" and "coins" in the table. "book" without the s is
// BuildBook, which shows characters and sells nothing.
void BuildBookShop(engine::Scene& scene);
void BuildButtonShop(engine::Scene& scene);
void BuildCoinShop(engine::Scene& scene);
void BuildParts(engine::Scene& scene);
void BuildPitch(engine::Scene& scene);
void BuildBonds(engine::Scene& scene);
void BuildProfile(engine::Scene& scene);
void BuildPuppet(engine::Scene& scene);
void BuildRankup(engine::Scene& scene);
void BuildResult(engine::Scene& scene);
void BuildRoster(engine::Scene& scene);
void BuildStadium(engine::Scene& scene);
void BuildStory(engine::Scene& scene);
void BuildTeam(engine::Scene& scene);
void BuildWheel(engine::Scene& scene);

namespace {

// The fields come in the order of TrialScene: name, shows, build, frames. An entry that leaves out
// the last one keeps the default, so "parts" counts as ready after 2 frames, while "lesson" asks
// for 900. Names have to differ, as the search stops at the first match and a second entry of the
// same name could only be reached through the span. All values are constants, so the table is
// complete before any code runs, also for static objects elsewhere that read it while they are set
// up.
constexpr TrialScene SCENES[] = {
    {"parts", "a lit pitch with goals, a figure and a ball, seen by a camera that circles them", BuildParts},
    {"models", "players at night, each with a lamp, a number and moves of his own", BuildModels, 40},
    {"controls", "pages with all that players touch: controls, texts, a long list, charts, parts that move", BuildControls, 40},
    {"roster", "all characters with their values, out of the master data, to music", BuildRoster, 24},
    {"menus", "a screen that opens dialogs and other screens", BuildMenus, 40},
    {"dialogs", "every dialog, wipe and bar that lies in front of screens", BuildDialogs, 110},
    {"displays", "what surrounds a match, a page for each of its moments", BuildDisplays, 40},
    {"match", "a whole match, which two computers play", BuildMatch, 200},
    {"duel", "a match against somebody who sends stamps", BuildDuel, 600},
    {"things", "a match with one of each thing that can lie on a pitch", BuildThings, 600},
    {"choice", "a match in which the player chooses a special move", BuildChoice, 600},
    {"lesson", "the first match of a new player, which a script leads", BuildLesson, 900},
    {"result", "what a match gives that a new player wins at once", BuildResult, 600},
    {"growth", "training plans make a character stronger", BuildGrowth, 200},
    {"card", "the player's own card, on which a name and a sticker can be changed", BuildCard, 200},
    {"stamps", "the stamps that are at hand in a match", BuildStamps, 200},
    {"greetings", "who greets the player at home, and with which lines", BuildGreetings, 200},
    {"bonds", "with whom a character has a bond, and what that does", BuildBonds, 200},
    {"profile", "who a character is, and how far he has come", BuildProfile, 200},
    {"rankup", "a character gets a better rank", BuildRankup, 200},
    {"missions", "what a new player can do for a reward, after a first victory", BuildMissions, 200},
    {"guide", "the first steps of a new player, on cards that are scratched open", BuildGuide, 400},
    {"cards", "the cards of events", BuildCards, 400},
    {"records", "all that was counted since the first day", BuildRecords, 200},
    {"book", "all characters, met or not", BuildBook, 200},
    {"books", "a shop for books, and who could read them", BuildBookShop, 200},
    {"buttons", "a shop that trades instead of selling", BuildButtonShop, 200},
    {"coins", "the shop for paid coins, from the question of how old the player is", BuildCoinShop, 200},
    {"news", "what the game has to tell, and a page for each piece", BuildNews, 200},
    {"pitch", "the pitch of a match, on which characters are pulled back and run as their arrow has shown", BuildPitch, 110},
    {"figures", "two teams on the pitch, seen as the camera of a match sees them", BuildFigures, 110},
    {"talk", "every talk before a match, one after the other", BuildTalk, 200},
    {"viewer", "one figure, put together from what content/ModelPrefabs/Trials/viewer.json names", BuildViewer, 60},
    {"puppet", "a puppet that swings as the keys 2 to 9 tell it", BuildPuppet, 60},
    {"layouts", "a list, a button and any layouts as content/MenuPrefabs/Trials/layouts.data.json places them, also while it is edited", BuildLayouts, 60},
    {"lineup", "all characters, nine at a time, who turn about and try their poses", BuildLineup, 110},
    {"clips", "special moves and goals as a match shows them, one after the other", BuildClips, 110},
    {"draw", "the shows between a draw and its boxes; the ball waits for a kick", BuildDraw, 200},
    {"ladder", "draws in steps, each of which brings more than the last", BuildLadder, 200},
    {"wheel", "a wheel with ten prizes, turned for free, for tickets, and for points", BuildWheel, 200},
    {"home", "home as a new player finds it, who has taken what the day brings", BuildHome, 600},
    {"map", "the places of the map with their matches; each that is chosen counts as won", BuildMap, 110},
    {"event", "an event, for which somebody comes along on trial", BuildEvent, 600},
    {"foxes", "an event that tells of a team, whose players talk below the map", BuildTeamEvent, 600},
    {"ice", "strong rivals, of whom nothing is known", BuildStrongEnemy, 600},
    {"daily", "the matches of the day; each that is chosen counts as won", BuildDaily, 200},
    {"ground", "the training ground; each match that is chosen counts as won", BuildGround, 200},
    {"stadium", "the stadiums, after a victory there", BuildStadium, 200},
    {"league", "a league: its matches, its rivals and its ranking", BuildLeague, 300},
    {"score_attack", "a score attack: its levels and their rankings", BuildScoreAttack, 300},
    {"crest", "the first round of the tournament", BuildCrest, 300},
    {"crest_second", "its second round, for a player who can only cheer", BuildCrestSecond, 300},
    {"convention", "a mini convention: its conditions, and the team that shall meet them", BuildConvention, 300},
    {"team", "teams as cards, and the shelf of characters from which they are filled", BuildTeam, 110},
    {"boards", "power-up boards, for a player who has everybody", BuildBoards, 200},
    {"friends", "the friends of a player who has asked some others", BuildFriends, 300},
    {"matching", "a friend's invitation, one for the friend, and the search for anybody", BuildMatching, 300},
    {"stage", "the detail of a match", BuildStage, 90},
    {"story", "a short story with all that speaks and points in scripts", BuildStory, 110},
    {"loading", "what players read while the game loads", BuildLoading, 110},
    {"backend", "the services of the backend, a button for each call", BuildBackend, 200},
    {"effects", "sparks, trails, running boards, curtains and what a match costs, all at a touch", BuildEffects, 40},
};

}  // namespace

// The span points into the table itself and copies nothing. The table lives as long as the
// program, so callers may keep the span or pointers to its entries, and must not free them.
std::span<const TrialScene> TrialScenes() { return SCENES; }

// Compares whole names, with upper and lower case told apart: "crest" finds the first round and
// not "crest_second", while "Crest" finds nothing. An empty name finds nothing either, since no
// entry has one. The result points into SCENES and stays valid until the program ends.
const TrialScene* FindTrialScene(std::string_view name) {
  // SCENES is a plain array, so the iterator that find_if gives back is already a pointer to the
  // entry and can be returned as it is.
  const auto* found =
      std::ranges::find_if(SCENES, [&](const TrialScene& scene) { return scene.name == name; });
  // Without a match the search ends one past the last entry. That address must not be read, so
  // callers get null in its place and have to test for it before they use build or frames.
  return found == std::end(SCENES) ? nullptr : found;
}
