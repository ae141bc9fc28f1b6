/*
 * Tests the folder bridge on a double of the desktop shell, whose `Workspace` plugin works on
 * simulated folders. `bind` sets up a folder with the given texts and binds it to the project. The
 * tests then use the bridge as the sync or the assistant would, while `folders` shows the
 * resulting texts and lets a test change files behind the bridge's back. Downloads go through a
 * stubbed `fetch`, which is also the place to change the folder in the middle of a download.
 */
import { sha256 as sha256Of } from '@noble/hashes/sha2.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import { expect, test, vi } from 'vitest';
import type { DesktopPlugins } from '#hosts/desktop/contract.ts';
import { createHostDouble } from '#hosts/doubles/plugins.ts';
import { projectFolders } from '#hosts/doubles/projectFolders.ts';
import type { LocalToolRequest } from './localTools.ts';
import { createOlderSync } from './olderSync.ts';
import { createDesktopFolderBridge } from './desktopFolderBridge.ts';
import { normalizeIgnoreRules } from './desktopFolders.ts';

const projectId = 'project';

async function bind(texts: Record<string, string>) {
  const { behaviour, folders } = projectFolders();
  const host = createHostDouble({ Workspace: behaviour });
  const workspace = host.plugins.Workspace as unknown as DesktopPlugins['Workspace'];
  const bridge = createDesktopFolderBridge(workspace);
  // The choice has to be made before `bindFolder`, which gets no selection id here and so depends
  // on what the shell offers.
  folders.choose('Folder', texts);
  await bridge.bindFolder(projectId, []);
  // `more` adds fields beside the arguments, such as a deadline.
  const call = (tool: string, args: object, more = {}) =>
    bridge.toolCall({ projectId, tool, args, ...more } as LocalToolRequest);
  return { host, folders, bridge, call };
}

const hashOf = async ({ bridge }: Awaited<ReturnType<typeof bind>>, path: string) => {
  const read = await bridge.readFile(projectId, { path });
  return read.ok ? read.sha256 : '';
};

test('applies all edits in order, or none of them', async () => {
  const bound = await bind({ 'a.md': 'one one two' });
  // Stays the hash of the first text throughout the test. It is still valid after the refused
  // edits, as these write nothing.
  const expectedSha256 = await hashOf(bound, 'a.md');
  const edit = (...edits: [string, string, boolean?][]) =>
    bound.call('apply_edit', {
      path: 'a.md',
      expectedSha256,
      edits: edits.map(([oldText, newText, replaceAll]) => ({ oldText, newText, replaceAll })),
    });
  // After the first edit the text is "one one x". The second edit finds "one" twice and doesn't
  // set `replaceAll`, so it is ambiguous. The message counts the edits from 1.
  expect(await edit(['two', 'x'], ['one', 'x'])).toMatchObject({
    failure: 'conflict',
    message: '第 2 处要替换的原文出现了 2 次，不唯一',
  });
  expect(await edit(['none', 'x'])).toMatchObject({ failure: 'conflict' });
  expect(bound.folders.textsOf('Folder')).toEqual({ 'a.md': 'one one two' });
  // Two replacements of "one" and one of "two" make 3. The new text "$&" has to be inserted as it
  // is, although `String.replace` would read it as a pattern for the matched text.
  expect(await edit(['one', '$&', true], ['two', 'three'])).toMatchObject({ replacements: 3 });
  expect(bound.folders.textsOf('Folder')).toEqual({ 'a.md': '$& $& three' });
  // The file has changed since `expectedSha256` was read, so this edit is refused even though
  // "three" occurs once.
  expect(await edit(['three', 'x'])).toMatchObject({ message: '文件在读取后已被修改' });
});

