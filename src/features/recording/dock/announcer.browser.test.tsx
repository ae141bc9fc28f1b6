import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { writeRecorder } from '#features/recorder/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { RecordingAnnouncer } from './RecordingAnnouncer.tsx';

test('who cannot see the recording hears when it begins, pauses and ends', async () => {
  renderElement(<RecordingAnnouncer />);
  const status = page.getByRole('status');
  await expect.element(status).toBeEmptyDOMElement();
  writeRecorder({ recording: true });
  await expect.element(status).toHaveTextContent(t('record.dockRecording'));
  writeRecorder({ paused: true });
  await expect.element(status).toHaveTextContent(t('microphone.paused'));
  writeRecorder({ recording: false, paused: false });
  await expect.element(status).toBeEmptyDOMElement();
});
