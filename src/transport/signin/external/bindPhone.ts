/*
 * Sends the phone number and code of the newcomer form, together with the WeChat ticket and the
 * invitation, as one attempt through submit.
 */
import { useAuthStore } from '#transport/session/authStore.ts';
import { submit } from '../attempt.ts';
import { invitationOf } from '../invitation.ts';
import type { Login } from '../login.ts';

/** Completes the WeChat sign-in of somebody new. */
export function bindPhone(login: Login): Promise<void> {
  const { identifier: phone, code, inviteCode } = login.store.getState().newcomer;
  // The caller must make sure that the page has a ticket before it calls this.
  const ticket = login.wechatTicket!;
  const invitation = invitationOf(inviteCode, login.referral);
  return submit(login, () =>
    useAuthStore.getState().bindWechatPhone({ ticket, phone, code, ...invitation }),
  );
}
