/*
 * Runs whole syncs of several members against one service state and simulated folders, and checks
 * that no text disappears and that deletions, conflicts and refusals have the right effect on the
 * others. A test usually joins members to a project, changes their folders between syncs, and
 * wraps single calls of the cloud API or of the device bridge to interfere at an exact step. The
 * outcome is read from the folders, from the result of a sync and from what the next syncs do. The
 * state and its temporary folder serve the whole run, so a new test needs a project id that no
 * other test uses.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import type { SyncBridge } from '#features/projects/device/syncBridge.ts';
import type { DiskKind } from '#hosts/doubles/diskFiles.ts';
import { resetSession } from '#transport/session/generation.ts';
import { State } from '../core/state.ts';
import { simulateTurns, simulateRandomWork } from './testing/syncSimulation.ts';
import {
  callsOf,
  cloudTexts,
  joinProject,
  type Member,
  sendOrFetch,
  writeAsAssistant,
} from './testing/members.ts';

const folder = mkdtempSync(join(tmpdir(), 'vorlane-members-'));
const state = new State(folder);

beforeAll(() => void vi.stubGlobal('fetch', sendOrFetch));
// The state was opened on this folder, so it is closed before the folder is removed.
afterAll(() => {
  state.close();
  rmSync(folder, { recursive: true });
});

/**
 * A row holds the disk kinds of one run, one kind for each member: the first two rows have two
 * members, the last has three.
 */
const disks: DiskKind[][] = [
  ['exact', 'exact'],
  ['loose', 'apart'],
  ['exact', 'loose', 'apart'],
];

/** No retries: a second attempt would start with the files that the first has left. */
const once = { retry: 0 };

// The seeds run one after another on the same state. An empty list is the only good result, so
// whatever a simulation does return appears in the message of the failed test.
test.each(disks)('loses no text, whatever is interrupted: %s %s %s', once, async (...kinds) => {
  for (let seed = 1; seed <= 4; seed += 1)
    expect(await simulateRandomWork(state, { seed, disks: kinds.filter(Boolean) }, 40)).toEqual([]);
});

// A seed belongs to the disk kinds in its row and to the second argument below. With other values
// the same number would no longer stand for the same run, and the row would lose its purpose.
test.each<[number, ...DiskKind[]]>([
  [35815, 'apart', 'apart'],
  [204100, 'loose', 'loose'],
  [210437, 'loose', 'loose', 'loose'],
  [2103799, 'apart', 'apart', 'apart'],
  [6108387, 'loose', 'loose'],
  [6108606, 'loose', 'loose'],
])(
  'loses no text in a random sequence of actions in which it once did: %d',
  once,
  async (seed, ...kinds) => {
    expect(await simulateRandomWork(state, { seed, disks: kinds }, 40)).toEqual([]);
  },
);

test.each(disks)(
  'brings exactly the last member’s files if members take turns: %s %s %s',
  once,
  async (...kinds) => {
    for (let seed = 1; seed <= 4; seed += 1)
      expect(await simulateTurns(state, { seed, disks: kinds.filter(Boolean) }, 10)).toEqual([]);
  },
);

test('asks the user before it deletes others’ files because a folder is empty', async () => {
  const { one, other } = await shareFolder('emptied', { 'plan.md': 'One' });
  one.folders.remove('Folder', 'plan.md');
  // Saying no ends the sync with undefined before the deletion reaches the cloud, as the file of
  // the other member shows. The next sync of `one` passes no confirm and the deletion goes
  // through, so the helper must agree by default.
  expect(await one.sync({ confirm: async () => false })).toBeUndefined();
  await other.sync();
  expect(other.texts()).toEqual({ 'plan.md': 'One' });
  await one.sync();
  await other.sync();
  expect(other.texts()).toEqual({});
});

test('empties a file for all members if one member’s file is empty, and keeps its text in a copy', async () => {
  const { one, other } = await shareFolder('full', { 'plan.md': 'One' });
  // The empty file wins the path plan.md, but the text that it replaces must survive somewhere.
  // `settle` has already compared both folders, so it is enough to look at one of them afterwards.
  other.folders.write('Folder', 'plan.md', '');
  await settle(one, other);
  expect(one.texts()).toEqual({ 'plan.md': '', 'plan (conflict).md': 'One' });
});

