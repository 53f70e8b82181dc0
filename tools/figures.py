#!/usr/bin/env python3
"""Draws what the tables of characters and uniforms name: heads, portraits, poses, kits and numbers.

  figures.py CONTENT OUT

A new row in character_figure_*_info.csv has a head and poses of its own at once, from its colours and its file ID. A file
in content/ goes before the one drawn here.
"""
import csv
import json
import math
import sys
from pathlib import Path

from made import put_all


def solid(shape, at, size, color, turn=None):
    return {'shape': shape, 'at': at, 'size': size, 'color': color, **({'turn': turn} if turn else {})}


def both(shape, at, size, color, turn=(0, 0, 0)):
    """One on each side."""
    x, y, z = at
    a, b, c = turn
    return [solid(shape, [side * x, y, z], size, color, [a, side * b, side * c]) for side in (1, -1)]


# Heads. The bone lies at the neck; the face looks along +z.

def face(brow=4, mouth=(0.8, 0.2)):
    """The tilt of the eyebrows, and the size of the mouth."""
    return [
        solid('sphere', [0, 1.75, 0], [3.9, 3.5, 3.6], 'skin'),
        *both('bead', (1.95, 1.55, 0), [0.5, 0.85, 0.6], 'skin'),
        *both('bead', (0.72, 1.6, 1.5), [0.95, 1.2, 0.42], '#FFFFFF', (0, 16, 0)),
        *both('bead', (0.69, 1.55, 1.6), [0.66, 0.92, 0.4], 'iris', (0, 16, 0)),
        *both('bead', (0.66, 1.53, 1.7), [0.36, 0.6, 0.3], '#1B1512', (0, 16, 0)),
        *both('bead', (0.8, 1.83, 1.78), [0.2, 0.24, 0.12], '#FFFFFF'),
        *both('bead', (0.76, 2.42, 1.56), [0.95, 0.17, 0.3], 'hair', (0, 20, brow)),
        solid('bead', [0, 1.1, 1.78], [0.26, 0.2, 0.2], 'skin'),
        solid('bead', [0, 0.72, 1.53], [*mouth, 0.3], '#9A4436'),
    ]


FACE = face()
# As scripts number them: as ever, glad, angry, sad, happy, surprised.
MOODS = [face(), face(2, (1.1, 0.45)), face(32, (0.8, 0.22)), face(-24, (0.6, 0.18)), face(-6, (1.3, 0.6)), face(-14, (0.55, 0.75))]
# Over the mouth of a head, while it is glad.
LAUGH = [solid('bead', [0, 0.68, 1.55], [1.2, 0.66, 0.34], '#7A2B2B'), solid('bead', [0, 0.87, 1.61], [1, 0.24, 0.3], '#FFFFFF')]
CAP = solid('sphere', [0, 2.15, -0.3], [4.25, 3.5, 3.75], 'hair')


def spikes(*spots):
    """Tufts by the way they point: turned forward, then sideways, with their length."""
    return [solid('cone', at, [1.5, length, 1.3], 'hair', turn) for at, turn, length in spots]


