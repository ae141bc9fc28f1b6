/*
 * Drives the recorder store through its phases and checks which recordings end up in which
 * project. A phase change reaches the workspace meeting store, then the link sender, then the
 * service, so most results are polled. The tests compare two sides: the links that wait in local
 * storage and the moments that the service lists for a project. They share the storage, the stores
 * and the service, so what one test leaves behind is visible to the next.
 */
import { service } from '#base/testing/service.ts';
import { afterEach, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { randomUuid } from '#base/random.ts';
import { prepareRecorder, registerRecorderActions } from '#features/recorderState/actions.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { testTarget } from '#models/conferences/testTarget.ts';
import { createRecordedMoment } from '#features/upload/sending/recordedMoment.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { projectApi } from './api.ts';
import { addRecordingsToProjects } from './addRecordingsToProjects.ts';
import { useRecordingLinkFailures } from './recordingLinks.ts';
import { recordingProjects } from './recordingProjects.ts';
import { startWorkspaceRecording } from './startWorkspaceRecording.ts';
import { projectRecordingsApi } from './recordingsApi.ts';
import { useWorkspaceMeetingStore } from './workspaceMeetingStore.ts';
import { mirrorWorkspaceRecording } from './workspaceRecording.ts';

/**
 * Some tests script requests by path and repeat this id there, so both must change together.
 */
const library = { id: 'sample-tool-library', name: 'Tool library' };
const workshop = { id: 'sample-mill-lane', name: 'Mill Lane workshop' };
const linked = async ({ id }: typeof library) =>
  (await projectApi.listProjectMoments(id)).items.map(({ moment_id }) => moment_id);
const waiting = () => Object.keys(localStorage).filter((key) => /project-links/.test(key));
/**
 * Before anything has been stored there is no key. `getItem` then finds no entry, and the result
 * is an empty list.
 */
const stored = () => JSON.parse(localStorage.getItem(waiting()[0]!) ?? '[]') as unknown[];

let stop: () => void;
/**
 * The mirror must run as well, because it turns recorder changes into workspace recordings. Only
 * the second call returns a function to stop with. The 1 is the user id under which links and
 * projects are stored.
 */
function start() {
  mirrorWorkspaceRecording();
  stop = addRecordingsToProjects(1);
}
beforeAll(async () => storeTokens(await service.signIn()));
// Some tests do not call `start`, or have already called `stop` themselves, so `stop` has to
// tolerate repeated calls.
afterEach(() => stop());

/** Simulates a short recording. The id of its moment is known only at the end. */
function record(about: Parameters<typeof writeRecorder>[0]) {
  // The phases are written one by one so that subscribers see each change. The first write clears
  // the ids, or the new recording would carry those of the one before it.
  writeRecorder({ activeMomentId: undefined, recordingKey: undefined, phase: 'starting' });
  writeRecorder({ phase: 'recording' });
  writeRecorder({ phase: 'idle', ...about });
}

// The recorder is already running under the key `early` when `start` is called, and another
// recording follows before the first one is saved. Moment 4 must still reach the library, so the
// project has to be found by `savedRecordingKey` and not by the latest recording. Removing the
// moment at the end lets the next test expect exactly `[1]`.
test('adds a recording to its project if the recording began before the page was complete', async () => {
  vi.spyOn(useRecorderStore.getState(), 'startRecording').mockImplementationOnce(async () => {
    writeRecorder({ phase: 'starting' });
    writeRecorder({ phase: 'recording', recordingKey: 'early' });
  });
  await startWorkspaceRecording(library);
  start();
  record({ recordingKey: 'next' });
  const momentId = 4;
  writeRecorder({ savedRecordingKey: 'early', lastSavedMomentId: momentId });
  await expect.poll(() => linked(library)).toEqual([momentId]);
  await projectRecordingsApi.takeFromProject(library, [momentId]);
});

test('adds a recording to its project when the network is back', async () => {
  start();
  useWorkspaceMeetingStore.setState({ nextProject: library });
  // A 503 counts as "failed" and not as "refused", so the link stays in storage and can be sent
  // again.
  await service.script('POST /projects/sample-tool-library/moments:link', { status: 503 });
  record({ recordingKey: 'a', savedRecordingKey: 'a', lastSavedMomentId: 1 });
  await expect.poll(() => useRecordingLinkFailures.getState().failed).toHaveLength(1);
  expect(stored()).toHaveLength(1);

  // This event triggers `retry`, which sends the stored link again. Success then clears both the
  // stored list and the failure list.
  window.dispatchEvent(new Event('online'));
  await expect.poll(() => linked(library)).toEqual([1]);
  await expect.poll(stored).toEqual([]);
  expect(useRecordingLinkFailures.getState().failed).toEqual([]);
  // This record stays on the device after a sign-out, so it must no longer contain the name of the project.
  expect(recordingProjects(1).find('a')).toBeUndefined();
});

// The recording ends between `stop` and `start`, while nobody follows the links. The second
// `start` has to notice that moment 2 still needs its project. The check is `toContain` because
// the test before this one leaves moment 1 in the library.
test('adds a recording to its project if the recording ended on a page without a frame', async () => {
  start();
  useWorkspaceMeetingStore.setState({ nextProject: library });
  writeRecorder({ phase: 'starting', activeMomentId: undefined });
  stop();
  writeRecorder({ phase: 'idle', activeMomentId: 2 });
  start();
  await expect.poll(() => linked(library)).toContain(2);
  await expect.poll(stored).toEqual([]);
});

test('does not use the project or transcript of an unsaved recording for the next one', async () => {
  start();
  useWorkspaceMeetingStore.setState({ nextProject: workshop });
  const segments = [{ id: 'line', text: 'Between us', translations: [] }];
  record({ recordingKey: 'shared', segments });
  writeRecorder({ phase: 'starting', recordingKey: 'private' });
  const { recordings, currentKey } = useWorkspaceMeetingStore.getState();
  expect(recordings[currentKey!]).toMatchObject({ project: undefined, segments: [] });
  writeRecorder({ phase: 'idle', savedRecordingKey: 'private', lastSavedMomentId: 3 });
  // A link is stored before its request is sent. An empty list directly after the save therefore
  // shows that moment 3 was not given the workshop of the unsaved recording.
  expect(stored()).toEqual([]);
});

// The page is lost while the recording has a key but no moment id. After the new sign-in no
// `nextProject` is set, so the library can only come from what was remembered under the recording
// key. The same key is the idempotency key of the upload, which connects the created moment to the
// recording.
test('adds a recording to its project if its page was lost before the moment was created', async () => {
  start();
  useWorkspaceMeetingStore.setState({ nextProject: library });
  const recordingKey = randomUuid();
  record({ recordingKey });

  stop();
  resetSession();
  storeTokens(await service.signIn());
  start();
  record({ recordingKey });
  const { recordings, currentKey } = useWorkspaceMeetingStore.getState();
  expect(recordings[currentKey!]?.project).toEqual(library);
  const occurredAt = '2026-03-05T10:00:00Z';
  const about = { title: 'Late', occurredAt, idempotencyKey: recordingKey };
  const momentId = await createRecordedMoment(about);
  await expect.poll(() => linked(library)).toContain(momentId);
});

test('does not add a recording again after the user has removed it from its project and another page goes on with it', async () => {
  const saveFor = async (recordingKey: string) => {
    useWorkspaceMeetingStore.setState({ nextProject: library });
    record({ recordingKey });
    const about = { title: 'Late', occurredAt: '2026-03-05T10:00:00Z' };
    const momentId = await createRecordedMoment({ ...about, idempotencyKey: recordingKey });
    await expect.poll(() => linked(library)).toContain(momentId);
    return momentId;
  };
  start();
  const recordingKey = randomUuid();
  const activeMomentId = await saveFor(recordingKey);
  // Removal also marks the link as finished on this device. That mark outlasts the session reset,
  // so `add` ignores the link when the recording shows up again with its moment id.
  await projectRecordingsApi.takeFromProject(library, [activeMomentId]);

  stop();
  resetSession();
  storeTokens(await service.signIn());
  start();
  record({ recordingKey, activeMomentId });
  // When the next recording has been added, this recording would have been added, too.
  await saveFor(randomUuid());
  expect(await linked(library)).not.toContain(activeMomentId);
});

test('does not add a removed recording again if the response to the first request was lost', async () => {
  start();
  const filing = 'POST /projects/sample-tool-library/moments:link';
  // The service carries out the request but its answer gets lost. The link therefore counts as
  // failed although moment 7 is already in the project.
  await service.script(filing, { drop: 'answer' }, 9);
  useWorkspaceMeetingStore.setState({ nextProject: library });
  writeRecorder({ activeMomentId: undefined, recordingKey: undefined, phase: 'starting' });
  writeRecorder({ phase: 'recording', activeMomentId: 7 });
  await expect.poll(() => useRecordingLinkFailures.getState().failed).toHaveLength(1);
  expect(await linked(library)).toContain(7);
  await service.reset();

  await projectRecordingsApi.takeFromProject(library, [7]);
  const { recordings, currentKey } = useWorkspaceMeetingStore.getState();
  expect(recordings[currentKey!]).toMatchObject({ momentId: 7, project: undefined });
  // The failed link is still listed here. `sendLink` finds it finished and drops it before its
  // first `await`, so the list is empty as soon as `retry` returns, and no request goes out.
  useRecordingLinkFailures.getState().retry();
  expect(useRecordingLinkFailures.getState().failed).toEqual([]);
  expect((await service.requests()).map(({ call }) => call)).not.toContain(filing);
  writeRecorder({ phase: 'idle' });
});

test('adds a running recording only once, even if the storage is full', async () => {
  start();
  // Requests are counted at the end, so those of earlier tests must be gone first.
  await service.reset();
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('The storage is full');
  });
  // Restores the storage even if an assertion fails, because later tests need to write to it.
  onTestFinished(() => full.mockRestore());
  useWorkspaceMeetingStore.setState({ nextProject: library });
  writeRecorder({ activeMomentId: undefined, recordingKey: undefined, phase: 'starting' });
  writeRecorder({ phase: 'recording', activeMomentId: 3 });
  await expect.poll(() => linked(library)).toContain(3);
  // Another recorder change gives the mirror a reason to add the link again. With full storage
  // only `sentKeys` can prevent that, since it keeps the key of a link that was sent successfully.
  writeRecorder({ elapsed: 1 });
  await projectRecordingsApi.takeFromProject(workshop, [3]);
  const calls = (await service.requests()).map(({ call }) => call);
  expect(calls.filter((call) => /moments:link/.test(call))).toHaveLength(1);
  writeRecorder({ phase: 'idle' });
});

