/*
 * Checks in a real browser that a PDF export inside the iOS shell ends up as a saved file in the
 * shell's double. A small component runs the hook, since hooks need one.
 */
import { service } from '#base/testing/service.ts';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { installMobileShell } from '#hosts/doubles/mobile.ts';

/**
 * Must run before the modules below are evaluated. Static imports would be hoisted above this
 * call, hence the dynamic ones.
 */
const phone = installMobileShell({ platform: 'ios' });
const { momentsApi } = await import('#models/moments/api.ts');
const { storeTokens } = await import('#transport/session/tokens.ts');
const { useDetailExports } = await import('./useDetailExports.ts');

function Export({ id }: { id: number }) {
  // Without a `detail`, the export skips the check for missing text and the saving of editors.
  const { exportPdf } = useDetailExports(id, 'summary');
  return (
    <button type="button" onClick={() => void exportPdf()}>
      PDF
    </button>
  );
}

test('the iOS app receives the exported PDF as a file', async () => {
  storeTokens(await service.signIn());
  const { moments } = await momentsApi.listMoments();
  renderElement(<Export id={moments[0]!.id} />);
  await page.getByRole('button', { name: 'PDF' }).click();
  await expect.poll(() => phone.savedFiles.size, { timeout: 30_000 }).toBe(1);
  const [[name, file]] = [...phone.savedFiles] as [[string, Blob]];
  expect(name).toMatch(/\.pdf$/);
  expect(await file.slice(0, 5).text()).toBe('%PDF-');
});