HAIR = {
    'spiky': [CAP, *spikes(([0, 4.1, 0.5], [32, 0, 0], 1.5), ([1, 3.9, 0.1], [16, 0, -32], 1.6), ([-1, 3.9, 0.1], [16, 0, 32], 1.6),
                           ([1.9, 3, -0.3], [0, 0, -66], 1.5), ([-1.9, 3, -0.3], [0, 0, 66], 1.5), ([0, 3.6, -1.5], [-46, 0, 0], 1.7))],
    'short': [CAP, solid('sphere', [0.35, 3.35, 1], [2.9, 1, 1.5], 'hair', [14, 0, -8])],
    'crest': [solid('sphere', [0, 2.05, -0.25], [4, 3.45, 3.65], 'hair'),
              *spikes(([0, 3.9, 1.1], [42, 0, 0], 1.7), ([0, 4.3, 0.2], [12, 0, 0], 2), ([0, 4, -0.8], [-24, 0, 0], 2), ([0, 3.2, -1.7], [-64, 0, 0], 1.7))],
    'curls': [CAP, *(solid('bead', [x, y, z], [1.7, 1.6, 1.6], 'hair') for x, y, z in
                     [(0, 3.7, 0.9), (1.2, 3.4, 0.7), (-1.2, 3.4, 0.7), (0.7, 3.9, -0.4), (-0.7, 3.9, -0.4), (1.8, 2.7, -0.1), (-1.8, 2.7, -0.1),
                      (1.5, 2.9, -1.2), (-1.5, 2.9, -1.2), (0, 3.2, -1.6), (0, 2, -1.9)])],
    'swept': [CAP, *spikes(([0.9, 3.6, 1], [50, 0, -48], 2.1), ([0, 3.95, 0.6], [30, 0, -50], 2.2), ([-1, 3.7, 0.1], [0, 0, -40], 1.9),
                           ([1.9, 2.9, 0.2], [10, 0, -100], 1.7))],
    'band': [CAP, *spikes(([0.5, 4, -0.3], [-14, 0, -14], 1.7), ([-0.6, 4, -0.4], [-14, 0, 16], 1.7), ([0, 3.6, -1.4], [-50, 0, 0], 1.8)),
             solid('torus', [0, 2.75, 0], [4.15, 3.4, 3.95], '#F4F7FB', [-8, 0, 0])],
    'tail': [CAP, solid('sphere', [0, 3.2, 0.95], [3.2, 1.2, 1.5], 'hair', [12, 0, 0]), solid('bead', [0, 3.3, -2], [0.9, 0.9, 0.9], '#E9503F'),
             solid('capsule', [0, 2, -2.6], [1.2, 1.3, 1.1], 'hair', [18, 0, 0])],
    'tails': [CAP, solid('sphere', [0, 3.2, 0.95], [3.3, 1.1, 1.5], 'hair', [12, 0, 0]), *both('bead', (2.1, 2.9, -0.4), [0.8, 0.8, 0.8], '#F3B62B'),
              *both('capsule', (2.75, 1.8, -0.5), [1.1, 1.15, 1.1], 'hair', (0, 0, 20))],
    'bob': [CAP, *both('capsule', (1.75, 1.6, -0.1), [1, 1, 1.9], 'hair', (0, 0, -4)), solid('sphere', [0, 1.5, -1.2], [3.7, 2.6, 1.9], 'hair'),
            solid('sphere', [0, 3.1, 1], [3.4, 1.2, 1.5], 'hair', [14, 0, 0])],
    'long': [CAP, *both('capsule', (1.75, 1.2, -0.5), [0.95, 1.35, 1.5], 'hair', (0, 0, 4)), solid('sphere', [0, 0.9, -1.3], [3.8, 4.2, 1.8], 'hair'),
             *both('sphere', (0.9, 3.15, 1), [1.9, 0.9, 1.2], 'hair', (10, 0, -22))],
    'bun': [CAP, solid('sphere', [0, 4.1, -0.7], [1.7, 1.5, 1.7], 'hair'), *both('bead', (1.3, 2.95, 1.05), [1.3, 1, 1], 'hair', (0, 0, -30))],
}
STYLES = {'male': ['spiky', 'short', 'crest', 'curls', 'swept', 'band'], 'female': ['tail', 'bob', 'tails', 'long', 'bun']}
HOOKS = {'null_top': [0, 4.2, 0], 'null_eye_l': [-0.7, 1.6, 1.8], 'null_eye_r': [0.7, 1.6, 1.8], 'null_mouth': [0, 0.7, 1.75],
         'null_forehead': [0, 2.7, 1.6], 'null_ear_l': [-2.1, 1.55, 0], 'null_ear_r': [2.1, 1.55, 0], 'null': [0, 0, 0]}


# What some of them wear, in the places of a head: the solids, and the same as the portrait shows it. The table of accessories
# names them by file, and the bone or hook on which they hang.
def glasses(color):
    return [*({'shape': 'circle', 'size': [60, 64], 'at': [x, -17], 'line': 5, 'color': color} for x in (-32, 32)),
            {'size': [10, 5], 'at': [0, -13], 'color': color}]


WORN = {
    'glasses': ([*both('torus', (0.9, 1.6, 1.72), [1.8, 0.5, 1.9], '#2F9E5B', (90, 0, -20)), solid('bead', [0, 1.72, 2.02], [0.5, 0.16, 0.16], '#2F9E5B'),
                 *both('cube', (1.86, 1.72, 0.6), [0.1, 0.16, 1.5], '#2F9E5B', (0, -14, 0))], glasses('#2F9E5B')),
    'cap': ([solid('sphere', [0, 3.15, -0.25], [4.75, 2.7, 4.5], '#8A4FD0'), solid('sphere', [0, 2.82, 1.95], [3.2, 0.3, 2.6], '#6B35AD', [10, 0, 0]),
             solid('bead', [0, 4.5, -0.25], [0.5, 0.3, 0.5], '#FFD23F')],
            [{'shape': 'path', 'at': [0, 56], 'size': [204, 92], 'color': '#8A4FD0', 'radius': 4,
              'points': [[round(math.cos(math.radians(a)), 3), round(2 * math.sin(math.radians(a)) - 1, 3)] for a in range(0, 181, 12)]},
             {'shape': 'circle', 'size': [138, 22], 'at': [0, 14], 'color': '#6B35AD'}, {'shape': 'circle', 'size': [22, 12], 'at': [0, 102], 'color': '#FFD23F'}]),
}


def accessory(name, hook):
    """`hook` is where it hangs, from the neck."""
    primitives = [{**part, 'at': [round(a - b, 3) for a, b in zip(part['at'], hook)]} for part in WORN[name][0]]
    return {'parts': {'worn': {'engine.MeshRenderer': {'materials': ['ModelPrefabs/Players/Commons/head_00'], 'mesh': {'primitives': primitives}}}}}


