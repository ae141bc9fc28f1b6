/*
 * Opens the login page twice around one stored code record. The address asks for registration, so
 * the name field tells the two outcomes apart: it is absent when the record selects the `sms`
 * form, and visible when no record is left.
 */
import { MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import LoginPage from './LoginPage.tsx';
import { sentCode } from './sentCode.ts';

test('restores the form that waits for a code after a reload, but not after the user has left the page', async () => {
  await service.reset();
  const visit = () =>
    renderElement(
      <ToastProvider>
        <MemoryRouter initialEntries={['/login?method=register']}>
          <LoginPage />
        </MemoryRouter>
      </ToastProvider>,
    );
  const identifier = page.getByLabelText('Email or phone number');
  const name = page.getByLabelText('Name');
  const sent = { form: 'sms', identifier: 'ada@example.com', verificationId: '1' } as const;
  // The current time keeps the record within the 600,000 ms that `restoreCodeForm` accepts.
  sentCode.write({ ...sent, sentAt: Date.now() });
  visit();
  await expect.element(identifier).toHaveValue(sent.identifier);
  await expect.element(name).not.toBeInTheDocument();
  // This takes the page's place. The record is removed in a microtask after the unmount, so the
  // test waits for the new text before the next visit.
  renderElement('Elsewhere');
  await expect.element(page.getByText('Elsewhere')).toBeVisible();
  visit();
  await expect.element(name).toBeVisible();
  await expect.element(identifier).toHaveValue('');
});