test('stops a sync if the project gets another folder', async () => {
  const { folders, bridge, sync } = await joinProject(state, 'moved', 'one');
  folders.write('Folder', 'plan.md', 'One');
  const api = callsOf(state, 'moved');
  const moved = sync({
    api: {
      ...api,
      // The project gets its new folder just before the commit. The commit still reaches the
      // cloud, but the running sync then fails, because the folder that it began with is no longer
      // the bound one. The next sync works on 'Next', which has no plan.md yet, and downloads it
      // there.
      async commitSnapshot(...change) {
        folders.choose('Next');
        await bridge.bindFolder('moved', []);
        return api.commitSnapshot(...change);
      },
    },
  });
  await expect(moved).rejects.toThrow('project_not_bound');
  await sync();
  expect(folders.textsOf('Next')).toEqual({ 'plan.md': 'One' });
});

test('keeps the newer files when a member joins with an old copy, and asks before it shares the old ones', async () => {
  const one = await joinProject(state, 'old', 'one');
  const other = await joinProject(state, 'old', 'other');
  one.folders.write('Folder', 'plan.md', 'New');
  other.folders.write('Folder', 'plan.md', 'Old');
  await one.sync();
  const confirm = vi.fn(async () => false);
  expect(await other.sync({ confirm })).toBeUndefined();
  expect(confirm.mock.calls).toEqual([['giveToAll', 1]]);
  expect(other.texts()).toEqual({ 'plan.md': 'Old' });
  // The next syncs are interrupted at different steps. Together they may create only one copy.
  const api = callsOf(state, 'old');
  // The commit takes effect in the cloud, but the device doesn't learn of it, as if the connection
  // had broken before the answer. The next sync has to recognise its own work.
  const commitSnapshot: typeof api.commitSnapshot = async (...change) => {
    await api.commitSnapshot(...change);
    throw new Error('Lost answer');
  };
  await expect(other.sync({ api: { ...api, commitSnapshot } })).rejects.toThrow('Lost answer');
  const bridge = await other.bridge.sync.begin('old');
  const pull = async () => ({ ok: false, failure: 'internal', message: 'Refused' }) as const;
  // A sync works with the bridge that `begin` returns, so a replaced function has to be in that
  // object. Replacing `pull` only on the outer bridge would change nothing. Other tests here use
  // the same pattern.
  await other.sync({ bridge: { ...bridge, begin: async () => ({ ...bridge, pull }) } });
  // The two downloads are plan.md and its conflict copy. Both were still outstanding because the
  // previous sync had its pulls refused.
  expect(await other.sync()).toMatchObject({ downloaded: 2, failed: [] });
  // A third member joins with the same old text. This must not create another copy.
  const next = await joinProject(state, 'old', 'next');
  next.folders.write('Folder', 'plan.md', 'Old');
  await next.sync();
  await one.sync();
  expect(one.texts()).toEqual({ 'plan.md': 'New', 'plan (conflict).md': 'Old' });
  expect(other.texts()).toEqual(one.texts());
});

test('keeps the newer file when a member joins with an old copy that is open, and saves it later', async () => {
  const one = await joinProject(state, 'open', 'one');
  const other = await joinProject(state, 'open', 'other');
  one.folders.write('Folder', 'a.docx', 'New');
  other.folders.write('Folder', 'a.docx', 'Old');
  // Office puts such a ~$ file beside a document while it is open. The sync must not replace the
  // document during that time, so it reports a.docx as failed, and 'New' arrives only after the ~$
  // file has gone.
  other.folders.write('Folder', '~$a.docx', '');
  await one.sync();
  expect(await other.sync()).toMatchObject({ failed: ['a.docx'] });
  // Other versions of the application read this entry, too.
  const { entries } = await other.bridge.sync.baseline('open');
  expect(entries['a.docx']).toMatchObject({ versionId: 'elsewhere' });
  other.folders.write('Folder', 'a.docx', 'Old, corrected');
  other.folders.remove('Folder', '~$a.docx');
  await other.sync();
  await one.sync();
  // 'Old' was overwritten on the disk before the second sync, so its copy can only come from the
  // first one, which found the document open. The correction is a text of its own and gets the
  // next free name.
  const copies = { 'a (conflict).docx': 'Old', 'a (conflict 2).docx': 'Old, corrected' };
  expect(one.texts()).toEqual({ 'a.docx': 'New', ...copies });
});

/** Returns two members whose folders contain the same files. */
async function shareFolder(projectId: string, texts: Record<string, string>) {
  const one = await joinProject(state, projectId, 'one');
  const other = await joinProject(state, projectId, 'other');
  for (const [path, text] of Object.entries(texts)) one.folders.write('Folder', path, text);
  // The order matters: the files must be in the cloud before the other member syncs. Afterwards
  // both have completed a sync, so later differences count as changes by a member and not as a
  // first join with an old copy.
  await one.sync();
  await other.sync();
  return { one, other };
}

