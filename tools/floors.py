"""Checks that every header under src/ includes only from its own floor or below, in the order of the README's table, that the
game's own rooms say of whatever they keep whether it outlives the running game, that only what is dragged hears a finger go up, and
that records of the player name all of their fields."""
import pathlib
import re
import sys

FLOORS = re.findall(r"^\| `src/(.+?)/`", pathlib.Path("README.md").read_text(), re.M)

# Where a finger drags, holds or sweeps something. Everybody else would take one that has slid off a button for a touch of his own.
DRAGGING = {"graphics/GraphicWidgets", "match/play/HumanPlayer", "screens/character/FigureView", "screens/diorama/DioramaFigures",
            "screens/equipment/TeamEquipment", "screens/gacha/GachaClipPlayer", "screens/map/Board", "screens/map/BoardScreen",
            "screens/powerup/PowerUpBoardModel", "screens/stamps/StampEdit", "screens/team/FormationEdit",
            "screens/team/TeamCard", "screens/team/TeamEdit", "ui/Menu", "ui/MenuWidgetEvents"}


def floor(path):
    """The place of a path below src/ in the table, or None."""
    found = [i for i, name in enumerate(FLOORS) if path.startswith(name + "/")]
    return found[0] if found else None


faults = []
for header in sorted(pathlib.Path("src").rglob("*/*.h")):
    own = floor(header.relative_to("src").as_posix())
    if own is None:
        faults.append(f"{header}:1: its folder is not in the README's table")
        continue
    for number, line in enumerate(header.read_text().splitlines(), 1):
        included = re.match(r'#include "(.+?)"', line)
        above = included and floor(included[1])
        if above and above > own:
            faults.append(f"{header}:{number}: {FLOORS[own]} stands below {FLOORS[above]}: forward-declare instead")
for source in sorted(pathlib.Path("src").rglob("*/*.cpp")):
    if source.parts[1] in ("engine", "partner", "framework"):
        continue
    for number, line in enumerate(source.read_text().splitlines(), 1):
        if re.search(r"\bWorld::Current\(\)\.State<(?!engine::)", line):
            faults.append(f"{source}:{number}: GameState or ProgramState? See src/framework/GameState.h")
for source in sorted(pathlib.Path("src").rglob("*/*.*")):
    if source.parts[1] in ("engine", "framework") or source.relative_to("src").with_suffix("").as_posix() in DRAGGING:
        continue
    for number, line in enumerate(source.read_text().splitlines(), 1):
        if re.search(r"\b(TouchStatus::Ended|OnScreenTouchEnded)\b", line):
            faults.append(f"{source}:{number}: a tap is OnScreenTapped, or IsTapped of its TouchPanel; for a drag, see tools/floors.py")
for header in sorted(pathlib.Path("src/player").rglob("*.h")):
    text = re.sub(r"//.*", "", header.read_text())
    # The innermost braces first: a class comes after the values and the classes within it.
    while block := re.search(r"\{([^{}]*)\}", text):
        text = text[:block.start()] + text[block.end():]
        named = re.search(r"TRACKED_FIELDS\((.*?)\)", block[1], re.S)
        for members in re.findall(r"^ +(?:std::array<)?Tracked[\w<>+:, ]+? (\w+(?:,\s+\w+)*);", block[1], re.M) if named else []:
            for member in re.findall(r"\w+", members):
                if not re.search(rf"\b{member}\b", named[1]):
                    faults.append(f"{header}: {member} is missing in TRACKED_FIELDS: Store and Restore would pass it over")
print(*faults, sep="\n", end="\n" if faults else "")
sys.exit(bool(faults))