def head(style, colors):
    def drawn(parts):
        primitives = [{**part, 'color': colors.get(part['color'], part['color'])} for part in parts]
        return {'engine.MeshRenderer': {'materials': ['ModelPrefabs/Players/Commons/head_00'], 'mesh': {'primitives': primitives}}}
    return {'engine.Animator': {'keepStateOnDisable': True},
            'parts': {'head': drawn(FACE + HAIR[style]), 'laugh': {'active': False, **drawn(LAUGH)}, **{name: {'at': at} for name, at in HOOKS.items()}}}


# Portraits: the same heads, painted from behind to before. The picture shows six units.

PIXELS = 256 / 6
TOP = (0, 2.15, -0.3), (2.125, 1.75, 1.875)  # the cap of hair, and the head that it lies on
SKULL = (0, 1.75, 0), (1.95, 1.75, 1.8)


def hairline():
    """Where hair comes out of the forehead, and round its top."""
    def depth(ellipsoid, x, y):
        (cx, cy, cz), (rx, ry, rz) = ellipsoid
        rest = 1 - ((x - cx) / rx) ** 2 - ((y - cy) / ry) ** 2
        return cz + rz * rest ** 0.5 if rest >= 0 else -9
    (_, cy, _), (rx, ry, _) = TOP
    edge = [x / 10 for x in range(-20, 21, 2)]
    line = [(x, next(y / 20 for y in range(30, 80) if depth(TOP, x, y / 20) >= depth(SKULL, x, y / 20))) for x in edge]
    return line + [(x, cy + ry * (1 - (x / rx) ** 2) ** 0.5) for x in reversed(edge)]


def painted(part, color):
    """A solid as seen from its front, from where its right is on the left."""
    width, height, _ = part['size']
    x, y, z = part['at']
    pitch, _, roll = part.get('turn', [0, 0, 0])
    upright = abs(math.cos(math.radians(pitch)))
    if part['shape'] == 'capsule':  # Plaits hang closer to the head, or they would leave the picture.
        reach = 2.9 - width / 2 - abs(math.sin(math.radians(roll))) * height / 2
        x = max(-reach, min(x, reach))
    shape = {'at': [round(-x * PIXELS), round((y - 2) * PIXELS)], 'color': color}
    if part['shape'] == 'cone':
        return shape | {'shape': 'triangle', 'size': [round(height * max(upright, 0.4) * PIXELS), round(width * PIXELS)], 'turn': 90 - roll}
    height *= {'capsule': 2, 'torus': 0.2}.get(part['shape'], 1)
    size = [round(width * PIXELS), round(height * PIXELS)]
    if part['shape'] in ('capsule', 'torus'):
        return shape | {'size': size, 'radius': min(size) / 2, 'turn': -roll}
    return shape | {'shape': 'circle', 'size': size, 'turn': -roll}


SHOULDERS = solid('sphere', [0, -1.1, 0], [4, 2.7, 1], 'shirt')


def portrait(style, colors, shirt, worn=(), face=FACE, pattern=()):
    def shown(parts):
        return [painted(part, colors.get(part['color'], part['color'])) for part in parts]
    locks = [part for part in HAIR[style] if part is not CAP]
    before = [part for part in locks if part['at'][2] >= 0.3 or part['shape'] == 'torus']
    fringe = {'shape': 'path', 'at': [0, 0], 'size': [256, 256], 'color': colors['hair'],
              'points': [[round(x / 3, 3), round((y - 2) / 3, 3)] for x, y in hairline()]}
    neck = solid('capsule', [0, -0.1, 0], [1.1, 0.5, 1], 'skin')
    return {'size': [256, 256], 'shapes': [
        *shown([part for part in locks if part not in before]), painted(SHOULDERS, shirt), *pattern, *shown([neck, CAP] + face), fringe, *shown(before),
        *(shape for name in worn for shape in WORN[name][1])]}


TEACHERS = ['490000100', '490016400', '490026000']

# Puppets of stories: a portrait with a face for each mood, on a body cut out of paper. The portrait lies over the upper end of
# the body, so both show the shirt's pattern.

FACE_SIZE, BODY_AT, FACE_AT = 320, -318, 40


def pattern_areas(pattern):
    """Middle and size, in the picture of the body."""
    return {'plain': [], 'hoops': [(0, y, 210, 30) for y in (220, 160, 100, 40, -20)], 'stripes': [(x, 102, 22, 354) for x in (-66, 0, 66)],
            'sash': [(0, 110, 210, 44)], 'halves': [(52, 102, 106, 354)]}[pattern]


