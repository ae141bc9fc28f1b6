import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { LiveRecordingBar } from './LiveRecordingBar.tsx';

test('offers to share the system audio again after it was lost', async () => {
  const restoreSystemAudio = vi.fn(async () => writeRecorder({ restoreSystemAudio: undefined }));
  writeRecorder({ phase: 'recording', restoreSystemAudio });
  renderElement(<LiveRecordingBar variant="toolbar" />);
  const share = page.getByRole('button', { name: t('errors.restoreScreenShare') });
  await share.click();
  expect(restoreSystemAudio).toHaveBeenCalledOnce();
  await expect.element(share).not.toBeInTheDocument();
  writeRecorder({ phase: 'idle' });
});
