import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { create } from '#schema/runtime.ts';
import { ProjectRole, ProjectSchema } from '#schema/vorlane/project/v1/project_pb.ts';
import type { SnapshotChange } from '#schema/vorlane/project/v1/snapshot_commit_pb.ts';
import { SnapshotFileSource } from '#schema/vorlane/project/v1/snapshot_pb.ts';
import {
  type SnapshotSyncOptions,
  syncProjectSnapshot,
} from '#features/projects/device/snapshotSync.ts';
import type { SyncBridge } from '#features/projects/device/syncBridge.ts';
import { createWorkspaceBridge } from '#features/projects/device/workspaceBridge.ts';
import { mapSnapshotFile, mapSnapshotState } from '#features/projects/snapshotRecords.ts';
import type { DesktopPlugins } from '#hosts/desktop/contract.ts';
import { createHostDouble } from '#hosts/doubles/plugins.ts';
import { projectFolders } from '#hosts/doubles/projectFolders.ts';
import { State } from '../ground/state.ts';
import type { Store } from '../store.ts';
import { changeCopy, contentKey, copyOf, getVersion } from './copies.ts';

type Calls = Record<string, (...inputs: never[]) => Promise<unknown>>;

const folder = mkdtempSync(join(tmpdir(), 'vorlane-members-'));
const state = new State(folder);
/** What has been sent, by its address. It is there at once, so that a seed always tells the same story. */
const contents = new Map<string, Uint8Array<ArrayBuffer>>();
const find = (key: string) => contents.has(key) && { size: contents.get(key)!.length };
const store = { state, objects: { find } } as unknown as Store;

beforeAll(() => {
  vi.stubGlobal('fetch', async (key: string, request?: { body: FormData }) => {
    if (!request) return new Response(contents.get(key));
    const file = request.body.get('file') as Blob;
    contents.set(key, new Uint8Array(await file.arrayBuffer()));
    return new Response();
  });
});
afterAll(() => {
  state.close();
  rmSync(folder, { recursive: true });
});

/** The service as a computer calls it. */
function callsOf(projectId: string): SnapshotSyncOptions['api'] {
  const open = {
    project: create(ProjectSchema, { projectId }),
    owner: 1,
    role: ProjectRole.OWNER,
  };
  return {
    async listSnapshotFiles() {
      const copy = copyOf(state, open);
      const files = copy?.files.map(mapSnapshotFile) ?? [];
      return { items: files, next_page_token: '', state: mapSnapshotState(copy?.state) };
    },
    async prepareSnapshotUpload(_, items) {
      const addresses = items.map(({ sha256 }) => [sha256, contentKey(open, sha256)] as const);
      const missing = addresses.filter(([, key]) => !contents.has(key));
      return {
        tickets: missing.map(([sha256, upload_url]) => ({ sha256, upload_url, form_fields: {} })),
        present_sha256: addresses.flatMap(([sha256, key]) => (contents.has(key) ? sha256 : [])),
      };
    },
    async commitSnapshot(_, deviceName, _key, changes) {
      const asked = changes.map(({ path, base_version_id: baseVersionId, put }) => {
        const change = put ? { case: 'put', value: put } : { case: 'delete', value: {} };
        return { path, baseVersionId, change } as SnapshotChange;
      });
      const done = changeCopy(store, open, asked, {
        source: SnapshotFileSource.DEVICE,
        deviceName,
      });
      return {
        written: done.written.map(mapSnapshotFile),
        deleted_paths: done.deletedPaths,
        conflicts: [],
        state: mapSnapshotState(copyOf(state, open)?.state),
      };
    },
    async getSnapshotFileDownload(_, versionId) {
      const { sha256 } = getVersion(state, open, versionId);
      return { file: undefined, download_url: contentKey(open, sha256) };
    },
  };
}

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
  'notes/tides.txt',
  'Notes/tides.txt',
  'notes/lenders',
  '.env',
  'notes/tides (copy).txt',
  'r\u00E9sum\u00E9',
  're\u0301sume\u0301',
];