def on_shoulders(pattern, color):
    """As much of the pattern as lies on the shoulders of a portrait."""
    scale, shapes = FACE_SIZE / 256, []
    (left, middle), (width, height) = painted(SHOULDERS, color)['at'], painted(SHOULDERS, color)['size']
    for x, y, wide, high in pattern_areas(pattern):
        x, y, wide, high = x / scale, (y + BODY_AT - FACE_AT) / scale, wide / scale / 2, high / scale / 2
        edge = []
        for n in range(13):
            across = min(max(x - wide + wide * n / 6, left - width / 2), left + width / 2)
            reach = height / 2 * max(1 - (2 * (across - left) / width) ** 2, 0) ** 0.5
            top, bottom = min(y + high, middle + reach), max(y - high, middle - reach)
            if top > bottom:
                edge.append((across, top, bottom))
        if edge:
            points = [(across, top) for across, top, _ in edge] + [(across, bottom) for across, _, bottom in reversed(edge)]
            shapes.append({'shape': 'path', 'at': [0, 0], 'size': [256, 256], 'color': color, 'points': [[round(a / 128, 3), round(b / 128, 3)] for a, b in points]})
    return shapes


def body(skin, pattern, shirt, second, shorts, _):
    """From the shoulders, over which the portrait lies, down to the knees."""
    def box(x, y, width, height, color, radius=0, turn=0, **more):
        return {'shape': 'box', 'at': [x, y], 'size': [width, height], 'color': color, 'radius': radius, 'turn': turn, **more}

    def sides(x, y, *rest, turn=0):
        return [box(side * x, y, *rest, turn=side * turn) for side in (1, -1)]
    return {'size': [320, 440], 'shapes': [
        *sides(129, 70, 42, 200, skin, 21, turn=7), *sides(116, 148, 68, 116, shirt, 30, turn=11), *sides(124, 104, 58, 14, second, 4, turn=11),
        *sides(50, -170, 76, 120, skin, 20), *sides(50, -106, 100, 120, shorts, 14), box(0, 70, 210, 290, shirt, 18),
        *(box(*area, second, clipped=True) for area in pattern_areas(pattern))]}


def puppet(faces, picture):
    moods = {f'{mood:02}': {'tracks': {'.': {'image': face}}} for mood, face in enumerate(faces)}
    return {'use': 'layout', 'size': [0, 0], 'parts': {
        'body': {'use': 'image', 'image': picture, 'size': [320, 440], 'at': [0, BODY_AT]},
        'face': {'use': 'image', 'image': faces[0], 'size': [FACE_SIZE, FACE_SIZE], 'at': [0, FACE_AT], 'engine.Animator': {'controller': {'first': '00', 'states': moods}}},
        'null_head': {'size': [0, 0], 'at': [96, 190]}}}


def navigator(faces, name):
    """The face lies on its ground, so that the name stays before it."""
    face = {'use': 'image', 'image': faces[0], 'size': [168, 168], 'at': [0, 4]}
    return {'use': 'MenuPrefabs/Systems/guide_tutorial_navigator', 'parts': {'transform': {'parts': {
        'ground': {'parts': {'face': face}}, 'character': {'active': False}, 'names': {'parts': {'character_0000100': {'text': name}}}}}}}


# Poses. A stance turns the joints that it names, in degrees, and leaves the others straight. "up" lifts the whole body.

SPINE = 'joint_set/Pelvis/Spine/Spine1'
JOINTS = {'hip': 'joint_set/Pelvis', 'chest': SPINE, 'head': SPINE + '/Neck/Head',
          **{f'{side}_{name}': path.format(side) for side in 'LR' for name, path in {
              'arm': SPINE + '/{}_UpperArm', 'elbow': SPINE + '/{0}_UpperArm/{0}_ForeArm', 'leg': 'joint_set/Pelvis/{}_Thigh',
              'knee': 'joint_set/Pelvis/{0}_Thigh/{0}_Calf', 'foot': 'joint_set/Pelvis/{0}_Thigh/{0}_Calf/{0}_Foot'}.items()}}
HIP_HEIGHT = 2.45


def stance(base=None, up=None, **turns):
    """`arm`, `leg` and their like mean both sides."""
    joints = dict(base or {})
    if up is not None:
        joints['up'] = up
    for name, turn in turns.items():
        if name in JOINTS:
            joints[name] = turn
        else:
            x, y, z = turn
            joints['L_' + name], joints['R_' + name] = [x, -y, -z], [x, y, z]
    return joints


def mirrored(base):
    swap = {'L': 'R', 'R': 'L'}
    return {(swap[name[0]] + name[1:] if name[1:2] == '_' else name): turn if name == 'up' else [turn[0], -turn[1], -turn[2]]
            for name, turn in base.items()}


STAND = stance(arm=(0, 0, 16), elbow=(-14, 0, 0), leg=(0, 0, 5), foot=(0, 0, -5))
BREATHE = stance(STAND, up=-0.07, chest=[3, 0, 0], head=[-2, 0, 0], arm=(0, 0, 21))
READY = stance(up=-0.28, chest=[14, 0, 0], head=[-10, 0, 0], arm=(-24, 0, 30), elbow=(-58, 0, 0), leg=(-32, 0, 9), knee=(54, 0, 0), foot=(-22, 0, -8))
STRIDE = stance(up=0.1, hip=[8, 0, 0], chest=[8, 14, 0], head=[-12, -12, 0], L_arm=[52, 0, -12], R_arm=[-52, 0, 12], elbow=(-78, 0, 0),
                L_leg=[-58, 0, 0], L_knee=[34, 0, 0], R_leg=[38, 0, 0], R_knee=[44, 0, 0], R_foot=[24, 0, 0])