/** Syncs both members three more times. Returns the texts that both then have, sorted. */
async function settle(one: Member, other: Member) {
  // One round isn't enough for each case: a conflict copy that arises in the sync of one member
  // must first get to the cloud and then to the other. The result holds only texts, so that tests
  // needn't know the names of copies.
  for (const member of [one, other, one, other, one, other]) await member.sync();
  expect(other.texts()).toEqual(one.texts());
  return Object.values(one.texts()).toSorted();
}

test('gives a conflict copy a name that no other file has', async () => {
  const { one, other } = await shareFolder('copies', {
    'plan.md': 'First',
    'plan (conflict).md': 'Second',
  });
  other.folders.write('Folder', 'plan.md', 'Second');
  other.folders.write('Folder', 'plan (conflict).md', 'Third');
  await other.sync();
  // In the folder of `one` the name 'plan (conflict).md' is now free, but in the cloud it holds
  // 'Third'. 'Second' and 'Fourth' compete for plan.md, and the copy of the loser must avoid the
  // taken name, or 'Third' would be overwritten. 'First' may go, because both members replaced it.
  one.folders.remove('Folder', 'plan (conflict).md');
  one.folders.write('Folder', 'plan.md', 'Fourth');
  expect(await settle(one, other)).toEqual(['Fourth', 'Second', 'Third']);
});

test('keeps a file that its user moves back while a sync is moving it', async () => {
  const { one, other } = await shareFolder('back', { 'plan.md': 'One' });
  one.folders.rename('Folder', 'plan.md', 'next.md');
  await one.sync();
  const bridge = await other.bridge.sync.begin('back');
  const trash: SyncBridge['trash'] = (...file) => {
    // The sync is about to trash plan.md, since next.md has taken its place. The user's rename
    // puts next.md back under the old name at this moment, so the file at that path may be the
    // last copy in the folder.
    other.folders.rename('Folder', 'next.md', 'plan.md');
    return bridge.trash(...file);
  };
  await other.sync({ bridge: { ...bridge, begin: async () => ({ ...bridge, trash }) } });
  expect(await settle(one, other)).toEqual(['One']);
});

test('keeps one of two copies when two members each delete another one at the same time', async () => {
  const { one, other } = await shareFolder('twice', { 'plan.md': 'One', 'next.md': 'One' });
  one.folders.remove('Folder', 'plan.md');
  other.folders.remove('Folder', 'next.md');
  const api = callsOf(state, 'twice');
  await one.sync({
    api: {
      ...api,
      async commitSnapshot(...change) {
        // By now `one` has planned to delete plan.md, relying on a list that still contains
        // next.md. The whole sync of the other member, which deletes next.md, fits in between. If
        // both deletions took effect, no 'One' would be left.
        await other.sync();
        return api.commitSnapshot(...change);
      },
    },
  });
  expect(await settle(one, other)).toContain('One');
});

// The name of the case is also the project id, which keeps the two cases apart on the shared
// state.
test.each(['stays', 'goes'])(
  'keeps a text if its other copy was changed, even if a new file in its place %s',
  async (name) => {
    const { one, other } = await shareFolder(name, { 'plan.md': 'One', 'next.md': 'One' });
    one.folders.write('Folder', 'plan.md', 'Two');
    await one.sync();
    // The last 'One' is in danger from two sides. `one` has replaced it in plan.md, and the other
    // member deletes next.md while their own plan.md still holds 'One'. Taking over both changes
    // would lose the text.
    other.folders.remove('Folder', 'next.md');
    const bridge = await other.bridge.sync.begin(name);
    const api = callsOf(state, name);
    // 'Three' appears at the path of the deleted file while the sync asks for the cloud's list,
    // and only at the first request. In the case 'goes' it is removed again before a download, so
    // what the sync may have seen at that path is no longer there.
    const listSnapshotFiles = vi.fn(api.listSnapshotFiles).mockImplementationOnce((...page) => {
      other.folders.write('Folder', 'next.md', 'Three');
      return api.listSnapshotFiles(...page);
    });
    const pull: SyncBridge['pull'] = (...file) => {
      if (name === 'goes') other.folders.remove('Folder', 'next.md');
      return bridge.pull(...file);
    };
    await other.sync({
      api: { ...api, listSnapshotFiles },
      bridge: { ...bridge, begin: async () => ({ ...bridge, pull }) },
    });
    expect(await settle(one, other)).toContain('One');
  },
);