test('reads a text in parts without splitting a character', async () => {
  // The byte order mark isn't counted, and the violin is one character although it takes two
  // UTF-16 units. So the text has 3 characters.
  const { bridge } = await bind({ 'a.md': '\uFEFF🎻ab' });
  // The spaces and the slash around the path must not prevent the bridge from finding the file.
  const read = (offset: number, maxChars?: number) =>
    bridge.readFile(projectId, { path: ' a.md/ ', offset, maxChars });
  expect(await read(0, 1)).toMatchObject({ content: '🎻', totalChars: 3, nextOffset: 1 });
  // -1 means that there is nothing left to read. An offset behind the end gives an empty text and
  // no error.
  expect(await read(1)).toMatchObject({ content: 'ab', nextOffset: -1 });
  expect(await read(9)).toMatchObject({ content: '', nextOffset: -1 });
});

test('limits the run time of a script, and does not start it after its deadline', async () => {
  const { host, bridge, call } = await bind({ 'a.py': '' });
  await bridge.setScriptsAllowed(projectId, true);
  const run = (timeoutSec?: number, deadline?: number) =>
    call(
      'run_script',
      { interpreter: 'python', scriptPath: 'a.py', args: [], timeoutSec },
      { deadline },
    );
  for (const seconds of [0, 900, undefined]) expect(await run(seconds)).toMatchObject({ ok: true });
  const limits = host
    .inputsOf('Workspace.run')
    .map((input) => (input as { timeoutMs: number }).timeoutMs);
  // 0 seconds are raised to 1, 900 are cut to 600, and a missing limit becomes 120 seconds.
  expect(limits).toEqual([1000, 600_000, 120_000]);
  expect(await run(120, Date.now() - 1)).toMatchObject({ failure: 'timeout' });
  // The count is still 3, so the late script was not even passed to the shell.
  expect(host.inputsOf('Workspace.run')).toHaveLength(3);
});

test('does not overwrite a file that was created while a file of the same name is downloaded', async () => {
  const { bridge, folders } = await bind({});
  const sha256 = bytesToHex(sha256Of(new TextEncoder().encode('Theirs')));
  // The user's file appears while the download is running, after the order was made for a path
  // without a file. A check before the download alone would miss it.
  vi.stubGlobal('fetch', async () => {
    folders.write('Folder', 'plan.md', 'Mine');
    return new Response('Theirs');
  });
  const order = { path: 'plan.md', url: 'theirs', sha256, expectedLocalSha256: '' };
  for (const sync of [bridge.sync, createOlderSync(bridge, bridge.sync)])
    expect(await sync.pull(projectId, order)).toMatchObject({ failure: 'conflict' });
  expect(folders.textsOf('Folder')).toEqual({ 'plan.md': 'Mine' });
  vi.unstubAllGlobals();
});

test('does not overwrite a file that is moved to the path of a running download', async () => {
  const { bridge, folders } = await bind({ plan: 'Mine' });
  const sha256 = bytesToHex(sha256Of(new TextEncoder().encode('Theirs')));
  vi.stubGlobal('fetch', async () => {
    // The old file name becomes a folder, and the user's text now lies at the path of the
    // download.
    folders.rename('Folder', 'plan', 'plan/part');
    return new Response('Theirs');
  });
  const order = { path: 'plan/part', url: 'theirs', sha256, expectedLocalSha256: '' };
  expect(await bridge.sync.pull(projectId, order)).toMatchObject({ ok: false });
  // Only the texts are compared, so the test requires that "Mine" survives and "Theirs" is not
  // written, whatever the path is.
  expect(Object.values(folders.textsOf('Folder'))).toEqual(['Mine']);
  vi.unstubAllGlobals();
});