PASSING = stance(up=-0.12, hip=[8, 0, 0], chest=[8, 0, 0], head=[-12, 0, 0], arm=(0, 0, 14), elbow=(-78, 0, 0), L_leg=[-8, 0, 0], L_knee=[14, 0, 0],
                 R_leg=[-14, 0, 0], R_knee=[96, 0, 0], R_foot=[20, 0, 0])
AIM = stance(up=-0.2, chest=[10, 24, 0], head=[-6, -20, 0], L_arm=[-46, 0, -48], R_arm=[40, 0, 44], elbow=(-30, 0, 0), L_leg=[-16, 0, -6], L_knee=[30, 0, 0],
             L_foot=[-14, 0, 0], R_leg=[48, 0, 6], R_knee=[66, 0, 0], R_foot=[26, 0, 0])
KICKED = stance(up=0.05, hip=[-8, 0, 0], chest=[-6, -26, 0], head=[10, 20, 0], L_arm=[38, 0, -60], R_arm=[-50, 0, 46], elbow=(-20, 0, 0), L_leg=[10, 0, -4],
                L_knee=[8, 0, 0], R_leg=[-84, 0, 0], R_knee=[10, 0, 0], R_foot=[30, 0, 0])
GUARD = stance(up=-0.42, chest=[18, 0, 0], head=[-14, 0, 0], arm=(-38, 0, 62), elbow=(-46, 0, 0), leg=(-38, 0, 20), knee=(62, 0, 0), foot=(-24, 0, -18))
HOLD = stance(up=-0.2, chest=[16, 0, 0], head=[6, 0, 0], arm=(-58, 22, -6), elbow=(-62, 0, 0), leg=(-20, 0, 8), knee=(34, 0, 0), foot=(-14, 0, -8))
REACH = stance(up=0.7, chest=[-6, 0, 0], head=[-16, 0, 0], arm=(-168, 0, 8), elbow=(-8, 0, 0), leg=(8, 0, 5), knee=(16, 0, 0), foot=(34, 0, 0))
PUNCH = stance(up=0.9, chest=[4, -22, 0], head=[-12, 10, 0], R_arm=[-158, 0, 6], R_elbow=[-4, 0, 0], L_arm=[20, 0, -38], L_elbow=[-70, 0, 0],
               L_leg=[-62, 0, 0], L_knee=[90, 0, 0], R_leg=[12, 0, 0], R_foot=[36, 0, 0])
LEAP = stance(up=1.5, chest=[-8, 0, 0], head=[-18, 0, 0], R_arm=[-166, 0, 14], R_elbow=[-10, 0, 0], L_arm=[-150, 0, -30], L_elbow=[-20, 0, 0], leg=(-24, 0, 8), knee=(74, 0, 0), foot=(30, 0, 0))
BENT = stance(up=-0.4, hip=[4, 0, 0], chest=[20, 0, 0], head=[12, 0, 0], arm=(-32, 0, 12), elbow=(-10, 0, 0), leg=(-46, 0, 6), knee=(72, 0, 0), foot=(-30, 0, -5))
REEL = stance(up=-0.1, hip=[-12, 0, 0], chest=[-16, 30, 8], head=[8, 34, 0], L_arm=[-30, 0, -96], R_arm=[30, 0, 80], elbow=(-30, 0, 0), L_leg=[-34, 0, -10], L_knee=[30, 0, 0], R_leg=[22, 0, 8], R_knee=[20, 0, 0])
CHEER = stance(STAND, chest=[-6, 0, 0], head=[-8, 0, 0], arm=(-152, 0, 26), elbow=(-16, 0, 0))
GATHER = stance(up=-0.5, chest=[10, 0, 0], head=[-16, 0, 0], arm=(22, 0, 44), elbow=(-96, 0, 0), leg=(-44, 0, 20), knee=(74, 0, 0), foot=(-30, 0, -18))
CROUCH = stance(READY, up=-0.62, leg=(-56, 0, 9), knee=(92, 0, 0), foot=(-36, 0, -8))

# How they stand in menus; characters take turns.
PROUD = stance(STAND, chest=[-5, 0, 0], head=[-3, 0, 0], arm=(16, 0, 46), elbow=(-30, 0, -88))
FIST = stance(STAND, chest=[0, 12, 0], head=[-6, -10, 0], R_arm=[-138, 0, 22], R_elbow=[-46, 0, 0], L_arm=[10, 0, -34], L_elbow=[-70, 0, 0])
POINT = stance(STAND, chest=[0, -14, 0], head=[0, 12, 0], R_arm=[-86, 0, 12], R_elbow=[-4, 0, 0], L_arm=[12, 0, -44], L_elbow=[-20, 0, 88], L_leg=[0, 0, -12])
WAVE = stance(STAND, chest=[0, 0, 4], head=[0, 0, 6], L_arm=[0, 0, -148], L_elbow=[0, 0, -18])


