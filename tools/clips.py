"""Writes the icons of special moves, and what their clips and those of goals are made of, from the tables that name them.

    clips.py content made

A new row in special_move_clip_info.csv has a movie and a banner with its name at once: the movie of its kind, in the colours
of its element. A new row in goal_clip_info.csv shares the movie of another one. A file in content/ goes before the one that
is written here.
"""
import csv
import json
import sys
from pathlib import Path

from made import put_all

KINDS = ['shoot', 'dribble', 'block', 'keeper']
MAIN_ACTOR = '0'
FOLDERS = ['Shoots', 'Dribbles', 'Blocks', 'Keepers']
# The rays behind a face, light, what it fades to, and the banner.
ELEMENTS = {'0': ('wind', '#9FF2FF', '#2FB8D800', '#1E9DBD'), '1': ('forest', '#C4F59A', '#2FA35A00', '#1F8A4C'),
            '2': ('fire', '#FFC24A', '#FF5A2A00', '#E0482A'), '3': ('mountain', '#F2C98A', '#A0522D00', '#8F5430')}
NAUGHT = ('naught', '#CFE4FF', '#1C86FF00', '#3F62B8')
STARS = ['#FFE07A', '#FFFFFF', '#FF9A7A', '#9FF2FF', '#BDF29A', '#E0B8FF', '#FFC24A']  # for each way to train a move
SIGNS = [{'shape': 'star', 'size': [66, 66], 'radius': 3}, {'shape': 'line', 'line': 13, 'size': [60, 52], 'points': [[-1, -1], [-0.3, 0.4], [0.3, -0.4], [1, 1]]},
         {'shape': 'polygon', 'corners': 6, 'size': [66, 66], 'radius': 6}, {'shape': 'circle', 'size': [62, 62], 'line': 13}]
GOAL_MOMENTS = ['low', 'high', 'post']
GOAL_SCENES = {101: 'joy', 102: 'joy_of_two', 103: 'joy', 201: 'own_goal', 301: 'keeper', 302: 'keeper_and_scorer'}


def rows(content, name):
    with (content / 'Excels' / name).open(newline='') as text:
        return list(csv.DictReader(text))


def folder(number, kind):
    """A hundred groups of a hundred numbers lie together."""
    return f'Specials/{FOLDERS[kind]}/{(number // 100 - 1) // 100 % 10 * 100 + 1:03}'


def main(content, out):
    files = {}

    def add_movie(directory, name, source, element):
        light, color, end, band = element
        files[f'SpritePrefabs/Effects/{directory}/effect_special_{name}.json'] = json.dumps(
            {'use': 'SpritePrefabs/Effects/Specials/stage', 'color': color, 'end': end,
             'rays': [f'SpritePrefabs/Effects/Specials/rays_{light}'],
             'stone': [{'shader': 'Custom/Standard/Standard', '_Color': band, '_RimIntensity': 0.8}]})
        files[f'Timelines/{directory}/timeline_special_{name}.timeline.json'] = (content / f'Timelines/Specials/{source}.timeline.json').read_text()

    add_movie('Specials/_Dummies', 'dummy', 'shoot', NAUGHT)
    moves = rows(content, 'special_move_info.csv')
    for row in moves:
        _, light, _, band = ELEMENTS.get(row['ATTRIBUTE'], NAUGHT)
        rays = {'shape': 'star', 'corners': 7 + int(row['ID']) // 100 % 7, 'depth': 0.4, 'size': [176, 176], 'color': light, 'clipped': True}
        files[f'Textures/SpecialMove/{row["ICON_FILE_NAME"]}.picture.json'] = json.dumps(
            {'size': [128, 128], 'shapes': [{'radius': 28, 'color': band}, rays, {'shape': 'circle', 'size': [94, 94], 'color': band}, SIGNS[int(row['TYPE'])]]})
    attributes = {row['ID']: row['ATTRIBUTE'] for row in moves}
    for row in rows(content, 'special_move_clip_info.csv'):
        number, file, kind = int(row['ID']), int(row['FILE_ID']), int(row['TYPE'])
        element = ELEMENTS.get(attributes[row['BASE_ID']], NAUGHT)
        directory = 'Specials/_Dummies' if row['DUMY_DATA_USED'] else folder(number, kind)
        files[f'MenuPrefabs/Telops/{directory}/effect_telop_{number // 10 * 10}.json'] = json.dumps(
            {'use': 'MenuPrefabs/Telops/Specials/name', 'text': row['NAME'], 'color': element[3]})
        if not row['DUMY_DATA_USED']:
            with_partner = KINDS[kind] == 'shoot' and row['ACTOR_TYPE[1]'] == MAIN_ACTOR
            add_movie(folder(file, kind), file, 'shoot_of_two' if with_partner else KINDS[kind], element)
    for row in rows(content, 'special_move_grade_info.csv'):
        for stage in range(6):
            stars = [{'shape': 'star', 'size': [36, 36], 'at': [(n - stage / 2) * 40, 0], 'radius': 2, 'color': STARS[int(row['LINE'])]} for n in range(stage + 1)]
            files[f'Textures/Highgrades/texture_highgrade_{int(row[f"GRADE[{stage}]"]):02}.picture.json'] = json.dumps({'size': [240, 48], 'shapes': stars})
    for row in rows(content, 'goal_clip_info.csv'):
        number = int(row['ID'])
        scene = GOAL_SCENES.get(number) or 'goal_' + GOAL_MOMENTS[(number % 100 - 1) % len(GOAL_MOMENTS)]
        files[f'ModelPrefabs/Games/Goals/game_goal_{number}.json'] = json.dumps({'use': 'ModelPrefabs/Games/Goals/stage'})
        files[f'Timelines/Games/Goals/timeline_game_goal_{number}.timeline.json'] = (content / f'Timelines/Games/Goals/{scene}.timeline.json').read_text()

    put_all(out, 'clips.list', {name: text for name, text in files.items() if not (content / name).exists()})


main(Path(sys.argv[1]), Path(sys.argv[2]))