test('reports a file that is changed during a sync as failed, so that the next sync takes it', async () => {
  const { one } = await shareFolder('waits', { 'plan.md': 'One' });
  one.folders.write('Folder', 'plan.md', 'Two');
  const api = callsOf(state, 'waits');
  const prepareSnapshotUpload: typeof api.prepareSnapshotUpload = async (...contents) => {
    const tickets = await api.prepareSnapshotUpload(...contents);
    one.folders.write('Folder', 'plan.md', 'Three');
    // The answer claims that the cloud has all contents already, so there is no upload during
    // which the new text could be noticed. The hash was taken from 'Two', while the disk now holds
    // 'Three'. The sync must still find out and count nothing as uploaded.
    return { ...tickets, tickets: [], present_sha256: contents[1].map(({ sha256 }) => sha256) };
  };
  const result = await one.sync({ api: { ...api, prepareSnapshotUpload } });
  expect(result).toMatchObject({ uploaded: 0, failed: ['plan.md'] });
});

test.each(['changed', 'refused'])(
  'keeps a text in its old place if the renamed file is %s before it is in the cloud',
  async (name) => {
    const { one, other } = await shareFolder(name, { 'plan.md': 'One', 'next.md': 'One' });
    other.folders.write('Folder', 'plan.md', 'Two');
    await other.sync();
    one.folders.rename('Folder', 'next.md', 'last.md');
    const change = () => one.folders.write('Folder', 'last.md', 'Three');
    const api = callsOf(state, name);
    const prepareSnapshotUpload: typeof api.prepareSnapshotUpload = (...contents) => {
      if (name === 'changed') change();
      return api.prepareSnapshotUpload(...contents);
    };
    const commitSnapshot: typeof api.commitSnapshot = (project, device, key, changes) => {
      // Only changes without a `put`, which are the deletions, get through. In the cloud plan.md
      // already holds 'Two', so next.md has the last 'One' there. Its deletion must not be sent as
      // long as last.md has not been accepted.
      const accepted = changes.filter(({ put }) => !put);
      return api.commitSnapshot(project, device, key, accepted);
    };
    await one.sync({ api: { ...api, prepareSnapshotUpload, commitSnapshot } });
    // From here on the disk of `one` has 'One' only in its old plan.md, which the next sync
    // replaces with 'Two'. The text can therefore survive only if the cloud has kept next.md.
    change();
    expect(await settle(one, other)).toContain('One');
  },
);

test.each(['upload', 'commit'])(
  'keeps a renamed file under its old name for others until the %s of the new one succeeds',
  async (step) => {
    const { one, other } = await shareFolder(step, { 'plan.md': 'One', 'list.md': 'Two' });
    one.folders.rename('Folder', 'plan.md', 'next.md');
    one.folders.write('Folder', 'next.md', 'One and a half');
    const bridge = await one.bridge.sync.begin(step);
    const api = callsOf(state, step);
    const refused = { ok: false, failure: 'internal', message: 'Refused' } as const;
    // The new file fails in one of two ways: the device refuses the upload, or the cloud receives
    // only the deletions of the commit. If the deletion of plan.md went ahead in either case, the
    // other member would lose the file without getting next.md.
    await one.sync(
      step === 'upload'
        ? { bridge: { ...bridge, begin: async () => ({ ...bridge, upload: async () => refused }) } }
        : {
            api: {
              ...api,
              commitSnapshot: (project, device, key, changes) =>
                api.commitSnapshot(
                  project,
                  device,
                  key,
                  changes.filter(({ put }) => !put),
                ),
            },
          },
    );
    await other.sync();
    expect(other.texts()).toEqual({ 'plan.md': 'One', 'list.md': 'Two' });
    // As soon as next.md is in the cloud, the old name goes as well. That is why 'One' is missing
    // from the final list.
    expect(await settle(one, other)).toEqual(['One and a half', 'Two']);
  },
);

test('downloads a changed file without a conflict copy after its download has failed', async () => {
  const { one, other } = await shareFolder('address', { 'plan.md': 'One' });
  one.folders.write('Folder', 'plan.md', 'Two');
  await one.sync();
  const getSnapshotFileDownload = () => Promise.reject(new Error('Offline'));
  const api = { ...callsOf(state, 'address'), getSnapshotFileDownload };
  // A failed download must not be noted as done. If the sync remembered the new version while the
  // disk still had 'One', the next sync would take 'One' for a change by the user and make a
  // conflict copy.
  expect(await other.sync({ api })).toMatchObject({ failed: ['plan.md'] });
  await other.sync();
  expect(other.texts()).toEqual({ 'plan.md': 'Two' });
});

