import { randomUuid } from '#base/random.ts';
import { looseName } from '#features/projects/device/sameName.ts';
import type { SnapshotSyncOptions } from '#features/projects/device/syncAccess.ts';
import type { SyncBridge } from '#features/projects/device/syncBridge.ts';
import type { DiskKind } from '#hosts/doubles/diskFiles.ts';
import type { State } from '../../core/state.ts';
import { callsOf, cloudTexts, joinProject, whileSending, writeAsAssistant } from './members.ts';
import { createWork, dice, named, paths, type Player } from './work.ts';

type Calls = Record<string, (...inputs: never[]) => Promise<unknown>>;

/**
 * Events that can happen during a call of a sync. The first list contains faults, the second actions by members and the
 * assistant. Most calls run without an event.
 */
const faults = ['off', 'lost', 'lost and off', 'refused', 'partly'] as const;
const interruptions = ['work', 'work', 'other', 'meet', 'assistant'] as const;

export interface Simulation {
  seed: number;
  disks: DiskKind[];
  /** Receives a description of each event. Useful to find out why a simulation fails. */
  report?: (event: string) => void;
}

/** Creates members who work on the same files, and records which texts must not get lost. */
async function startSimulation(state: State, { seed, disks, report = () => {} }: Simulation) {
  // Each simulation has its own project. Another one could have left an empty file, and when a member then replaces a
  // text by that file, the sync keeps the text as a copy, which `simulateTurns` doesn't expect.
  const projectId = randomUuid();
  const roll = dice(seed);
  const pick = <Item>(items: readonly Item[]): Item => items[roll(items.length)]!;
  /** Syncs that began during the sync of another member. They may last longer than that sync. */
  const overlappingSyncs: Promise<void>[] = [];
  const players: Player[] = [];
  for (const [index, disk] of disks.entries())
    players.push({
      ...(await joinProject(state, projectId, `member ${index}`, disk)),
      past: new Map(),
      agreed: new Map(),
      seen: new Map(),
      isSyncing: false,
      failed: new Set(),
    });
  const actions = createWork({ state, projectId, players, roll, report });
  const { work, newText, keep, noteTexts, noteSeen, remember } = actions;

  /**
   * Runs a sync. During the sync, members may change files, responses may get lost, and the computer may be switched
   * off.
   */
  async function sync(player: Player, events: readonly string[] = [], depth = 0): Promise<void> {
    // A folder has only one sync at a time.
    if (player.isSyncing) return;
    const other = pick(players.filter((each) => each !== player));
    let isOff = false;
    async function trigger(event: string): Promise<void> {
      if (event === 'work') work(player);
      if (event === 'other') work(other);
      if (event === 'meet' && depth < 2) {
        const overlapping = sync(other, events, depth + 1);
        overlappingSyncs.push(overlapping);
        await overlapping;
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
            if (event) report(`${event} at ${name} of ${here}`);
            await trigger(event);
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
    report(`sync of ${here}`);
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
      confirm: async () => events.length === 0 || roll(4) > 0,
    };
    const summary = await player.sync(calls).catch((failure: Error) => {
      if (!/^(Switched off|Lost answer|Refused)$/.test(failure.message)) throw failure;
    });
    if (summary) player.failed = new Set(summary.failed.map(looseName));
    const after = player.texts();
    player.isSyncing = false;
    if (events.length === 0) player.agreed.clear();
    noteTexts(player, after);
    noteSeen(player, after);
    remember(player, before, after);
  }

  return {
    roll,
    players,
    ...actions,
    sync,
    overlappingSyncs,
    cloud: (leftOut?: ReadonlySet<string>) => named(cloudTexts(state, projectId), leftOut),
    folderOf: (player: Player) => named(player.texts(), player.failed),
  };
}

/**
 * Lets all members work and sync at random times, with all faults that can happen. Returns a list of what is wrong at
 * the end.
 */
export async function simulateRandomWork(
  state: State,
  simulation: Simulation,
  steps: number,
): Promise<string[]> {
  const { report = () => {} } = simulation;
  const { roll, players, ...actions } = await startSimulation(state, simulation);
  for (let step = 0; step < steps; step += 1) {
    const player = players[roll(players.length)]!;
    const action = roll(30);
    if (action < 10) await actions.sync(player, [...faults, ...interruptions]);
    else if (action < 12 && !player.isSyncing) {
      report(`${players.indexOf(player)} connects anew`);
      if (action === 10) actions.takeOldCopies(player);
      await actions.connectAnew(player);
    } else actions.work(player);
  }
  while (actions.overlappingSyncs.length > 0) await actions.overlappingSyncs.pop();
  players.forEach(actions.finishSaving);
  for (let round = 0; round < 4; round += 1)
    for (const player of players) await actions.sync(player);
  const found = actions.cloud().map((line) => line.slice(line.indexOf(': ') + 2));
  return [
    ...actions.living().flatMap((text) => (found.includes(text) ? [] : `${text} is lost`)),
    ...players.flatMap((player, index) => {
      const [folder, expected] = [actions.folderOf(player), actions.cloud(player.failed)].map(
        (lines) => lines.join(', '),
      );
      return folder === expected ? [] : `Folder ${index} differs: ${folder}; cloud: ${expected}`;
    }),
  ];
}

/**
 * Lets one member after the other work, with a sync before and after. Each sync must bring exactly the files that the
 * last member has left, even to a folder that has lost its sync state. A member who comes with old copies must not
 * change any file in the cloud. Returns a list of what is wrong.
 */
export async function simulateTurns(
  state: State,
  simulation: Simulation,
  turns: number,
): Promise<string[]> {
  const { roll, players, ...actions } = await startSimulation(state, simulation);
  for (let turn = 0; turn < turns; turn += 1) {
    const player = players[roll(players.length)]!;
    await actions.sync(player);
    // This disk can't store all files of the cloud, so the folder can't be the same as the cloud.
    if (player.failed.size > 0) continue;
    const before = actions.cloud();
    const isOld = roll(4) === 0;
    if (isOld) actions.takeOldCopies(player);
    if (isOld || roll(4) === 0) {
      await actions.connectAnew(player);
      await actions.sync(player);
      const after = actions.cloud();
      const isKept = before.every((line) => after.includes(line));
      if (!isKept || (!isOld && after.length > before.length))
        return [`Turn ${turn}, connected anew: ${before.join()}; then ${after.join()}`];
    }
    for (let step = roll(5); step > 0; step -= 1) actions.work(player);
    actions.finishSaving(player);
    const left = actions.folderOf(player).join('\n');
    await actions.sync(player);
    const [folder, cloud] = [actions.folderOf(player), actions.cloud()].map((texts) =>
      texts.join('\n'),
    );
    if (folder !== left || cloud !== left)
      return [`Turn ${turn}: left ${left}; folder ${folder}; cloud ${cloud}`];
  }
  return [];
}
