import { MemoryRouter, useLocation } from 'react-router';
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { useRecorderStore, writeRecorder } from '#features/recorder/recorderStore.ts';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { firstTexts } from '#i18n/languages.ts';
import { useOpenBesideConsole } from './useOpenBesideConsole.ts';

beforeAll(() => firstTexts);

function Console() {
  const { pathname } = useLocation();
  const openBeside = useOpenBesideConsole();
  return (
    <button type="button" onClick={() => openBeside('/manage')}>
      {pathname}
    </button>
  );
}

test('the way from a console leads into a window of its own, in an application away from it once nothing is broadcast', async () => {
  const opened = vi.spyOn(window, 'open').mockReturnValue(null);
  onTestFinished(() => {
    opened.mockRestore();
    Reflect.deleteProperty(window, 'appshell');
    writeRecorder(useRecorderStore.getInitialState());
  });
  renderElement(
    <MemoryRouter initialEntries={['/console']}>
      <Console />
    </MemoryRouter>,
  );
  const way = page.getByRole('button');
  await way.click();
  expect(opened).toHaveBeenCalledOnce();

  installDesktopShell();
  writeRecorder({ phase: 'recording', conferenceTarget: {} as ConferenceRecordingTarget });
  await way.click();
  await expect.element(way).toHaveTextContent('/console');
  writeRecorder({ phase: 'idle' });
  await way.click();
  await expect.element(way).toHaveTextContent('/manage');
  expect(opened).toHaveBeenCalledOnce();
});