test('sends nothing more after the user has signed out during a sync', async () => {
  const { folders, sync } = await joinProject(state, 'signed-out', 'one');
  folders.write('Folder', 'plan.md', 'One');
  const api = callsOf(state, 'signed-out');
  const prepareSnapshotUpload: typeof api.prepareSnapshotUpload = (...contents) => {
    // The session ends just before the sync asks for permission to upload. The sync must then stop
    // with an error, and the empty cloud proves that no commit followed.
    resetSession();
    return api.prepareSnapshotUpload(...contents);
  };
  await expect(sync({ api: { ...api, prepareSnapshotUpload } })).rejects.toThrow('Session changed');
  expect(cloudTexts(state, 'signed-out')).toEqual({});
});

test('keeps what the user has undone after an interrupted sync', async () => {
  const { one, other } = await shareFolder('undone', { 'plan.md': 'First', 'bin.md': 'Bin' });
  one.folders.write('Folder', 'plan.md', 'Second');
  one.folders.remove('Folder', 'bin.md');
  const api = callsOf(state, 'undone');
  const commitSnapshot: typeof api.commitSnapshot = async (...change) => {
    await api.commitSnapshot(...change);
    throw new Error('Lost answer');
  };
  await expect(one.sync({ api: { ...api, commitSnapshot } })).rejects.toThrow('Lost answer');
  // The cloud now has 'Second' and no bin.md, but the device still remembers the state before the
  // lost answer. Compared with that, the restored files look unchanged, and a simple sync would
  // download 'Second' and delete bin.md. It has to notice that the cloud's state came from this
  // device and that the user has gone back since.
  one.folders.write('Folder', 'plan.md', 'First');
  one.folders.write('Folder', 'bin.md', 'Bin');
  expect(await settle(one, other)).toEqual(['Bin', 'First']);
});

test('doesn’t delete the files of a folder without asking if the cloud has lost its files', async () => {
  const { one, other } = await shareFolder('lost', { 'plan.md': 'One' });
  one.folders.write('Folder', 'next.md', 'Two');
  await one.sync();
  const api = callsOf(state, 'lost');
  const { state: now } = await api.listSnapshotFiles('lost');
  // The list of files is empty in each case below. Only the revision and the file count that the
  // cloud states with it differ, and they decide how far the sync believes the list.
  const listing = (revision: number, file_count: number) => ({
    api: {
      ...api,
      listSnapshotFiles: async () => ({
        items: [],
        next_page_token: '',
        state: { ...now, revision, file_count },
      }),
    },
  });
  // Both lists are rejected without a question: the first gives revision 0 for a project that has
  // been synced, the second gives a count of 2 but contains no file.
  await expect(one.sync(listing(0, 0))).rejects.toThrow('noList');
  await expect(one.sync(listing(now.revision, 2))).rejects.toThrow('noList');
  const questions: string[] = [];
  const confirm = async (doubt: string, count: number) => {
    questions.push(`${doubt} ${count}`);
    return false;
  };
  // This list doesn't contradict itself and could mean that others have deleted everything, so the
  // user decides. The 2 in the question are plan.md and next.md.
  expect(await one.sync({ ...listing(9, 0), confirm })).toBeUndefined();
  expect(questions).toEqual(['removeHere 2']);
  // A lower revision shows that the cloud was reset to an earlier state.
  await one.sync(listing(now.revision - 1, 0));
  expect(one.texts()).toMatchObject({ 'next.md': 'Two' });
  expect(await settle(one, other)).toEqual(['One', 'Two']);
});

test('doesn’t let the assistant replace a member’s file', async () => {
  const { one, other } = await shareFolder('assistant', { 'notes/tides.md': 'One' });
  // The two names differ only in a capital letter. On a disk that ignores case they would be the
  // same file, so the assistant's text gets a name with a number even though the paths are not
  // equal letter by letter.
  await writeAsAssistant(state, 'assistant', 'notes/Tides.md', 'Two');
  await settle(one, other);
  expect(one.texts()).toEqual({ 'notes/tides.md': 'One', 'notes/Tides 2.md': 'Two' });
});

