import { storedRecord } from '#base/stored.ts';
import { tabStorage } from '#hosts/tabStorage.ts';
import { changeForm, type LoginForms, type LoginStore } from './loginStore.ts';

/** The last code that was sent, and the form that waits for it. */
interface SentCode {
  form: Exclude<keyof LoginForms, 'account'>;
  identifier: string;
  verificationId: string;
  /** In milliseconds since the epoch. */
  sentAt: number;
}

const lifetimeMs = 600_000;

/**
 * The last sent code. It is stored because a phone may reload the page while the user reads the code in another app.
 */
export const sentCode = storedRecord(
  'vorlane.login_code',
  (stored) => stored as SentCode | undefined,
  tabStorage,
);

/** Restores the form that was waiting for a code before the page reloaded. */
export function restoreCodeForm(store: LoginStore): void {
  const sent = sentCode.read();
  if (!sent || Date.now() - sent.sentAt > lifetimeMs) return;
  const { form, identifier, verificationId } = sent;
  changeForm(store, form, { identifier, verificationId });
  // The `newcomer` form needs no mode. The page shows it as long as there is a ticket from WeChat.
  if (form !== 'newcomer') store.setState({ mode: form });
}
