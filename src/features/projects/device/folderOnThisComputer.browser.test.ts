/*
 * Runs the folder binding, the device channel and the assistant's local tools against a test
 * service and a doubled desktop shell. A question goes to the service over HTTP, and its effects
 * are checked in the answer, the shell's folders and the project store. The tests share one
 * project and must run in order: the second starts by removing the device that the first has
 * bound. It also replaces `stop` whenever it starts a new channel.
 */
import { service } from '#base/testing/service.ts';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { projectApi, projectMembersApi } from '../api.ts';
import type { ProjectRecord } from '../records.ts';
import { bindProjectFolder, removeThisDevice, setProjectScriptsAllowed } from './binding.ts';
import { useDesktopProjectStore } from './desktopProjectStore.ts';
import { startDeviceChannel } from './deviceChannel.ts';
import { reportFolder } from './folderReports.ts';

const projectId = 'sample-tool-library';
const shell = installDesktopShell();
let tokens: Awaited<ReturnType<typeof service.signIn>>;
let project: ProjectRecord;
let stop: () => void;

beforeAll(async () => {
  tokens = await service.signIn();
  storeTokens(tokens);
  project = await projectApi.getProject(projectId);
  stop = startDeviceChannel();
});
// The arrow function reads `stop` at the end, so it closes the channel that was started last.
// While this line runs, `stop` is still unset.
afterAll(() => stop());

const state = useDesktopProjectStore.getState;
/**
 * Asks the service, while `state().channel` only shows this computer's view. The array must match
 * in length too, so a second bound device would fail the check.
 */
const isOnline = () =>
  expect
    .poll(async () => (await projectApi.getProject(projectId)).bound_devices)
    .toMatchObject([{ device_name: 'Studio desk', platform: 'macos', online: true }]);

/** Sends a request to the assistant, and returns the events of its response. */
async function ask(path: string, body: object) {
  const answer = await fetch(`${service.address}/api/v1/profile/${path}`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${tokens.access_token}`, 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  });
  const told = await answer.text();
  // The whole body has been read by now, so the last element is the final event. The helpers below
  // expect it to carry `completed`.
  return [...told.matchAll(/^data: (.*)$/gm)].map(
    ([, event]) => JSON.parse(event!) as Record<string, Record<string, never>>,
  );
}
const question = (inputText: string) => ask('chat:stream', { projectId, content: [{ inputText }] });
const answerTo = async (text: string) => (await question(text)).at(-1)!.completed!.answer;

async function approve(text: string) {
  // The first request stops at a proposal. The decision needs the session and proposal ids from
  // that same event, and the answer then comes from the second response.
  const { sessionId, proposal } = (await question(text)).find((event) => event.proposal)!;
  const decision = 'PROFILE_CHAT_TOOL_PROPOSAL_DECISION_APPROVE';
  const path = `chat/proposals/${String(proposal!.proposalId)}:resolve`;
  return (await ask(path, { sessionId, decision })).at(-1)!.completed!.answer;
}

test('lets the assistant use the files and scripts in a project folder as far as the user allows', async () => {
  const texts = { 'Lathe.md': 'It needs two people.', 'run.py': 'print(1)', 'door.key': '4711' };
  shell.folders.choose('Tools', texts);
  await bindProjectFolder(project);
  await expect.poll(() => state().channel).toBe('online');
  await isOnline();

  expect(await answerTo('Which files are there?')).toContain('door.key');
  // Another member changes the ignore rules on another computer.
  await projectApi.updateProject(projectId, { ignore_rules: ['*.key'] });
  // Without `isChanged`, a report from the last 600,000 ms would end this call before it takes
  // over the new rules.
  await reportFolder(projectId, { isChanged: true });
  expect(await answerTo('Which files are there?')).not.toContain('door.key');
  expect(await answerTo('Read Lathe.md')).toBe('It needs two people.');
  shell.folders.write('Tools', '.git/config.txt', 'A secret');
  expect(await answerTo('Read .git/config.txt')).not.toContain('A secret');
  // The match also checks the length, so the attempt to read `.git/config.txt` has left no entry.
  expect(state().localReads).toMatchObject([{ projectId, path: 'Lathe.md' }]);
  expect(await answerTo('Search my files for people')).toContain('**Lathe.md**, 1');
  expect(await approve('Write a file on my computer about tides')).toBe('Done.');
  expect(shell.folders.textsOf('Tools')['tides.md']).toContain('Written by the assistant');
  shell.folders.write('Tools', 'winds.md', 'no text\0');
  expect(await approve('Write a file on my computer about winds')).toContain('did not work');
  expect(shell.folders.textsOf('Tools')['winds.md']).toBe('no text\0');

  expect(await approve('Run run.py now')).toContain('allows no scripts');
  await projectApi.updateProject(projectId, { exec_enabled: true });
  expect(await approve('Run run.py now')).toContain('没有允许运行');
  // Scripts need both the project's `exec_enabled` and the permission on this computer. Of the two
  // refused attempts, just one has reached the shell.
  expect(shell.inputsOf('Workspace.run')).toHaveLength(1);
  expect(await setProjectScriptsAllowed(projectId, true)).toBe(true);
  expect(await approve('Run run.py.')).toBe('Done.');
});

test('releases a folder that the service refuses or revokes, but not the folder of another user', async () => {
  await removeThisDevice(projectId);
  await service.script(`POST /projects/${projectId}/devices`, { status: 403 });
  await expect(bindProjectFolder(project)).rejects.toThrow();
  expect(shell.folders.leave()).toEqual([]);
  expect(state().bindings).toEqual({});
  // The disk was disconnected.
  const workspace = shell.plugins.Workspace as Record<string, () => Promise<void>>;
  // Only the next call fails. The later `bindProjectFolder` reaches the real method again.
  vi.spyOn(workspace, 'setIgnore').mockRejectedValueOnce(new Error('EIO'));
  await expect(bindProjectFolder(project)).rejects.toThrow('EIO');
  expect((await projectApi.getProject(projectId)).bound_devices).toEqual([]);

  await bindProjectFolder(project);
  await expect.poll(() => state().channel).toBe('online');
  await isOnline();
  // Another member of the project signs in on this computer.
  stop();
  const other = await service.signIn('new@example.com');
  const invitation = await projectMembersApi.createProjectInvitation(projectId, { role: 'editor' });
  // The token is passed explicitly because the stored tokens still belong to the first user, who
  // has created the invitation.
  await service.post(`/project-invitations/${invitation.token}:accept`, {}, other.access_token);
  storeTokens(other);
  stop = startDeviceChannel();
  await expect.poll(() => state().channel).toBe('online');
  // The folder's stored owner is the first user, so `ownBindings` leaves it out for this one. The
  // shell still has it, even after the refused binding below.
  expect(state().bindings).toEqual({});
  await expect(bindProjectFolder(project)).rejects.toThrow();
  expect(shell.folders.leave()).toMatchObject([{ workspace: { tag: projectId } }]);

  stop();
  storeTokens(tokens);
  stop = startDeviceChannel();
  await expect.poll(() => state().channel).toBe('online');
  expect(state().bindings).toHaveProperty(projectId);
  await projectApi.removeProjectDevice(projectId, 'this-computer');
  // The removal reaches the store through the running channel, so the test has to wait for it.
  await expect.poll(() => state().bindings).toEqual({});
  expect(shell.folders.leave()).toEqual([]);
});