def swing(base, seconds=1.7):
    """Held, and breathing."""
    other = stance(base, up=base.get('up', 0) - 0.07)
    other['chest'] = [base.get('chest', [0, 0, 0])[0] + 3] + base.get('chest', [0, 0, 0])[1:]
    return True, [(0, base), (seconds / 2, other), (seconds, base)]


IDLE = (True, [(0, STAND), (0.85, BREATHE), (1.7, STAND)])
RUN = (True, [(0, STRIDE), (0.13, PASSING), (0.26, mirrored(STRIDE)), (0.39, mirrored(PASSING)), (0.52, STRIDE)])
SHOT = (False, [(0, AIM), (0.1, KICKED), (0.45, KICKED), (0.8, READY)])
CATCH = (False, [(0, GUARD), (0.16, REACH), (0.4, REACH), (0.62, HOLD)])
PUNCHING = (False, [(0, CROUCH), (0.18, PUNCH), (0.45, PUNCH), (0.75, GUARD)])
CHEERING = (True, [(0, CHEER), (0.25, stance(CHEER, up=1, arm=(-164, 0, 8), elbow=(-6, 0, 0), foot=(26, 0, -5))), (0.5, CHEER), (0.6, CHEER)])
JOY = (True, [(0, CROUCH), (0.18, LEAP), (0.42, LEAP), (0.6, CROUCH), (0.72, CROUCH)])
MENU_POSES = [swing(PROUD), swing(FIST), swing(POINT), (True, [(0, WAVE), (0.3, stance(WAVE, L_elbow=[0, 0, 26])), (0.6, WAVE)]), IDLE]
# By category and number: ready, before and after a shot, run, and a keeper who waits, catches and punches. Then what clips
# need: joy, sorrow, somebody who was left standing, one who gathers strength, and two who cheer where they stand.
STATES = {'00000': IDLE, '10000': IDLE, '10001': swing(READY, 1.2), '10002': swing(AIM, 1), '10003': SHOT, '10004': RUN, '10005': swing(GUARD, 1.1),
          '10006': CATCH, '10007': PUNCHING, '50000': IDLE, '50001': JOY, '50002': swing(BENT, 2.2), '50003': (True, [(0, REEL), (0.3, mirrored(REEL)), (0.6, REEL)]),
          '50004': swing(GATHER, 0.3), '50005': CHEERING, '50006': swing(FIST, 0.5), '60000': CATCH, '70000': SHOT, '80000': RUN}
GLAD = {'50001', '50005', '50006'}


def state(movement):
    loop, keys = movement
    tracks = {}
    for joint, path in JOINTS.items():
        turns = [[time, pose.get(joint, [0, 0, 0])] for time, pose in keys]
        still = all(turn == turns[0][1] for _, turn in turns)
        tracks[path] = {'turn': turns[0][1] if still else turns}
    tracks[JOINTS['hip']]['position'] = [[time, [0, round(HIP_HEIGHT + pose.get('up', 0), 3), 0]] for time, pose in keys]
    return {'loop': loop, 'tracks': tracks}


# Kits. The texture has the shirt in its upper half, sleeves to the right, then shorts and socks, then skin and boots. The
# mask is red where a character's skin shows.

KITS = [  # pattern, shirt, second colour, shorts, socks
    ('plain', '#2F6FC4', '#F4F7FB', '#F4F7FB', '#2F6FC4'), ('hoops', '#3F9A45', '#F4F7FB', '#24452B', '#3F9A45'),
    ('stripes', '#E2A62E', '#3A2E24', '#3A2E24', '#E2A62E'), ('sash', '#D8492F', '#F4F7FB', '#F4F7FB', '#D8492F'),
    ('halves', '#F0C33C', '#26407E', '#26407E', '#F0C33C'), ('plain', '#A32C5A', '#F2E3C6', '#4E1733', '#A32C5A'),
    ('stripes', '#2F7A58', '#F4F7FB', '#1F3A30', '#2F7A58'), ('hoops', '#6FB9DB', '#F4F7FB', '#2A4A78', '#6FB9DB'),
]


def kit(pattern, shirt, second, shorts, socks):
    def area(x, y, width, height, color):
        """From the lower left corner, in pixels."""
        return {'at': [x + width / 2 - 64, y + height / 2 - 64], 'size': [width, height], 'color': color}
    patterns = {'plain': [], 'hoops': [area(0, y, 96, 9, second) for y in (72, 90, 108)], 'stripes': [area(x, 64, 8, 64, second) for x in range(4, 96, 16)],
                'sash': [area(0, 84, 96, 14, second)], 'halves': [area(24, 64, 48, 64, second)]}
    return {'size': [128, 128], 'shapes': [area(0, 64, 128, 64, shirt), *patterns[pattern], area(0, 122, 96, 6, second), area(96, 64, 32, 8, second),
                                           area(0, 32, 64, 32, shorts), area(64, 32, 64, 32, socks), area(64, 56, 64, 8, second),
                                           area(0, 0, 32, 32, '#FFFFFF'), area(32, 0, 32, 32, '#22262E'), area(64, 0, 32, 32, '#FFD23F'),
                                           area(96, 0, 32, 32, '#F4F7FB')]}