test.each([
  ['photo.png', 'unsupported_format'],
  ['new/plan.md', 'internal'],
])(
  'downloads %s although the shell cannot reserve the name with an empty text file',
  async (path, code) => {
    const { bridge, folders, host } = await bind({});
    // Each text write now fails with the given code. This must not stop the download, because the
    // shell may refuse an empty text file where it accepts the downloaded one.
    host.answer('Workspace.write', new Error(`[${code}] Refused`));
    const sha256 = bytesToHex(sha256Of(new TextEncoder().encode('Theirs')));
    vi.stubGlobal('fetch', async () => new Response('Theirs'));
    const order = { path, url: 'theirs', sha256, expectedLocalSha256: '' };
    expect(await bridge.sync.pull(projectId, order)).toEqual({ ok: true, path });
    expect(folders.textsOf('Folder')).toEqual({ [path]: 'Theirs' });
    vi.unstubAllGlobals();
  },
);

test('refuses paths outside the project folder', async () => {
  const { call, bridge } = await bind({});
  // "b/../../a" leaves the folder only once it is resolved: "b/.." cancels out, and "../a"
  // remains. The others use a backslash, an absolute path and a drive letter.
  for (const path of ['../a', 'b/../../a', String.raw`..\a`, '/etc/passwd', 'C:/a'])
    expect(await call('write_file', { path, content: 'x' })).toMatchObject({
      failure: 'path_outside',
    });
  expect(await bridge.readFile('another', { path: 'a' })).toMatchObject({
    failure: 'project_not_bound',
  });
});

test('neither reads nor writes files of a version control system', async () => {
  const { call, folders } = await bind({ '.git/config': 'A secret' });
  // The correct hash is passed, so that an outdated hash can't be the reason for the refusal.
  const expectedSha256 = bytesToHex(sha256Of(new TextEncoder().encode('A secret')));
  const edits = [{ oldText: 'A', newText: 'No', replaceAll: false }];
  // The spellings differ in case, in a leading "./" and in backslashes with a detour through "a",
  // but all lead to the same file.
  for (const path of ['.git/config', './.GIT/config', String.raw`a\..\.git\config`])
    for (const tool of ['read_file', 'write_file', 'apply_edit', 'list_files'])
      expect(await call(tool, { path, content: 'x', expectedSha256, edits })).toMatchObject({
        failure: 'permission_denied',
      });
  // A search over the whole folder isn't refused. It just leaves these files out.
  expect(await call('search', { query: 'secret' })).toMatchObject({ matches: [] });
  expect(folders.textsOf('Folder')).toEqual({ '.git/config': 'A secret' });
});

test('binds a project to its newest folder, and releases all earlier folders', async () => {
  const { bridge, folders } = await bind({});
  folders.choose('Picked');
  const picked = await bridge.pickFolder();
  // This project id is refused, but the selection stays usable, as the next call shows.
  expect(await bridge.bindFolder('a b', [], picked!.selectionId)).toBeUndefined();
  expect(await bridge.bindFolder(projectId, [], picked!.selectionId)).toMatchObject({
    folderName: 'Picked',
  });
  expect(folders.leave()).toHaveLength(1);
  // Once bound, the selection can be neither released nor bound again, and these attempts leave
  // the binding as it is.
  expect(await bridge.releaseFolder(picked!.selectionId)).toBe(false);
  expect(await bridge.bindFolder(projectId, [], picked!.selectionId)).toBeUndefined();
  expect(await bridge.bindings()).toMatchObject([{ projectId, folderName: 'Picked' }]);
});

test('leaves out a folder with accents in both Unicode forms, but never at the cost of another rule', async () => {
  // The folder name has an "e" followed by a combining accent, while the rule has the single
  // character "é". They look the same but differ as strings.
  const { bridge } = await bind({ 'Prive\u0301/diary.md': 'A secret' });
  await bridge.setIgnoreRules(projectId, ['Priv\u00E9/']);
  expect(await bridge.sync.scan(projectId)).toMatchObject({ files: [] });
  // These are 200 rules. The list must come back unchanged, so no rule is dropped to make room for
  // a second form of the first one.
  const rules = ['Priv\u00E9/', ...Array.from({ length: 199 }, (_, index) => `${index}.md`)];
  expect(normalizeIgnoreRules(rules)).toEqual(rules);
});
