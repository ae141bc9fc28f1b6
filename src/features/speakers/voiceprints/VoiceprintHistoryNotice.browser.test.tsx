/*
 * Fills the history store with four tasks and checks which of them the notice shows, in which
 * order, and how each one goes away: the first by time, the second by its button.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { useVoiceprintHistoryStore } from './historyStore.ts';
import type { VoiceprintHistoryReconciliation } from '#models/speakers/voiceprintHistory.ts';
import { VoiceprintHistoryNotice } from './VoiceprintHistoryNotice.tsx';

const task = (
  reconciliation_id: string,
  stage: VoiceprintHistoryReconciliation['stage'],
  summary_updated_moments: number,
) =>
  ({
    reconciliation_id,
    stage,
    summary_updated_moments,
    accepted_speakers: 0,
    kg_synced_moments: 0,
    failed_count: 1,
  }) as VoiceprintHistoryReconciliation;

test('shows each update that has changed something for five seconds, beginning with the newest', async () => {
  // Only the interval functions are faked. Other timers stay real, so the assertions can still
  // wait for the page to update.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  // 'idle' is skipped because its counts add up to 0, and 'replaced' because it is superseded,
  // although it has 3 updated summaries. That leaves 'partly' and then 'done'.
  useVoiceprintHistoryStore.setState({
    order: ['idle', 'replaced', 'partly', 'done'],
    tasks: {
      idle: task('idle', 'completed', 0),
      replaced: task('replaced', 'superseded', 3),
      partly: task('partly', 'completed_with_errors', 2),
      done: task('done', 'completed', 4),
    },
  });
  renderElement(<VoiceprintHistoryNotice />);
  const notice = page.getByRole('status');
  await expect.element(notice).toHaveTextContent('Updated summaries: 2, failed: 1');
  vi.advanceTimersByTime(5000);
  await expect.element(notice).toHaveTextContent('Updated summaries: 4');
  await page.getByRole('button', { name: 'Close this notice' }).click();
  await expect.element(notice).not.toBeInTheDocument();
  vi.useRealTimers();
});