def away(pattern, shirt, second, shorts, socks):
    """Dark, as no shirt is at home, with the club's colour at the seams."""
    return 'plain', '#2A2F3D', shirt, '#2A2F3D', shirt


def number(text):
    return {'size': [64, 64], 'shapes': [{'shape': 'text', 'text': text, 'size': [64, 64], 'color': '#FFFFFF'}] if text else []}


STAFF_SKINS, STAFF_HAIR = ['#F2C9A1', '#B57B4D', '#E8B48C'], ['#8C8C94', '#5A3B22', '#D9D9E0', '#2B2B33']
STAFF_STYLES = {'coach': ['curls', 'bun', 'band'], 'manager': ['bob', 'short']}
# Managers wear black glasses, as no player does: nobody takes one for the other.
MANAGER_GLASSES = glasses('#2B2B33')
RANK_COLORS = ['#8193B2', '#9AA9C2', '#0EA35A', '#1C86FF', '#8A5CFF', '#FFB800', '#FF8A00', '#FF5A5F']


def pedestal(color, width):
    return {'size': [256, 96], 'shapes': [{'shape': 'circle', 'size': [width, 58], 'at': [0, -14], 'color': '#0B1730'},
                                          {'shape': 'circle', 'size': [width, 58], 'at': [0, 0], 'color': color},
                                          {'shape': 'circle', 'size': [width - 22, 46], 'at': [0, 2], 'line': 4, 'color': '#FFFFFF80'}]}


def doubled(picture):
    """The same picture, for a camera that is near."""
    def of(value):
        return [of(v) for v in value] if isinstance(value, list) else value * 2
    lengths = ('size', 'at', 'radius', 'line', 'inset', 'soft')
    return {'size': of(picture['size']), 'shapes': [{k: of(v) if k in lengths else v for k, v in shape.items()} for shape in picture['shapes']]}


def rows(content, pattern):
    for file in sorted((content / 'Excels').glob(pattern)):
        with file.open(newline='') as text:
            yield from csv.DictReader(text)