test('removes a running recording from a project that the user has left', async () => {
  start();
  useWorkspaceMeetingStore.setState({ nextProject: workshop });
  writeRecorder({ activeMomentId: undefined, recordingKey: undefined, phase: 'starting' });
  writeRecorder({ phase: 'recording', activeMomentId: 6 });
  await expect.poll(() => linked(workshop)).toContain(6);
  // This call only changes the store on the device. The request that takes moment 6 out of the
  // workshop has to follow from that change.
  useWorkspaceMeetingStore.getState().leaveProject(workshop.id);
  await expect.poll(() => linked(workshop)).not.toContain(6);
  writeRecorder({ phase: 'idle' });
});

test('adds waiting recordings at the next start, but no recording of a conference', async () => {
  start();
  stop();
  // Of the three entries, the first is sent, the second has no project and is dropped on reading,
  // and the third is refused by the service. Only the third may appear as a failure.
  localStorage.setItem(
    waiting()[0]!,
    JSON.stringify([
      { project: workshop, momentId: 1 },
      { momentId: 1 },
      { project: { id: 'gone', name: 'Gone' }, momentId: 1 },
    ]),
  );
  start();
  await expect.poll(() => linked(workshop)).toEqual([1]);
  await expect.poll(stored).toEqual([]);
  // The project is gone, so another attempt would fail, too.
  const refused = [expect.objectContaining({ momentId: 1, isRefused: true })];
  await expect.poll(() => useRecordingLinkFailures.getState().failed).toEqual(refused);

  useWorkspaceMeetingStore.setState({ nextProject: workshop });
  // Written before the recording starts, so that the target is known in all of its phases.
  writeRecorder({ conferenceTarget: { conferenceId: '1' } as never });
  record({ activeMomentId: 2 });
  expect(stored()).toEqual([]);
});

