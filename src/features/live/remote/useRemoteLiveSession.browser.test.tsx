/*
 * Renders `useRemoteLiveSession` in a small component and checks how it reacts to deleted moments
 * and to a recording missing from the service's list. Tests change the props by rendering again,
 * which reruns the effects of the hook, and observe the outcome through mocked callbacks or the
 * displayed status.
 */
import { service } from '#base/testing/service.ts';
import { expect, onTestFinished, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { summaryRunsApi } from '#features/summary/runs/api.ts';
import { momentsApi } from '#models/moments/api.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { useRemoteRecordingObserverStore } from './observerStore.ts';
import { type RemoteLiveSession, useRemoteLiveSession } from './useRemoteLiveSession.ts';

function Watcher(remote: RemoteLiveSession) {
  return <p>{useRemoteLiveSession(remote).status}</p>;
}

test('leaves a recording that was deleted while it ran, without a way back', async () => {
  storeTokens(await service.signIn());
  const moment = await momentsApi.createMoment({ title: 'Talk', type: 'conversation' });
  const summary_run = await summaryRunsApi.createSummaryRun({ realtime: { sessionId: 'other' } });
  const [onGone, others] = [vi.fn(), { onEnded: vi.fn(), onExit: vi.fn() }];
  // Only `producerMissing` differs between the two renders, so the second one triggers the request
  // that discovers the deletion.
  const watcher = (producerMissing: boolean) => (
    <Watcher session={{ moment, summary_run }} {...{ producerMissing, onGone, ...others }} />
  );
  renderElement(watcher(false));
  await momentsApi.deleteMoment(moment.id);
  renderElement(watcher(true));
  await expect.poll(() => onGone).toHaveBeenCalled();
  // `onExit` belongs to leaving by choice, after which the user could come back. A deletion must
  // call `onGone` alone.
  expect(others.onExit).not.toHaveBeenCalled();
});

test('ignores a late response about the recording that was followed before', async () => {
  storeTokens(await service.signIn());
  const moment = await momentsApi.createMoment({ title: 'Talk', type: 'conversation' });
  const next = await momentsApi.createMoment({ title: 'Next talk', type: 'conversation' });
  // Both sessions below use this run, so the observer stays with it and only the moment changes.
  const summary_run = await summaryRunsApi.createSummaryRun({ realtime: { sessionId: 'other' } });
  await momentsApi.deleteMoment(moment.id);
  const [onGone, others] = [vi.fn(), { onEnded: vi.fn(), onExit: vi.fn() }];
  // The spy still calls the real method. It is needed to tell when the request for the first
  // moment has settled.
  const getMoment = vi.spyOn(momentsApi, 'getMoment');
  onTestFinished(() => void getMoment.mockRestore());
  renderElement(
    <Watcher session={{ moment, summary_run }} producerMissing {...{ onGone, ...others }} />,
  );
  // Rendered without waiting for that request. The new moment id makes the effect clean up, which
  // marks the pending response as outdated.
  renderElement(<Watcher session={{ moment: next, summary_run }} {...{ onGone, ...others }} />);
  // Without this wait, the check below could pass merely because the response hadn't arrived yet.
  await expect.poll(() => getMoment.mock.settledResults[0]?.type).toBe('rejected');
  expect(onGone).not.toHaveBeenCalled();
});

test('after a stop, the other device is not reported as lost while its summary is being written', async () => {
  storeTokens(await service.signIn());
  const moment = await momentsApi.createMoment({ title: 'Talk', type: 'conversation' });
  const summary_run = await summaryRunsApi.createSummaryRun({ realtime: { sessionId: 'other' } });
  // With the run id already in the store, `observe` returns early and the hook trusts this state.
  // 'stopped' makes `isEnding` true although no `end` is set.
  useRemoteRecordingObserverStore.setState({
    runId: summary_run.run_id,
    recording: { id: 'other', revision: '2', state: 'stopped' },
  });
  const callbacks = { onEnded: vi.fn(), onExit: vi.fn(), onGone: vi.fn() };
  const page = renderElement(
    <Watcher session={{ moment, summary_run }} producerMissing {...callbacks} />,
  );
  // The missing producer alone would count as a lost connection, but `remoteStatus` checks for
  // finishing first.
  expect(page.textContent).toBe('finishing');
});
