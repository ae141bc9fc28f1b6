/*
 * Checks in a real browser that a component with the permission hook follows the answers of a
 * scripted service. The permissions are granted first, then a reload fails, and at last a reload
 * is refused. The steps build on each other, since each starts from the rights that the one before
 * left behind.
 */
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
  storeTokens(await service.signIn());
  const permissionsCall = 'GET /admin/access/me';
  const access = { user: { id: '1' }, canAccess: true, permissionCodes: [code] };
  // The answer must be scripted before rendering, because the hook sends its request as soon as
  // the component is mounted.
  await service.script(permissionsCall, { status: 200, body: { access } });
  renderElement(<Permission />);
  const may = page.getByText('May name speakers');
  await expect.element(may).toBeVisible();

  /** Sends a request that only administrators with other permissions may send. */
  const sendForbidden = async () => {
    await service.script('GET /admin/access/roles', { status: 403 });
    // The rejection is expected and ignored; what matters is the reload that follows it.
    await adminAccessApi.listAdminRoles().catch(() => {});
  };
  // If the permissions can't be loaded, the known ones stay.
  await service.script(permissionsCall, { status: 503 });
  await sendForbidden();
  const requests = async () =>
    (await service.requests()).filter(({ call }) => call === permissionsCall);
  // The two requests are the one after mounting and the reload. Without this wait, the next check
  // could pass before the reload has failed, since the text is already visible.
  await expect.poll(async () => (await requests()).length).toBe(2);
  expect(may.elements()).toHaveLength(1);

  // The service refuses this request, because the user is no administrator.
  await sendForbidden();
  await expect.element(page.getByText('May not')).toBeVisible();
});