// The first name is the lock file of LibreOffice, the others are those of Office, which in longer
// names replaces the first two letters: document1.docx becomes ~$cument1.docx. The sync must find
// the open document from each form.
test.each(['.~lock.document1.docx#', '~$document1.docx', '~$cument1.docx'])(
  'keeps others’ changes when a document is saved that was open during the sync: %s',
  async (lock) => {
    const { one, other } = await shareFolder(lock, {
      'a/document1.docx': 'One',
      'a/b.docx': 'One',
    });
    one.folders.write('Folder', 'a/document1.docx', 'Two');
    one.folders.remove('Folder', 'a/b.docx');
    await one.sync();
    other.folders.write('Folder', `a/${lock}`, '');
    // The lock protects only its own document. The deletion of b.docx is carried out in the same
    // folder, while 'Two' has to wait. If the sync noted 'Two' as received, the later 'Three'
    // would replace it without a conflict.
    expect(await other.sync()).toMatchObject({ deletedLocal: 1, failed: ['a/document1.docx'] });
    other.folders.write('Folder', 'a/document1.docx', 'Three');
    other.folders.remove('Folder', `a/${lock}`);
    expect(await settle(one, other)).toEqual(['Three', 'Two']);
  },
);

test('keeps others’ changes when a document is saved that was opened during the sync', async () => {
  const { one, other } = await shareFolder('opened', { 'a.docx': 'One' });
  one.folders.write('Folder', 'a.docx', 'Two');
  await one.sync();
  const bridge = await other.bridge.sync.begin('opened');
  const pull: SyncBridge['pull'] = (...order) => {
    // The document is opened only when its download begins, so a check at the start of the sync
    // can't see the lock file. Even so, the correction that is saved later must not push out
    // 'Two'.
    other.folders.write('Folder', '~$a.docx', '');
    return bridge.pull(...order);
  };
  await other.sync({ bridge: { ...bridge, begin: async () => ({ ...bridge, pull }) } });
  other.folders.write('Folder', 'a.docx', 'One, corrected');
  other.folders.remove('Folder', '~$a.docx');
  expect(await settle(one, other)).toEqual(['One, corrected', 'Two']);
});

test('doesn’t undo a change of capital letters because the document is open on another computer', async () => {
  const one = await joinProject(state, 'capitals', 'one', 'exact');
  const other = await joinProject(state, 'capitals', 'other', 'loose');
  one.folders.write('Folder', 'plan.docx', 'One');
  one.folders.write('Folder', 'list.docx', 'Two');
  await one.sync();
  await other.sync();
  other.folders.write('Folder', '~$plan.docx', '');
  one.folders.rename('Folder', 'plan.docx', 'Plan.docx');
  await one.sync();
  // On the loose disk both names mean the same file, and it can't be renamed while it is open.
  // Both are reported, and the old spelling that remains must not go back to the cloud as a change
  // by this member. The rename follows once the lock file has gone.
  expect(await other.sync()).toMatchObject({ failed: ['plan.docx', 'Plan.docx'] });
  other.folders.remove('Folder', '~$plan.docx');
  await other.sync();
  await one.sync();
  expect(one.texts()).toEqual({ 'Plan.docx': 'One', 'list.docx': 'Two' });
  expect(other.texts()).toEqual(one.texts());
});

test('keeps a file for others if a Mac has moved it to iCloud, and doesn’t download it again', async () => {
  const { one, other } = await shareFolder('icloud', { 'a/r\u00E9sum\u00E9.pdf': 'One' });
  const texts = one.texts();
  other.folders.remove('Folder', 'a/r\u00E9sum\u00E9.pdf');
  // macOS replaces a file that it has moved to iCloud with a hidden placeholder, named with a dot
  // in front and .icloud at the end. Here the placeholder writes each é as a letter plus an
  // accent, unlike the shared name, so the names match only if both spellings count as equal.
  other.folders.write('Folder', 'a/.re\u0301sume\u0301.pdf.icloud', 'Elsewhere');
  const left = other.texts();
  await other.sync({ platform: 'macos' });
  // The folder is chosen and bound once more with the same files. The placeholder must protect the
  // file after a new binding, too, and must not cause a download.
  other.folders.choose('Folder', left);
  await other.bridge.bindFolder('icloud', []);
  await other.sync({ platform: 'macos' });
  await one.sync();
  expect([one.texts(), other.texts()]).toEqual([texts, left]);
});

