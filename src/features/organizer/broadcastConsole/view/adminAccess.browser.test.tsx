import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { adminAccessApi } from '#models/admin/api.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { useBroadcastAdminPermission } from './adminAccess.ts';

const code = 'conference.speaker.update';

function Permission() {
  return <p>{useBroadcastAdminPermission(code, 1) ? 'May name speakers' : 'May not'}</p>;
}

test("loads the user's permissions again after the service has refused a request", async () => {
  const sam = await service.signIn();
  const admin = await service.signIn('admin@example.com');
  storeTokens(admin);
  const role = { name: 'Names', description: '', preset: false, members: 0, version: '0' };
  const { id } = await adminAccessApi.createAdminRole(
    { ...role, active: true, permissions: [code] },
    'names',
  );
  const { items } = await adminAccessApi.listAdminPrincipals('Sam');
  const { userId, version } = items[0]!;
  const given = await adminAccessApi.setAdminPrincipalAccess(userId, [id!], false, version, '');

  storeTokens(sam);
  renderElement(<Permission />);
  const may = page.getByText('May name speakers');
  await expect.element(may).toBeVisible();
  // If the permissions can't be loaded, the known ones stay.
  const permissionsCall = 'GET /admin/access/me';
  await service.script(permissionsCall, { status: 503 });
  await adminAccessApi.listAdminRoles().catch(() => {});
  const requests = async () =>
    (await service.requests()).filter(({ call }) => call === permissionsCall);
  await expect.poll(async () => (await requests()).length).toBe(2);
  await adminAccessApi.getMyAdminAccess();
  expect(may.elements()).toHaveLength(1);

  storeTokens(admin);
  await adminAccessApi.setAdminPrincipalAccess(userId, [], false, given.version, '');
  storeTokens(sam);
  await adminAccessApi.listAdminRoles().catch(() => {});
  await expect.element(page.getByText('May not')).toBeVisible();
});
