/*
 * Drives the hook through a small button in a mobile shell double. `host.answer` sets what the
 * WeChat plugin returns, and the requests recorded by the service double show whether a binding
 * was sent.
 */
import { service } from '#base/testing/service.ts';
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page } from 'vitest/browser';
import { installMobileShell } from '#hosts/doubles/mobile.ts';

/**
 * Static imports would run before this call. The store and the hook are therefore imported
 * dynamically, after the shell double is in place.
 */
const host = installMobileShell();
const { useAuthStore } = await import('#features/account/session/authStore.ts');
const { useWechatBinding } = await import('./useWechatBinding.ts');

function WechatButton() {
  const { waitsForWechat, startWechatBinding } = useWechatBinding(true);
  return <button onClick={startWechatBinding}>{waitsForWechat ? 'Waiting' : 'Link'}</button>;
}

/**
 * Returns the bodies of the bind requests. Other requests become empty arrays, which `flatMap`
 * drops.
 */
const bound = async () =>
  (await service.requests()).flatMap(({ path, body }) => (path === '/auth/oauth/bind' ? body : []));

test("ignores WeChat's response if another user has signed in since the request", async () => {
  let agree!: (answer: { code: string }) => void;
  host.answer('WechatAuth.authorize', new Promise((resolve) => (agree = resolve)));
  renderElement(<WechatButton />);
  const { signIn } = useAuthStore.getState();
  const password = 'sample-pass-1';
  await signIn({ email: 'sam@example.com', password });
  await page.getByRole('button', { name: 'Link' }).click();
  await signIn({ email: 'new@example.com', password });
  agree({ code: 'sam' });
  // The label changes back once the wait for WeChat has ended, so the check below doesn't run
  // while the answer is still pending.
  await expect.element(page.getByRole('button', { name: 'Link' })).toBeVisible();
  expect(await bound()).toEqual([]);
});

test('lets the user ask WeChat again if the first request gets no response', async () => {
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  await service.reset();
  // This promise never settles, so the button keeps showing 'Waiting' until the second request
  // replaces the first.
  host.answer('WechatAuth.authorize', new Promise(() => {}));
  renderElement(<WechatButton />);
  await page.getByRole('button', { name: 'Link' }).click();
  host.answer('WechatAuth.authorize', { code: 'second' });
  await page.getByRole('button', { name: 'Waiting' }).click();
  // The array must have exactly one element, so a second binding would fail the test.
  await expect.poll(bound).toMatchObject([{}]);
});