// Moment 2 must still exist, because the link of a deleted moment is finished without
// `leaveProject`. For a refusal, the recording keeps its moment id and loses only its project.
test('no longer shows a recording as part of a project that refuses it', async () => {
  start();
  useWorkspaceMeetingStore.setState({ nextProject: { id: 'left', name: 'Left' } });
  record({ activeMomentId: 2 });
  await expect
    .poll(() => {
      const { recordings, currentKey } = useWorkspaceMeetingStore.getState();
      return recordings[currentKey!];
    })
    .toMatchObject({ momentId: 2, project: undefined });
});

test('does not send a recording for a thread to a conference session that was chosen before', async () => {
  useRecorderStore.getState().setConferenceTarget(testTarget);
  // This constant hides the helper `start`, so the test runs without the mirror and the link
  // sender.
  const start = vi.spyOn(useRecorderStore.getState(), 'startRecording').mockResolvedValueOnce();
  await startWorkspaceRecording(undefined, { threadKey: 'thread' });
  expect(start).toHaveBeenCalled();
  expect(useRecorderStore.getState().conferenceTarget).toBeUndefined();
});

test('starts only the last requested recording if the user presses two buttons while the recorder loads', async () => {
  const start = vi.spyOn(useRecorderStore.getState(), 'startRecording');
  // Clears the calls that an earlier spy on the same method may have counted, since the test
  // compares the complete list of calls.
  start.mockClear().mockResolvedValueOnce();
  const inProject = startWorkspaceRecording(library);
  const inThread = startWorkspaceRecording(undefined, { threadKey: 'thread' });
  await Promise.all([inProject, inThread]);
  // One inner array means one call: the first press must give up once the second has replaced it.
  expect(start.mock.calls).toEqual([[expect.objectContaining({ startNew: false })]]);
});

