/*
 * Renders the announcer in a browser, writes states into the recorder store and checks the text
 * that a screen reader would get. The element is found by the role `status`, which an `output`
 * element has by default.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { RecordingAnnouncer } from './RecordingAnnouncer.tsx';

test('announces when a recording begins, pauses and ends', async () => {
  renderElement(<RecordingAnnouncer />);
  const status = page.getByRole('status');
  await expect.element(status).toBeEmptyDOMElement();
  writeRecorder({ phase: 'recording' });
  await expect.element(status).toHaveTextContent(t('record.dockRecording'));
  writeRecorder({ phase: 'paused' });
  await expect.element(status).toHaveTextContent(t('microphone.paused'));
  writeRecorder({ phase: 'idle' });
  await expect.element(status).toBeEmptyDOMElement();
});

test('announces a lost connection, and that the recording continues while this is true', async () => {
  writeRecorder({ phase: 'recording', transcribeStatus: 'reconnecting' });
  renderElement(<RecordingAnnouncer />);
  const status = page.getByRole('status');
  // Splits the message into its two sentences, so that each can be looked for alone.
  const [lost, whole] = t('record.transcribeReconnectingWhole').split('. ');
  await expect.element(status).toHaveTextContent(whole!);
  // With an error in the store, the announcer may no longer say that the recording continues, but
  // must still report the lost connection.
  writeRecorder({ error: 'The microphone is gone' });
  await expect.element(status).not.toHaveTextContent(whole!);
  await expect.element(status).toHaveTextContent(lost!);
});
