import { looseName } from '#features/projects/device/sameName.ts';
import type { State } from '../../core/state.ts';
import { cloudTexts, type Member } from './members.ts';

type Texts = Record<string, string>;

/** The same numbers for the same seed. */
export function dice(seed: number) {
  let last = seed;
  return (sides: number) => {
    last = (Math.imul(last, 1_664_525) + 1_013_904_223) >>> 0;
    return Math.floor((last / 2 ** 32) * sides);
  };
}

export const paths = [
  'plan.md',
  'Plan.md',
  'plan.md/part',
  'notes',
  'notes/tides.txt',
  'Notes/tides.txt',
  'notes/lenders',
  '.env',
  'notes/tides (copy).txt',
  'r\u00E9sum\u00E9',
  're\u0301sume\u0301',
  'stra\u00DFe',
  'STRASSE',
];

/** The texts of a folder as all disks have them. */
export const named = (texts: Texts) =>
  Object.entries(texts)
    .map(([path, text]) => `${looseName(path)}: ${text}`)
    .toSorted();

export interface Player extends Member {
  /** Texts that a path has had here, the newest last. */
  past: Map<string, string[]>;
  /** What the last syncs may have found at a path: whoever puts it there again has changed nothing. */
  agreed: Map<string, Set<string>>;
  /** When a sync last found the folder and the cloud with the same text at a place. */
  seen: Map<string, number>;
  isSyncing: boolean;
  /** A text that is half saved: its file is empty or gone for a moment. */
  saving?: { path: string; text: string };
}

interface Office {
  state: State;
  projectId: string;
  players: readonly Player[];
  roll: ReturnType<typeof dice>;
  tell: (event: string) => void;
}

