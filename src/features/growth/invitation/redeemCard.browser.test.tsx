/*
 * Runs the redeem card in a real browser against a test service. The first test follows one
 * redemption through full storage, a failed request and a competing redemption, and each stage
 * starts from the state that the previous one left. The second checks that typing can continue
 * after a refusal.
 */
import { service } from '#base/testing/service.ts';
import { keepToasts } from '#base/testing/keepToasts.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import '#ui/styles/styles.css';
import { referralApi } from './api.ts';
import { pendingRedemptionOf } from './pendingRedemption.ts';
import { RedeemCard } from './RedeemCard.tsx';

test('sends a redemption only after it is stored, and drops it if another device has redeemed the code', async () => {
  keepToasts();
  // The code has to belong to someone else, so a second account signs in first to fetch it. The
  // next sign-in switches to the account that redeems.
  storeTokens(await service.signIn('new@example.com'));
  const { code } = await referralApi.getPersonalReferral();
  storeTokens(await service.signIn());
  const onOutdated = vi.fn();
  renderElement(
    <ToastProvider>
      {/* Leaves room for toasts, which cover the top of the page. */}
      <div style={{ paddingTop: 200 }}>
        <RedeemCard userId={1} accepting onRedeemed={() => {}} onOutdated={onOutdated} />
      </div>
    </ToastProvider>,
  );
  const field = page.getByLabelText('Your friend’s code');
  await field.fill(code);
  await page.getByRole('button', { name: 'See what you get' }).click();
  const redeem = page.getByRole('dialog').getByRole('button', { name: 'Redeem' });
  // Replacing the method on the prototype affects both local and session storage, so the pending
  // redemption can't be written wherever it is kept.
  const fullStorage = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('full');
  });
  await redeem.click();
  await expect.element(page.getByText('That didn’t work. Please try again.')).toBeVisible();
  // Must come before the next click, which needs working storage to get as far as the request.
  fullStorage.mockRestore();
  // The log of the service proves that the failure happened before sending, not just that the user
  // saw an error.
  const calls = (await service.requests()).map(({ call }) => call);
  expect(calls).not.toContain('POST /growth/referral-redemptions');

  // If the request fails, the dialog closes, and the card offers to try again.
  await service.script('POST /growth/referral-redemptions', { status: 503 });
  await redeem.click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  const retry = page.getByRole('button', { name: 'Try again' });
  await expect.element(retry).toBeEnabled();

  // Redeems the same code under a different key, so the service can't take the retry below for a
  // repeat of this request.
  const { token } = await referralApi.previewReferralCode(code);
  await referralApi.redeemReferralCode(token, 'another device');
  await retry.click();
  await expect.element(page.getByText('Something has changed.', { exact: false })).toBeVisible();
  await expect.element(field).toHaveValue(code);
  // The user id must match the one given to the card, since the record is looked up by user.
  expect(pendingRedemptionOf(1).read()).toBeUndefined();
  // The history of the page lacks the redemption of the other device, so the page must reload.
  expect(onOutdated).toHaveBeenCalledOnce();
});

test('a refused code can be corrected without another click', async () => {
  keepToasts();
  storeTokens(await service.signIn());
  renderElement(
    <ToastProvider>
      <RedeemCard userId={1} accepting onRedeemed={() => {}} onOutdated={() => {}} />
    </ToastProvider>,
  );
  const field = page.getByLabelText('Your friend’s code');
  await field.fill('ABC');
  // The pattern also matches the preview call, which is the request that Enter triggers here.
  await service.script('POST /growth/referral*', { status: 400 });
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('alert')).toBeVisible();
  // Typed without selecting the field again, so this works only if the field has kept the focus
  // and accepts input.
  await userEvent.keyboard('D');
  await expect.element(field).toHaveValue('ABCD');
});
