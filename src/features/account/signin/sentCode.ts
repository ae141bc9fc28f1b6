import { storedRecord } from '#base/stored.ts';
import { tabStorage } from '#hosts/tabStorage.ts';
import { changeForm, type LoginForms, type LoginStore } from './loginStore.ts';

/** Which code the visitor waits for. */
interface SentCode {
  form: Exclude<keyof LoginForms, 'account'>;
  identifier: string;
  verificationId: string;
  /** In milliseconds since the epoch. */
  sentAt: number;
}

const lifetimeMs = 600_000;

/** A phone may load the page anew while its user reads the code in another application. */
export const sentCode = storedRecord(
  'vorlane.login_code',
  (stored) => stored as SentCode | undefined,
  tabStorage,
);

/** Shows the form again that only lacks its code. */
export function goOnWithSentCode(store: LoginStore): void {
  const sent = sentCode.read();
  if (!sent || Date.now() - sent.sentAt > lifetimeMs) return;
  const { form, identifier, verificationId } = sent;
  changeForm(store, form, { identifier, verificationId });
  // That of somebody new from WeChat shows by itself.
  if (form !== 'newcomer') store.setState({ mode: form });
}
