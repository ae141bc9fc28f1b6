/*
 * Sends the phone number, code and invitation together with the WeChat ticket, and picks the error
 * text that fits a refusal. The form is read once before `submitSignIn`, so later edits don't
 * change the request.
 */
import { useAuthStore } from '#features/account/session/authStore.ts';
import { errorCode } from '#transport/failures/errors.ts';
import { invitationOf } from '../invitation.ts';
import type { Login } from '../login.ts';
import { refusalTexts, codeRefusalTexts } from '../signInFailure.ts';
import { reportSignInFailure, submitSignIn } from '../trySignIn.ts';

/** Completes the WeChat sign-in of a new user by binding the phone number. */
export function bindPhone(login: Login): Promise<void> {
  const { identifier: phone, code, inviteCode } = login.store.getState().newcomer;
  // Callers must make sure that a ticket exists.
  const ticket = login.wechatTicket!;
  const invitation = invitationOf(inviteCode, login.referral);
  return submitSignIn(
    login,
    () => useAuthStore.getState().bindWechatPhone({ ticket, phone, code, ...invitation }),
    (failure) => {
      // A new code can't help once the ticket is invalid, so this case gets the text about the
      // expired WeChat sign-in.
      const isTooLate = errorCode(failure) === 'AUTH_TICKET_INVALID';
      reportSignInFailure(
        login,
        failure,
        isTooLate ? refusalTexts('login.wechatCallbackExpired') : codeRefusalTexts,
      );
    },
  );
}
