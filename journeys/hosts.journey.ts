import { emitFromHost, hostInputs, installHost } from './support/hosts.ts';
import { expect, test } from './support/service.ts';

test('the desktop shell speaks the language of the page, and announces a new release', async ({
  page,
  service,
}) => {
  await installHost(page, 'installDesktopShell', { os: 'win32', arch: 'x64', appVersion: '2.4.0' });
  const release = { platform: 'windows-x64', version: '2.5.0', url: '/files/Vorlane.exe' };
  await service.script('GET /app/releases/latest', { status: 200, body: release });
  await service.signIn(page);

  const prompt = page.getByRole('dialog', { name: 'Update available' });
  await expect(prompt.getByText('v2.5.0')).toBeVisible();
  const download = prompt.getByRole('link', { name: 'Download update' });
  await expect(download).toHaveAttribute('href', `${service.address}/files/Vorlane.exe`);
  await prompt.getByRole('button', { name: 'Later' }).last().click();
  await expect(prompt).toBeHidden();

  expect(await hostInputs(page, 'SystemShell.setMenuLabels')).toContainEqual({
    labels: expect.objectContaining({ about: 'About Vorlane' }),
  });
});

test('a link that was opened on the phone leads to its page', async ({ page, service }) => {
  await installHost(page, 'installMobileShell');
  await service.signIn(page);
  await page.evaluate(() => {
    const { hostDouble } = window as unknown as {
      hostDouble: { answer(...told: unknown[]): void };
    };
    const links = [{ kind: 'link', value: 'vorlane://timeline' }];
    hostDouble.answer('AppControl.takePendingLinks', { links });
  });
  await emitFromHost(page, 'AppControl', 'appLinkPending');
  await expect(page).toHaveURL(/\/timeline$/);
});

for (const generation of ['appshell', 'legacy'] as const)
  test(`inside the ${generation} HarmonyOS host there is nothing to download`, async ({
    page,
    service,
  }) => {
    await installHost(page, 'installHarmonyHost', { generation });
    await service.signIn(page);
    await page.goto('/download');
    await expect(page).toHaveURL(`${service.address}/`);
  });