test('keeps a file for others if it was renamed while a Mac had it in iCloud', async () => {
  const texts = { 'plan.pdf': 'One', 'list.pdf': 'Two', 'notes.md': 'Three' };
  const { one, other } = await shareFolder('renamed', texts);
  other.folders.remove('Folder', 'plan.pdf');
  other.folders.remove('Folder', 'notes.md');
  other.folders.write('Folder', 'old/.plan.pdf.icloud', 'Elsewhere');
  // Only notes.md counts as deleted. plan.pdf is missing as well, but a placeholder for the same
  // name lies in another folder, so it may have been moved there. Until its contents can be
  // compared, both paths are reported and the cloud keeps the file.
  expect(await other.sync({ platform: 'macos' })).toMatchObject({
    deletedCloud: 1,
    failed: ['old/plan.pdf', 'plan.pdf'],
  });
  other.folders.remove('Folder', 'old/.plan.pdf.icloud');
  other.folders.write('Folder', 'old/plan.pdf', 'One');
  await settle(one, other);
  expect(one.texts()).toEqual({ 'old/plan.pdf': 'One', 'list.pdf': 'Two' });
});

test.each([
  ['ignored-once', 1],
  ['ignored-twice', 2],
])(
  'keeps a file that the rules leave out for others if a member deletes their own copy: %s',
  async (projectId, syncs) => {
    const texts = { 'Old offers/barn.md': 'One', 'plan.md': 'Two' };
    const { one, other } = await shareFolder(projectId, texts);
    const ignoreRules = ['Old offers/'];
    await other.bridge.setIgnoreRules(projectId, ignoreRules);
    // The member's copy is deleted after the first pass. With one sync the rule is lifted before
    // another sync sees the deletion, with two a sync sees it while the rule applies. In both
    // cases it must not count as a deletion for all, and the file returns once the rules are
    // empty.
    for (let count = 1; count <= syncs; count += 1) {
      expect(await other.sync({ ignoreRules })).toMatchObject({ deletedCloud: 0, downloaded: 0 });
      if (count === 1) other.folders.remove('Folder', 'Old offers/barn.md');
    }
    await other.bridge.setIgnoreRules(projectId, []);
    await other.sync();
    await one.sync();
    expect([one.texts(), other.texts()]).toEqual([texts, texts]);
  },
);

test('applies the rules to files that a shell returns because it compares rules letter by letter', async () => {
  const shared = { 'Secrets/plan.md': 'One' };
  const { one, other } = await shareFolder('letters', shared);
  // Neither rule fits its path literally: one has a small letter where the folder has a capital,
  // the other a backslash where the path has a slash. The device therefore returns these files,
  // and the sync itself has to leave them out.
  const ignoreRules = ['secrets/', 'private\\notes'];
  await one.bridge.setIgnoreRules('letters', ignoreRules);
  one.folders.write('Folder', 'Secrets/plan.md', 'Two');
  one.folders.write('Folder', 'private/notes/diary.md', 'Three');
  await one.sync({ ignoreRules });
  await other.sync();
  // The file that the members already had stays with them.
  expect(other.texts()).toEqual(shared);
  expect(one.texts()).toEqual({ 'Secrets/plan.md': 'Two', 'private/notes/diary.md': 'Three' });
});

test.each([
  ['complete', {}],
  ['interrupted', { listSnapshotFiles: () => Promise.reject(new Error('Offline')) }],
])(
  'asks before it uploads files that a rule had ignored in the last sync, which was %s',
  async (projectId, calls) => {
    const { other } = await shareFolder(projectId, { 'plan.md': 'One' });
    const ignoreRules = ['diary', '*.log'];
    await other.bridge.setIgnoreRules(projectId, ignoreRules);
    other.folders.write('Folder', 'diary/today.md', 'Two');
    const api = { ...callsOf(state, projectId), ...calls };
    // The interrupted case rejects here, and the test goes on. Even such a sync must leave a note
    // of what the rules held back, or the next one would take diary/today.md for an ordinary new
    // file.
    await other.sync({ ignoreRules, api }).catch(() => undefined);
    // Another member removes a rule.
    await other.bridge.setIgnoreRules(projectId, ['*.log']);
    other.folders.write('Folder', 'plan.md', 'Three');
    const confirm = vi.fn(async () => false);
    expect(await other.sync({ ignoreRules: ['*.log'], confirm })).toBeUndefined();
    // The 1 is diary/today.md. plan.md is not counted, because no rule had ignored it, but saying
    // no stops the whole sync, so its new text 'Three' doesn't reach the cloud either.
    expect(confirm.mock.calls).toEqual([['giveIgnored', 1]]);
    expect(cloudTexts(state, projectId)).toEqual({ 'plan.md': 'One' });
  },
);