test('keeps the thread and project of a recording if the user presses again while the microphone opens', async () => {
  let finish = () => {};
  registerRecorderActions(async () => ({}) as never);
  await prepareRecorder();
  const loading = new Promise<void>((resolve) => (finish = resolve));
  const start = vi.spyOn(useRecorderStore.getState(), 'startRecording');
  start.mockReturnValueOnce(loading);
  const first = startWorkspaceRecording(library, { threadKey: 'thread' });
  // The first press is still pending until `finish` is called. This `await` can only return if the
  // second press does not wait for it, and it must not clear the intent of the first.
  await startWorkspaceRecording(library, { threadKey: 'thread' });
  const intent = { nextProject: library, nextThreadKey: 'thread' };
  expect(useWorkspaceMeetingStore.getState()).toMatchObject(intent);
  finish();
  await first;
});

// The caller still receives the error, but both parts of the intent are cleared. Otherwise the
// next recording would be put in this project and thread.
test('does not use the project of a recording that could not start for the next one', async () => {
  vi.spyOn(useRecorderStore.getState(), 'startRecording').mockRejectedValueOnce(new Error('Busy'));
  await expect(startWorkspaceRecording(library, { threadKey: 'thread' })).rejects.toThrow('Busy');
  const { nextProject, nextThreadKey } = useWorkspaceMeetingStore.getState();
  expect([nextProject, nextThreadKey]).toEqual([undefined, undefined]);
});

test('removes a recording that could not start from its thread', () => {
  start();
  useWorkspaceMeetingStore.setState({ nextThreadKey: 'thread' });
  const boundThreads = () => Object.keys(useWorkspaceMeetingStore.getState().meetingsByThread);
  writeRecorder({ phase: 'starting', activeMomentId: undefined });
  expect(boundThreads()).toContain('thread');
  // Going from "starting" to "idle" without a moment id means that nothing was recorded, so the
  // thread must be released.
  writeRecorder({ phase: 'idle' });
  expect(boundThreads()).not.toContain('thread');
});
