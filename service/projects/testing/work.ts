import { looseName } from '#features/projects/device/sameName.ts';
import type { State } from '../../core/state.ts';
import { cloudTexts, type Member } from './members.ts';

type Texts = Record<string, string>;

/** Returns a random number generator, which gives the same numbers for the same seed. */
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

/**
 * Returns the files of a folder as sorted lines. Paths are written in the same way for all kinds of disks. Leaves out
 * the files with the given names.
 */
export const named = (texts: Texts, leftOut: ReadonlySet<string> = new Set()) =>
  Object.entries(texts)
    .flatMap(([path, text]) => (leftOut.has(looseName(path)) ? [] : `${looseName(path)}: ${text}`))
    .toSorted();

export interface Player extends Member {
  /** Texts that each path has had in this folder, newest last. */
  past: Map<string, string[]>;
  /**
   * Texts that the last syncs may have found at each path. A member who restores such a text has changed nothing from
   * the sync's point of view.
   */
  agreed: Map<string, Set<string>>;
  /** Time at which a sync last found the same text at the same path in the folder and in the cloud. */
  seen: Map<string, number>;
  isSyncing: boolean;
  /**
   * Names of files that the last completed sync has reported as failed, in the form of `looseName`. The disk may refuse
   * their names, so the folder may lack these files.
   */
  failed: ReadonlySet<string>;
  /** Set while a text is being saved. Its file is empty or missing until then. */
  saving?: { path: string; text: string };
}

interface Options {
  state: State;
  projectId: string;
  players: readonly Player[];
  roll: ReturnType<typeof dice>;
  report: (event: string) => void;
}

/** Returns the actions that members carry out in their folders. Records which texts members want to keep. */
export function createWork({ state, projectId, players, roll, report }: Options) {
  const pick = <Item>(items: readonly Item[]): Item => items[roll(items.length)]!;
  /**
   * For each text, the places where members have put it, with the time. A place is removed as soon as its member
   * changes the text.
   */
  const kept = new Map<string, Map<string, number>>();
  /** For each text, the members who gave up their last copy of the text, with the time. */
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

  /** Stores the texts that have disappeared from a folder, so that a member can restore them later. */
  function remember(player: Player, before: Texts, after: Texts): void {
    const { past } = player;
    for (const path of new Set([...Object.keys(before), ...Object.keys(after)])) {
      const [text, next] = [before[path], after[path]];
      if (text === next) continue;
      report(`${players.indexOf(player)} ${path}: ${text} -> ${next}`);
      if (text) past.set(path, [...(past.get(path) ?? []), text]);
    }
  }

  function noteTexts({ agreed }: Player, texts: Texts): void {
    for (const [path, text] of Object.entries(texts)) {
      const name = looseName(path);
      agreed.set(name, (agreed.get(name) ?? new Set()).add(text));
    }
  }

  /** Stores which texts the folder and the cloud have in common after a sync. */
  function noteSeen({ seen }: Player, texts: Texts): void {
    const inCloud = new Set(named(cloudTexts(state, projectId)));
    for (const [path, text] of Object.entries(texts)) {
      const name = looseName(path);
      if (inCloud.has(`${name}: ${text}`)) seen.set(`${name} ${text}`, time);
    }
  }

  /** Changes something in a member's folder, and records which texts the member has kept and given up. */
  function act(player: Player, change: (folders: Player['folders']) => void): void {
    const before = player.texts();
    if (player.isSyncing) noteTexts(player, before);
    try {
      change(player.folders);
    } catch {
      // The disk refuses the change, for example because a folder has the same name.
    }
    const after = player.texts();
    const here = players.indexOf(player);
    const seenAt = (key: string) => player.seen.get(key) ?? -1;
    time += 1;
    // Some disks ignore capital letters in names, so a change of capitals alone doesn't count.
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
      // A member who replaces a text from others after a sync also replaces it for these others.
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
    /** Restores an earlier text, as a member does from the bin or by undoing an edit. */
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

  /**
   * Replaces files in a folder by old copies. The replaced texts don't count as given up, because the cloud still has
   * them.
   */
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

  /**
   * Connects a folder again, without its sync state. This happens when the folder was moved, copied or disconnected.
   */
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
    /** Returns the texts that must still exist because a member wanted to keep them last. */
    living: () => [...kept.keys()].filter(isAlive),
  };
}