test.each([
  ['loose', 'notes', 'Notes'],
  ['apart', 'r\u00E9sum\u00E9', 're\u0301sume\u0301'],
] as const)(
  'adds a new file to the same folder for all members if a disk (%s) writes its name differently',
  async (disk, folder, written) => {
    const one = await joinProject(state, folder, 'one');
    const other = await joinProject(state, folder, 'other', disk);
    one.folders.write('Folder', `${folder}/plan.md`, 'One');
    await one.sync();
    // The new file comes from a folder whose name is spelled differently on this disk. It must go
    // to the cloud under the spelling that is already there, so 'Notes/list/next.md' becomes
    // 'notes/list/next.md'. Otherwise the exact disk of `one` would get two folders.
    other.folders.write('Folder', `${written}/list/next.md`, 'Two');
    await other.sync();
    await one.sync();
    expect(one.texts()).toEqual({
      [`${folder}/plan.md`]: 'One',
      [`${folder}/list/next.md`]: 'Two',
    });
  },
);

test('doesn’t sync files of operating systems, open documents and version control', async () => {
  const { one, other } = await shareFolder('systems', {
    '.DS_Store': 'One',
    'a/Thumbs.db': '',
    'a/._plan.docx': 'One',
    '.git/hooks/pre-commit': 'One',
    'a/.GIT/config': 'One',
    '~$plan.docx': 'One',
    '~WRL0001.tmp': 'One',
    'a/.~lock.plan.odt#': 'One',
  });
  expect(other.texts()).toEqual({});
  // Both members now have a .DS_Store with different texts. This is no conflict: the file is
  // neither uploaded nor replaced, and each member keeps their own.
  other.folders.write('Folder', '.DS_Store', 'Other');
  expect(await other.sync()).toMatchObject({ uploaded: 0, conflicts: [] });
  expect(one.texts()).toMatchObject({ '.DS_Store': 'One' });
});

test('stores the sync state within a second, but not after each download', async () => {
  const texts = Object.fromEntries(
    Array.from({ length: 250 }, (_, index) => [`${index}.md`, 'One']),
  );
  const one = await joinProject(state, 'many', 'one');
  for (const [path, text] of Object.entries(texts)) one.folders.write('Folder', path, text);
  await one.sync();
  const other = await joinProject(state, 'many', 'other');
  const bridge = await other.bridge.sync.begin('many');
  const noted = async () => Object.keys((await bridge.baseline('many')).entries).length;
  const updateBaseline = vi.fn(bridge.updateBaseline);
  // Only these two functions are faked, so the delayed storing waits for the test to move the
  // clock, while promises go on as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  let begun = 0;
  const pull: SyncBridge['pull'] = async (...order) => {
    begun += 1;
    // When the 20th download begins, 19 others have begun, but some may still be running, so the
    // test asks for more than 10 entries and not for 19. Before the clock moves, none is stored.
    // At the end, 250 downloads may have caused at most 9 updates.
    if (begun === 20) {
      expect(await noted()).toBe(0);
      await vi.advanceTimersByTimeAsync(1000);
      expect(await noted()).toBeGreaterThan(10);
    }
    return bridge.pull(...order);
  };
  const slow = { ...bridge, pull, updateBaseline };
  await other.sync({ bridge: { ...bridge, begin: async () => slow } });
  expect(other.texts()).toEqual(texts);
  expect(updateBaseline.mock.calls.length).toBeLessThan(10);
});

// Windows allows no colon in a name and no dot at the end of one, and reserves names such as Nul.
// In the last two rows the path collides with Plan.md on a disk that ignores case: as the same
// file, or as a folder where there is a file.
test.each([
  ['refused-name', 'loose', undefined, 'why?.md'],
  ['changed-name', 'exact', 'windows', 'Q: ideas.md'],
  ['changed-folder', 'exact', 'windows', 'list./part.md'],
  ['device-name', 'exact', 'windows', 'notes/Nul.md'],
  ['name-of-file', 'loose', undefined, 'plan.md'],
  ['folder-like-file', 'loose', undefined, 'plan.md/part'],
] as const)(
  'keeps a file for the others that one computer can’t store, and reports it in each sync: %s',
  async (projectId, disk, platform, path) => {
    const texts = { 'Plan.md': 'One', [path]: 'Two' };
    const { one } = await shareFolder(projectId, texts);
    const other = await joinProject(state, projectId, 'third', disk);
    // The second round checks that the missing file isn't taken for a deletion. After the first,
    // the computer has synced without having it, and a careless sync would now remove it from the
    // cloud and from the folder of `one`.
    for (const _ of [1, 2]) {
      expect(await other.sync({ platform })).toMatchObject({ failed: [path] });
      await one.sync();
      expect([one.texts(), Object.keys(other.texts())]).toEqual([texts, ['Plan.md']]);
    }
  },
);
