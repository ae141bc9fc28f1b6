import type { SnapshotSyncOptions } from '#features/projects/device/snapshotSync.ts';
import { looseName } from '#features/projects/device/sameName.ts';
import type { SyncBridge } from '#features/projects/device/syncBridge.ts';
import type { DiskKind } from '#hosts/doubles/diskFiles.ts';
import type { State } from '../../ground/state.ts';
import {
  callsOf,
  cloudTexts,
  joinProject,
  type Member,
  whileSending,
  writeAsAssistant,
} from './members.ts';

type Calls = Record<string, (...inputs: never[]) => Promise<unknown>>;
type Texts = Record<string, string>;

/** The same numbers for the same seed. */
function dice(seed: number) {
  let last = seed;
  return (sides: number) => {
    last = (Math.imul(last, 1_664_525) + 1_013_904_223) >>> 0;
    return Math.floor((last / 2 ** 32) * sides);
  };
}

const paths = [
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

/** What may happen at a call of a sync. Most of the time it is nothing. */
const mishaps = ['off', 'lost', 'lost and off', 'refused', 'partly'] as const;
const company = ['work', 'work', 'other', 'meet', 'assistant'] as const;

const named = (texts: Texts) =>
  Object.entries(texts)
    .map(([path, text]) => `${looseName(path)}: ${text}`)
    .toSorted();

interface Player extends Member {
  /** Texts that a path has had here, the newest last. */
  past: Map<string, string[]>;
  /** What the last syncs may have found at a path: whoever puts it there again has changed nothing. */
  agreed: Map<string, Set<string>>;
  isSyncing: boolean;
  /** A text that is half saved: its file is empty or gone for a moment. */
  saving?: { path: string; text: string };
}

export interface Game {
  seed: number;
  disks: DiskKind[];
  /** For whoever looks into a game: it is told everything that happens. */
  tell?: (event: string) => void;
}

/** Members at work on the same files, and a record of the texts that somebody last kept. */
async function openGame(state: State, { seed, disks, tell = () => {} }: Game) {
  const projectId = `project-${seed}-${disks.join('-')}`;
  const roll = dice(seed);
  const pick = <Item>(items: readonly Item[]): Item => items[roll(items.length)]!;
  /** When somebody put a text into a place, for as long as they leave it there. */
  const kept = new Map<string, Map<string, number>>();
  /** When somebody gave up the last copy of a text that they had. */
  const givenUp = new Map<string, Map<Player, number>>();
  let time = 0;
  /** Syncs that began during another one. They may last longer than that. */
  const meetings: Promise<void>[] = [];
  let written = 0;
  const players: Player[] = [];
  for (const [index, disk] of disks.entries())
    players.push({
      ...(await joinProject(state, projectId, `member ${index}`, disk)),
      past: new Map(),
      agreed: new Map(),
      isSyncing: false,
    });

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
    for (const [key, [name, text]] of had!)
      if (!has!.has(key)) kept.get(text)?.delete(`${here} ${name}`);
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

  function work(player: Player): void {
    if (player.saving) {
      finishSaving(player);
      return;
    }
    const names = Object.keys(player.texts());
    const move = names.length > 0 ? pick(Object.values(moves)) : moves.write;
    move(player, pick(names));
  }

  /** One sync, in which others may be at work, answers get lost, or the computer be switched off. */
  async function sync(player: Player, events: readonly string[] = [], depth = 0): Promise<void> {
    // Whoever asks for a second sync of a folder finds the first.
    if (player.isSyncing) return;
    const other = pick(players.filter((each) => each !== player));
    let isOff = false;
    async function happen(event: string): Promise<void> {
      if (event === 'work') work(player);
      if (event === 'other') work(other);
      if (event === 'meet' && depth < 2) {
        const meeting = sync(other, events, depth + 1);
        meetings.push(meeting);
        await meeting;
      }
      if (event === 'assistant') {
        const text = newText();
        await writeAsAssistant(state, projectId, pick(paths), text);
        keep(text, 'cloud');
      }
    }
    const disturbed = (calls: object) =>
      Object.fromEntries(
        Object.entries(calls as Calls).map(([name, call]) => [
          name,
          async (...inputs: never[]) => {
            if (isOff) throw new Error('Switched off');
            const event = roll(12) === 0 && events.length > 0 ? pick(events) : '';
            if (event) tell(`${event} at ${name} of ${here}`);
            await happen(event);
            if (event === 'off') isOff = true;
            if (event === 'off') throw new Error('Switched off');
            if (event === 'refused') {
              if (['upload', 'pull', 'trash'].includes(name))
                return { ok: false, failure: 'internal', message: 'Refused' };
              throw new Error('Refused');
            }
            if (event === 'partly' && name === 'commitSnapshot')
              inputs[3] = (inputs[3]! as unknown[]).filter(() => roll(2)) as never;
            for (let wait = events.length > 0 ? roll(30) : 0; wait > 0; wait -= 1) await undefined;
            const answer = await call(...inputs);
            if (event.startsWith('lost')) {
              isOff = event !== 'lost';
              throw new Error('Lost answer');
            }
            return answer;
          },
        ]),
      );
    const here = players.indexOf(player);
    tell(`sync of ${here}`);
    player.isSyncing = true;
    const before = player.texts();
    noteTexts(player, before);
    whileSending(() => {
      if (events.length > 0 && roll(20) === 0) work(pick(players));
    });
    const bridge = disturbed(await player.bridge.sync.begin!(projectId)) as unknown as SyncBridge;
    const calls = {
      api: disturbed(callsOf(state, projectId)) as unknown as SnapshotSyncOptions['api'],
      bridge: { ...bridge, begin: async () => bridge },
      confirmDeletions: async () => events.length === 0 || roll(4) > 0,
    };
    await player.sync(calls).catch((failure: Error) => {
      if (!/^(Switched off|Lost answer|Refused)$/.test(failure.message)) throw failure;
    });
    const after = player.texts();
    player.isSyncing = false;
    if (events.length === 0) player.agreed.clear();
    noteTexts(player, after);
    remember(player, before, after);
  }

  return {
    roll,
    players,
    work,
    finishSaving,
    sync,
    meetings,
    /** What somebody last kept, and what stands in the cloud. */
    living: () => [...kept.keys()].filter(isAlive),
    cloud: () => named(cloudTexts(state, projectId)),
    folderOf: (player: Player) => named(player.texts()),
  };
}

/** Everybody works and syncs when they like, and everything that can go wrong does. Tells what is wrong at the end. */
export async function playWildly(state: State, game: Game, steps: number): Promise<string[]> {
  const { roll, players, ...table } = await openGame(state, game);
  for (let step = 0; step < steps; step += 1) {
    const player = players[roll(players.length)]!;
    if (roll(3) === 0) await table.sync(player, [...mishaps, ...company]);
    else table.work(player);
  }
  while (table.meetings.length > 0) await table.meetings.pop();
  players.forEach(table.finishSaving);
  for (let round = 0; round < 4; round += 1) for (const player of players) await table.sync(player);
  const cloud = table.cloud();
  const found = cloud.map((line) => line.slice(line.indexOf(': ') + 2));
  return [
    ...table.living().flatMap((text) => (found.includes(text) ? [] : `${text} is lost`)),
    ...players.flatMap((player, index) =>
      table.folderOf(player).join('\n') === cloud.join('\n')
        ? []
        : `Folder ${index} differs: ${table.folderOf(player).join(', ')}; cloud: ${cloud.join(', ')}`,
    ),
  ];
}

/** One after another works, and syncs before and after it: everybody has exactly what the last one left. */
export async function playInTurns(state: State, game: Game, turns: number): Promise<string[]> {
  const { roll, players, ...table } = await openGame(state, game);
  for (let turn = 0; turn < turns; turn += 1) {
    const player = players[roll(players.length)]!;
    await table.sync(player);
    for (let step = roll(5); step > 0; step -= 1) table.work(player);
    table.finishSaving(player);
    const left = table.folderOf(player).join('\n');
    await table.sync(player);
    const [folder, cloud] = [table.folderOf(player), table.cloud()].map((texts) =>
      texts.join('\n'),
    );
    if (folder !== left || cloud !== left)
      return [`Turn ${turn}: left ${left}; folder ${folder}; cloud ${cloud}`];
  }
  return [];
}
