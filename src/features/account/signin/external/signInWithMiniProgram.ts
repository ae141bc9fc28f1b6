/*
 * Hands the sign-in over to the mini program. The attempt created here is what
 * `signInFromMiniProgram` takes back on return, to get the verifier that goes with the code and
 * the path to open.
 */
import {
  clearMiniProgramLoginAttempt,
  createMiniProgramLoginAttempt,
} from '#features/account/externalSignIn/miniProgramLogin.ts';
import { openMiniProgramPage } from '#hosts/miniProgramBridge.ts';
import { t } from '#i18n/texts.ts';
import type { Login } from '../login.ts';

/** Opens the sign-in page of the mini program, which returns to this client with a code. */
export async function signInWithMiniProgram({
  store,
  returnTo,
  referral,
  showToast,
}: Login): Promise<void> {
  try {
    const { inviteCode } = store.getState().newcomer;
    const query = createMiniProgramLoginAttempt(returnTo, inviteCode, referral);
    const lang = t('miniProgramAuth.locale');
    // A false result is turned into an exception, so that both kinds of failure clear the attempt
    // and show the same message.
    if (!(await openMiniProgramPage('login', { ...query, lang })))
      throw new Error('Mini program login page unavailable');
  } catch {
    clearMiniProgramLoginAttempt();
    showToast(t('miniProgramAuth.unavailable'), 'error');
  }
}
