#!/usr/bin/env python3
"""Writes the files that content/Placeholders.txt lists and content/ lacks.

  placeholders.py CONTENT OUT
"""
import itertools
import json
import re
import sys
from pathlib import Path

from made import put_all


def expand(name):
    """a_{1-3,x} stands for a_1, a_2, a_3 and a_x."""
    choices = []
    for k, piece in enumerate(re.split(r'[{}]', name)):
        options = []
        for option in piece.split(',') if k % 2 else [piece]:
            ends = re.fullmatch(r'(\d+)-(\d+)', option) if k % 2 else None
            options += (str(n).zfill(len(ends[1])) for n in range(int(ends[1]), int(ends[2]) + 1)) if ends else [option]
        choices.append(options)
    return [''.join(choice) for choice in itertools.product(*choices)]


def main(content, out):
    source = content / 'Placeholders.txt'
    suffix = text = folder = None
    files = {}
    for number, line in enumerate(source.read_text().splitlines(), 1):
        if line.startswith('#') or not line.strip():
            continue
        if group := re.fullmatch(r'(\.[\w.]+) = (.*)', line):
            suffix, text, folder = group[1], group[2], None
            json.loads(text)
            continue
        if head := re.match(r'([\w/]+):', line):
            folder, line = head[1], line[head.end():]
        if not suffix or not folder or line.count('{') != line.count('}'):
            sys.exit(f'{source}:{number}: expected ".json = ...", or "Folder: names"')
        for name in itertools.chain.from_iterable(map(expand, line.split())):
            file = f'{folder}/{name}{suffix}'
            if not (content / file).exists():
                files[file] = text
    put_all(out, 'placeholders.list', files)


main(Path(sys.argv[1]), Path(sys.argv[2]))
