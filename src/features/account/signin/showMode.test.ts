/*
 * Checks what `showMode` carries from one form to the next, using a real store without rendering a
 * page.
 */
import { expect, test } from 'vitest';
import type { Login } from './login.ts';
import { changeForm, createLoginStore } from './loginStore.ts';
import { showMode } from './showMode.ts';

/**
 * Holds only the parts of `Login` that these tests need, and the cast hides the rest.
 */
const loginWith = (can: Partial<Login['can']>) =>
  ({ store: createLoginStore(), can, dismissToast() {} }) as unknown as Login;

test('copies a corrected email address to the next form, and clears the code for the old address', () => {
  const login = loginWith({ codeSignIn: true, passwordSignIn: true });
  const { store } = login;
  const sent = { identifier: 'ada@exampel.com', code: '123456', verificationId: 'first' };
  changeForm(store, 'sms', sent);
  showMode(login, 'account');
  // The address is the same after this round trip, so `showMode` leaves the `sms` form alone and
  // the typed code stays.
  showMode(login, 'sms');
  expect(store.getState().sms).toEqual(sent);
  showMode(login, 'account');
  changeForm(store, 'account', { identifier: 'ada@example.com' });
  // Now the address differs from the one in `sms`, so it replaces the old one, and the code and
  // its id go with it.
  showMode(login, 'sms');
  expect(store.getState().sms).toEqual({
    identifier: 'ada@example.com',
    code: '',
    verificationId: '',
  });
});

test('copies the email address to the code form if the service accepts no passwords', () => {
  const login = loginWith({ codeSignIn: true });
  login.store.setState({ mode: 'register' });
  changeForm(login.store, 'register', { identifier: 'ada@example.com' });
  // Without password sign-in, `shownMode` turns `account` into the code form, so the address must
  // arrive in `sms`.
  showMode(login, 'account');
  expect(login.store.getState().sms.identifier).toBe('ada@example.com');
});