/** Somebody with a folder of the project on a computer of their own. */
async function joinProject(projectId: string, deviceId: string, isLoose = false) {
  const { behaviour, folders } = projectFolders([], deviceId, isLoose);
  const { plugins } = createHostDouble({ Workspace: behaviour });
  const bridge = createWorkspaceBridge(plugins.Workspace as unknown as DesktopPlugins['Workspace']);
  await bridge.bindFolder(projectId, []);
  const sync = (disturbed: Partial<SnapshotSyncOptions> = {}) =>
    syncProjectSnapshot(projectId, {
      api: callsOf(projectId),
      bridge: bridge.sync,
      deviceId,
      conflictLabel: 'conflict',
      confirmDeletions: async () => true,
      ...disturbed,
    });
  return { folders, bridge, sync };
}
type Member = Awaited<ReturnType<typeof joinProject>>;

const textsOf = ({ folders }: Member) => folders.textsOf('Folder');

/** Two members at work on the same files. Gives their folders at the end, and the texts that nobody gave up. */
async function play(seed: number, steps: number) {
  const projectId = `project-${seed}`;
  const roll = dice(seed);
  const living = new Set<string>();
  let written = 0;
  const members = [
    await joinProject(projectId, 'one', seed % 3 > 0),
    await joinProject(projectId, 'other', seed % 3 > 1),
  ];

  /** Writes, deletes or renames a file, and knows what was in it. */
  function work(member: Member): void {
    const { folders } = member;
    const texts = textsOf(member);
    const names = Object.keys(texts);
    const anyPath = paths[roll(paths.length)]!;
    const path = roll(3) === 0 && names.length > 0 ? names[roll(names.length)]! : anyPath;
    const before = folders.textAt('Folder', path);
    const action = before === undefined ? 'write' : ['write', 'write', 'delete', 'rename'][roll(4)];
    if (action === 'rename') {
      const isFree = (next: string) => {
        const text = folders.textAt('Folder', next);
        return next !== path && (text === undefined || text === before);
      };
      const next = paths.slice(roll(paths.length)).find(isFree);
      if (next) folders.rename('Folder', path, next);
      return;
    }
    if (before !== undefined) living.delete(before);
    if (action === 'delete') {
      folders.remove('Folder', path);
      return;
    }
    const text = `text ${(written += 1)}`;
    living.add(text);
    folders.write('Folder', path, text);
  }

  /** One sync, in which once an answer may get lost, the computer be switched off, or somebody else be at work. */
  async function sync(member: Member, isCalm = false): Promise<void> {
    const other = members.find((each) => each !== member)!;
    const mishap = isCalm ? 'none' : ['off', 'lost', 'meet', 'work', 'other'][roll(5)];
    const moment = 1 + roll(14);
    let count = 0;
    let running = 0;
    let isOver = false;
    const disturbed = (calls: object) =>
      Object.fromEntries(
        Object.entries(calls as Calls).map(([name, call]) => [
          name,
          async (...inputs: never[]) => {
            // A shell can't be told to make a file only where there is none: nobody makes one during a download.
            const isNow = !isOver && (count += 1) >= moment && running === 0;
            isOver ||= isNow;
            if (mishap === 'off' && isOver) throw new Error('Switched off');
            if (isNow && mishap === 'work') work(member);
            if (isNow && mishap === 'other') work(other);
            if (isNow && mishap === 'meet') await sync(other, true);
            for (let wait = roll(30); wait > 0; wait -= 1) await undefined;
            running += 1;
            const answer = await call(...inputs).finally(() => (running -= 1));
            if (isNow && mishap === 'lost') throw new Error('Lost answer');
            return answer;
          },
        ]),
      );
    const bridge = disturbed(await member.bridge.sync.begin(projectId)) as unknown as SyncBridge;
    const calls = {
      api: disturbed(callsOf(projectId)) as unknown as SnapshotSyncOptions['api'],
      bridge: { ...bridge, begin: async () => bridge },
    };
    await member.sync(calls).catch((failure: Error) => {
      if (!/^(Switched off|Lost answer)$/.test(failure.message)) throw failure;
    });
  }

  for (let step = 0; step < steps; step += 1) {
    const member = members[roll(2)]!;
    if (roll(3) === 0) await sync(member);
    else work(member);
  }
  for (let round = 0; round < 4; round += 1) for (const member of members) await sync(member, true);
  return { folders: members.map(textsOf), living: [...living] };
}

// The long ones once found a text that was lost.
const seeds = [1, 2, 3, 4, 5, 6, 728371, 1000639, 1000767, 3106200];

