/*
 * Tests that the transcript follows its newest line while the header stays in view. Growing
 * recordings are written straight into the meeting store, which the component reads.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { t } from '#i18n/texts.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import '#ui/styles/styles.css';
import { LiveRecordingReview } from './LiveRecordingReview.tsx';

function showLines(count: number): void {
  const segments = Array.from({ length: count }, (_, index) => ({
    id: `${index}`,
    text: index % 3 > 0 ? `Line ${index + 1}` : 'What is said at length. '.repeat(30),
    translations: [],
  }));
  const talk = { key: 'talk', startedAt: 0, elapsed: count, phase: 'live', segments } as const;
  useWorkspaceMeetingStore.setState({ recordings: { talk } });
}

test('keeps the newest line visible, and also the name of the recording', async () => {
  showLines(0);
  const talk = { kind: 'liveRecording', recordingKey: 'talk' } as const;
  renderElement(
    <div style={{ height: 300 }}>
      <LiveRecordingReview item={{ ...talk, id: 'talk', title: 'Fair', seq: 1 }} />
    </div>,
  );
  await expect.element(page.getByText(t('ui2.shell.meeting.notReady'))).toBeVisible();
  showLines(3);
  await expect.element(page.getByText('Line 3', { exact: true })).toBeInViewport();
  for (const count of [41, 80]) {
    showLines(count);
    await expect.element(page.getByText(`Line ${count}`, { exact: true })).toBeInViewport();
    await expect.element(page.getByRole('heading', { name: 'Fair' })).toBeInViewport();
  }
});