/** What members do in their folders, and the texts that they keep by it. */
export function createWork({ state, projectId, players, roll, tell }: Office) {
  const pick = <Item>(items: readonly Item[]): Item => items[roll(items.length)]!;
  /** When somebody put a text into a place, for as long as they leave it there. */
  const kept = new Map<string, Map<string, number>>();
  /** When somebody gave up the last copy of a text that they had. */
  const givenUp = new Map<string, Map<Player, number>>();
  let time = 0;
  let written = 0;

  function keep(text: string, place: string): void {
    kept.set(text, (kept.get(text) ?? new Map()).set(place, time));
    if (!givenUp.has(text)) givenUp.set(text, new Map());
  }
  const isAlive = (text: string) =>
    Math.max(0, ...kept.get(text)!.values()) >= Math.max(0, ...givenUp.get(text)!.values());

  const newText = () => `text ${(written += 1)}`;

  /** Notes what has gone from the folder, so that it can be taken back. */
  function remember(player: Player, before: Texts, after: Texts): void {
    const { past } = player;
    for (const path of new Set([...Object.keys(before), ...Object.keys(after)])) {
      const [text, next] = [before[path], after[path]];
      if (text === next) continue;
      tell(`${players.indexOf(player)} ${path}: ${text} -> ${next}`);
      if (text) past.set(path, [...(past.get(path) ?? []), text]);
    }
  }

  function noteTexts({ agreed }: Player, texts: Texts): void {
    for (const [path, text] of Object.entries(texts)) {
      const name = looseName(path);
      agreed.set(name, (agreed.get(name) ?? new Set()).add(text));
    }
  }

  /** Notes what the folder has in common with the cloud after a sync. */
  function noteSeen({ seen }: Player, texts: Texts): void {
    const inCloud = new Set(named(cloudTexts(state, projectId)));
    for (const [path, text] of Object.entries(texts)) {
      const name = looseName(path);
      if (inCloud.has(`${name}: ${text}`)) seen.set(`${name} ${text}`, time);
    }
  }

  /** Lets somebody do something in their folder, and knows what they kept and gave up by it. */
  function act(player: Player, change: (folders: Player['folders']) => void): void {
    const before = player.texts();
    if (player.isSyncing) noteTexts(player, before);
    try {
      change(player.folders);
    } catch {
      // The disk has no room for it: a folder has the name.
    }
    const after = player.texts();
    const here = players.indexOf(player);
    const seenAt = (key: string) => player.seen.get(key) ?? -1;
    time += 1;
    // On some disks, whoever only writes a name with other capitals has changed nothing.
    const [had, has] = [before, after].map(
      (texts) =>
        new Map(
          Object.entries(texts).flatMap(([path, text]) =>
            text ? [[`${looseName(path)} ${text}`, [looseName(path), text] as const]] : [],
          ),
        ),
    );
    for (const [key, [name, text]] of had!) {
      if (has!.has(key)) continue;
      // Whoever replaces a text that came from others does so for them, too.
      for (const [index, other] of players.entries()) {
        const place = `${index} ${name}`;
        const since = kept.get(text)?.get(place) ?? 0;
        if (other === player || since <= seenAt(key)) kept.get(text)?.delete(place);
      }
    }
    const inCloud = named(cloudTexts(state, projectId));
    for (const [key, [name, text]] of has!) {
      if (had!.has(key)) continue;
      const isAgreed = player.agreed.get(name)?.has(text) || inCloud.includes(`${name}: ${text}`);
      if (isAgreed) givenUp.get(text)?.delete(player);
      else keep(text, `${here} ${name}`);
    }
    const left = new Set(Object.values(after));
    for (const text of Object.values(before))
      if (!left.has(text)) givenUp.get(text)?.set(player, time);
    remember(player, before, after);
  }

  function finishSaving(player: Player): void {
    const { saving } = player;
    if (!saving) return;
    player.saving = undefined;
    act(player, (folders) => folders.write('Folder', saving.path, saving.text));
  }

  const moves = {
    write: (player: Player) =>
      act(player, (folders) => folders.write('Folder', pick(paths), newText())),
    edit: (player: Player, path: string) =>
      act(player, (folders) => folders.write('Folder', path, newText())),
    remove: (player: Player, path: string) =>
      act(player, (folders) => folders.remove('Folder', path)),
    rename: (player: Player, path: string) =>
      act(player, (folders) => folders.rename('Folder', path, pick(paths))),
    copy: (player: Player, path: string) =>
      act(player, (folders) =>
        folders.write('Folder', pick(paths), folders.textAt('Folder', path)!),
      ),
    swap(player: Player, path: string) {
      const other = pick(Object.keys(player.texts()));
      act(player, (folders) => {
        const [one, two] = [path, other].map((each) => folders.textAt('Folder', each)!);
        folders.write('Folder', path, two!);
        folders.write('Folder', other, one!);
      });
    },
    writeCapitals(player: Player, path: string) {
      const parts = path.split('/');
      const index = roll(parts.length);
      const part = parts[index]!;
      parts[index] = part === part.toLowerCase() ? part.toUpperCase() : part.toLowerCase();
      const [from, to] = [path, parts.join('/')].map((each) =>
        each
          .split('/')
          .slice(0, index + 1)
          .join('/'),
      ) as [string, string];
      act(player, (folders) => {
        const inside = Object.entries(player.texts()).filter(([each]) =>
          `${each}/`.startsWith(`${from}/`),
        );
        for (const [each] of inside) folders.remove('Folder', each);
        for (const [each, text] of inside)
          folders.write('Folder', to + each.slice(from.length), text);
      });
    },
    makeFolder: (player: Player, path: string) =>
      act(player, (folders) => folders.rename('Folder', path, `${path}/part`)),
    makeFile: (player: Player, path: string) =>
      act(player, (folders) =>
        folders.rename('Folder', path, path.slice(0, Math.max(0, path.lastIndexOf('/'))) || path),
      ),
    /** From the bin, or by undoing what was typed since. */
    takeBack(player: Player) {
      const [path, texts] = pick([...player.past]) ?? [];
      if (path) act(player, (folders) => folders.write('Folder', path, pick(texts!)));
    },
    save(player: Player, path: string) {
      player.saving = { path, text: newText() };
      act(player, (folders) =>
        roll(2) ? folders.write('Folder', path, '') : folders.remove('Folder', path),
      );
    },
  };

  /** Old copies take the place of what others have by now. Nobody gives that up: it comes from the cloud. */
  function takeOldCopies(player: Player): void {
    const cloud = cloudTexts(state, projectId);
    const inCloud = new Set(Object.values(cloud));
    const lines = named(cloud);
    time += 1;
    for (const [path, texts] of player.past) {
      const now = player.folders.textAt('Folder', path);
      const text = pick(texts);
      const place = `${players.indexOf(player)} ${looseName(path)}`;
      if (roll(2) || (now && !inCloud.has(now))) continue;
      try {
        player.folders.write('Folder', path, text);
      } catch {
        continue;
      }
      if (now) kept.get(now)?.delete(place);
      if (!lines.includes(`${looseName(path)}: ${text}`)) keep(text, place);
    }
  }

  /** A folder that was moved or copied, or disconnected and connected again, has no notes. */
  async function connectAnew(player: Player): Promise<void> {
    player.folders.choose('Folder', player.texts());
    await player.bridge.bindFolder(projectId, []);
    player.agreed.clear();
    player.seen.clear();
  }

  function work(player: Player): void {
    if (player.saving) {
      finishSaving(player);
      return;
    }
    const names = Object.keys(player.texts());
    const move = names.length > 0 ? pick(Object.values(moves)) : moves.write;
    move(player, pick(names));
  }

  return {
    work,
    takeOldCopies,
    connectAnew,
    finishSaving,
    newText,
    keep,
    noteTexts,
    noteSeen,
    remember,
    /** What somebody last kept. */
    living: () => [...kept.keys()].filter(isAlive),
  };
}