def main(content, out):
    files = {'Mecanims/Models/Players/Bodies/player.animation.json': {'first': 'animation_00000', 'states': {'animation_' + n: state(m) for n, m in STATES.items()}}}
    files['ModelPrefabs/Trials/viewer.animation.json'] = {'first': 'animation_0', 'states': {f'animation_{n}': state(m) for n, m in enumerate(MENU_POSES)}}
    files['Mecanims/Models/Players/Heads/head.animation.json'] = {
        'first': 'animation_00000', 'states': {'animation_' + n: {'tracks': {'laugh': {'active': n in GLAD}}} for n in STATES}}
    women = {row['ID'] for row in rows(content, 'character_feature_*_info.csv')
             if any(row[f'FEATURE_TYPE[{n}]'] == '1' and row[f'FEATURE_ARGUMENT[{n}]'] == '1' for n in range(7))}
    accessories = {row['NAME']: row for row in rows(content, 'accessories_info.csv')}
    for row in accessories.values():
        hook = list(HOOKS.values())[int(row['HOOK_POINT'])] if int(row['BODY_PARTS_TYPE'] or -1) < 0 else [0, 0, 0]
        files[f'ModelPrefabs/Players/Accessories/{row["FILE_NAME"]}.json'] = accessory(row['FILE_NAME'], hook)
    numbers, looks, kits = set(), {}, {}
    for row in rows(content, 'character_figure_*_info.csv'):
        name, no = row['FILE_ID'], int(row['FILE_ID'])
        folder = f'{(int(name[:5]) - 1) // 100 % 1000 * 100 + 1:05}'
        styles = STYLES['female' if row['ID'] in women else 'male']
        colors = dict(zip(('skin', 'hair', 'iris'), (row[f'BODY_COLOR[{n}]'] for n in range(3))))
        files[f'ModelPrefabs/Players/Heads/{folder}/head_{name}.json'] = head(styles[no % len(styles)], colors)
        files[f'Mecanims/Models/Players/Bodies/{folder}/player_{name}.override.json'] = {
            'original': 'Mecanims/Models/Players/Bodies/player', 'states': {'animation_00000': state(MENU_POSES[no % len(MENU_POSES)])}}
        files[f'Mecanims/Models/Players/Heads/{folder}/player_{name}.override.json'] = {'original': 'Mecanims/Models/Players/Heads/head'}
        numbers.add(int(row['UNIFORM_NUMBER']))
        kits[row['CHARACTER_ID']] = worn = KITS[(int(row['UNIFORM_ID']) - 1) % len(KITS)]
        looks[row['CHARACTER_ID']] = look = (styles[no % len(styles)], colors, worn[1],
                                          [accessories[row[key]]['FILE_NAME'] for key in row if key.startswith('ACCESSORIES') and row[key]])
        picture = portrait(*look)
        for kind in ('seal', 'figure'):
            thumbnail = f'Textures/Players/Thumbnails/{(int(name[:5]) - 1) // 10 * 10 + 1:05}/{kind}_{row["ID"]}'
            files[f'{thumbnail}_256.picture.json'] = picture
            if kind == 'figure':
                files[f'{thumbnail}_512.picture.json'] = doubled(picture)
    characters = {row['PUPPET_BASE_ID']: row['ID'] for row in rows(content, 'character_base_*_info.csv')}
    for row in rows(content, 'story_character_info.csv'):
        look, puppet_name = looks[characters[row['ID_BASE']]], f'{int(row["ID"]) % 140000000:07}'
        faces = [f'Textures/Stickpuppets/{puppet_name}/face_{mood:02}' for mood in range(len(MOODS))]
        files[f'MenuPrefabs/Stickpuppets/stickpuppet_{puppet_name}.json'] = puppet(faces, f'Textures/Stickpuppets/{puppet_name}/body')
        files[f'Textures/Stickpuppets/{puppet_name}/body.picture.json'] = body(look[1]['skin'], *kits[characters[row['ID_BASE']]])
        files[f'MenuPrefabs/Systems/guide_tutorial_navigator_{puppet_name}.json'] = navigator(faces, row['NAME'])
        files[f'Spritecollections/Stickpupets/stickpuppet_{puppet_name}.json'] = {'SpriteCollection': {'sprites': faces}}
        worn = kits[characters[row['ID_BASE']]]
        for name, mood in zip(faces, MOODS):
            files[name + '.picture.json'] = portrait(*look, mood, on_shoulders(worn[0], worn[2]))
    for teacher in TEACHERS:
        files[f'Textures/Tutorials/character_{int(teacher) - 490000000:07}.picture.json'] = portrait(*looks[teacher])
    for row in rows(content, 'character_home_*_info.csv'):
        if row.get('TEXTURE_NAME'):
            files[f'Textures/Stickers/{row["TEXTURE_NAME"]}.picture.json'] = portrait(*looks[row['BASE_ID']])
    # Coaches, managers and announcers, and the disks on which figures stand: a colour for each rank, wider for taller players.
    for kind, folder in (('coach', 'Coaches'), ('manager', 'Managers')):
        for no, row in enumerate(rows(content, f'{kind}_info.csv')):
            styles, colors = STAFF_STYLES[kind], {'skin': STAFF_SKINS[no % 3], 'hair': STAFF_HAIR[no % 4], 'iris': '#3B2A1E'}
            picture = portrait(styles[no % len(styles)], colors, '#26405F')
            if kind == 'manager':
                picture['shapes'] += MANAGER_GLASSES
            files[f'Textures/{folder}/{row["TEXTURE_NAME"]}.picture.json'] = picture
            files[f'Textures/{folder}/{row["TEXTURE_NAME"]}_full.picture.json'] = doubled(picture)
    for no, row in enumerate(rows(content, 'announcer_info.csv')):
        colors = {'skin': STAFF_SKINS[(no + 1) % 3], 'hair': STAFF_HAIR[(no + 2) % 4], 'iris': '#3B2A1E'}
        files[f'Textures/Announcers/{row["TEXTURENAME"]}.picture.json'] = portrait(STYLES['male'][no % len(STYLES['male'])], colors, '#C23B4B')
    for rank, color in enumerate(RANK_COLORS):
        for size in range(4):
            disk = pedestal(color, 190 + 14 * size)
            for folder in range(2):
                name = f'Textures/Players/Thumbnails/Pedestals/{folder}/thumb_pedestal_{rank}{size}'
                files[f'{name}_256.picture.json'], files[f'{name}_512.picture.json'] = disk, doubled(disk)
    for index, row in enumerate(rows(content, 'character_uniform_info.csv')):
        worn = KITS[index % len(KITS)]
        files[f'Textures/Players/Uniforms/{row["TEXTURE_FILE_NAME"]}.picture.json'] = kit(*worn)
        files[f'Textures/Players/Uniforms/{row["TEXTURE_FILE_NAME"]}_away.picture.json'] = kit(*away(*worn))
    for n in numbers:
        files[f'Textures/Players/Numbers/uniform_number_{n:03}.picture.json'] = number(str(n))
    files['Textures/Players/Numbers/uniform_number_xxx.picture.json'] = number('')

    put_all(out, 'figures.list', {name: json.dumps(text, separators=(',', ':')) for name, text in files.items() if not (content / name).exists()})


main(Path(sys.argv[1]), Path(sys.argv[2]))