test.each(seeds)('two members lose no text, whatever breaks off: game %d', async (seed) => {
  const { folders, living } = await play(seed, 200);
  const [one, other] = folders.map((texts) => Object.values(texts).toSorted());
  expect(other).toEqual(one);
  expect(living.filter((text) => !one!.includes(text))).toEqual([]);
});

test('a folder that has lost everything takes nothing from others before somebody says so', async () => {
  const { one, other } = await shareFolder('emptied', { 'plan.md': 'One' });
  one.folders.remove('Folder', 'plan.md');
  expect(await one.sync({ confirmDeletions: async (count) => count !== 1 })).toBeUndefined();
  await other.sync();
  expect(textsOf(other)).toEqual({ 'plan.md': 'One' });
  await one.sync();
  await other.sync();
  expect(textsOf(other)).toEqual({});
});

test('a sync ends with the folder that it began in', async () => {
  const { folders, bridge, sync } = await joinProject('moved', 'one');
  folders.write('Folder', 'plan.md', 'One');
  const api = callsOf('moved');
  await sync({
    api: {
      ...api,
      async commitSnapshot(...change) {
        folders.choose('Next');
        await bridge.bindFolder('moved', []);
        return api.commitSnapshot(...change);
      },
    },
  });
  await sync();
  expect(folders.textsOf('Next')).toEqual({ 'plan.md': 'One' });
});

test('whoever syncs after a conflict has both texts', async () => {
  const one = await joinProject('conflict', 'one');
  const other = await joinProject('conflict', 'other');
  one.folders.write('Folder', 'plan.md', 'One');
  other.folders.write('Folder', 'plan.md', 'Other');
  await one.sync();
  expect(await other.sync()).toMatchObject({ uploaded: 1, downloaded: 1, conflicts: ['plan.md'] });
  await one.sync();
  expect(textsOf(one)).toEqual({ 'plan.md': 'Other', 'plan (conflict).md': 'One' });
  expect(textsOf(other)).toEqual(textsOf(one));
});

/** Two members with the same files. */
async function shareFolder(projectId: string, texts: Record<string, string>) {
  const one = await joinProject(projectId, 'one');
  const other = await joinProject(projectId, 'other');
  for (const [path, text] of Object.entries(texts)) one.folders.write('Folder', path, text);
  await one.sync();
  await other.sync();
  return { one, other };
}

/** What both have after three more syncs each, sorted. */
async function settle(one: Member, other: Member) {
  for (const member of [one, other, one, other, one, other]) await member.sync();
  expect(textsOf(other)).toEqual(textsOf(one));
  return Object.values(textsOf(one)).toSorted();
}

test('a copy after a conflict takes no name that the others still use', async () => {
  const { one, other } = await shareFolder('copies', {
    'plan.md': 'First',
    'plan (conflict).md': 'Second',
  });
  other.folders.write('Folder', 'plan.md', 'Second');
  other.folders.write('Folder', 'plan (conflict).md', 'Third');
  await other.sync();
  one.folders.remove('Folder', 'plan (conflict).md');
  one.folders.write('Folder', 'plan.md', 'Fourth');
  expect(await settle(one, other)).toEqual(['Fourth', 'Second', 'Third']);
});

test('who moves a file back while its move arrives keeps it', async () => {
  const { one, other } = await shareFolder('back', { 'plan.md': 'One' });
  one.folders.rename('Folder', 'plan.md', 'next.md');
  await one.sync();
  const bridge = await other.bridge.sync.begin('back');
  const trash: SyncBridge['trash'] = (...file) => {
    other.folders.rename('Folder', 'next.md', 'plan.md');
    return bridge.trash(...file);
  };
  await other.sync({ bridge: { ...bridge, begin: async () => ({ ...bridge, trash }) } });
  expect(await settle(one, other)).toEqual(['One']);
});

test('of two copies one stays when two members each delete another one at the same time', async () => {
  const { one, other } = await shareFolder('twice', { 'plan.md': 'One', 'next.md': 'One' });
  one.folders.remove('Folder', 'plan.md');
  other.folders.remove('Folder', 'next.md');
  const api = callsOf('twice');
  await one.sync({
    api: {
      ...api,
      async commitSnapshot(...change) {
        await other.sync();
        return api.commitSnapshot(...change);
      },
    },
  });
  expect(await settle(one, other)).toContain('One');
});
