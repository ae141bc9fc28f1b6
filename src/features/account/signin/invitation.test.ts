/*
 * Checks what `invitationOf` sends and when `asksForInviteCode` shows the field. Both depend on
 * whether the referral carries a code of its own, so the tables use one referral with a code and
 * one without.
 */
import { expect, test } from 'vitest';
import { asksForInviteCode, invitationOf } from './invitation.ts';

const link = { referral_code: 'FRIEND-1' };
const sharedPage = { referral_source_token: 'token' };

test.each([
  { referral: undefined, typed: ' WELCOME ', sent: { inviteCode: 'WELCOME' } },
  { referral: link, typed: 'FRIEND-1', sent: { inviteCode: '', referral: link } },
  { referral: link, typed: 'WELCOME', sent: { inviteCode: 'WELCOME' } },
  { referral: link, typed: '', sent: { inviteCode: '' } },
  {
    referral: sharedPage,
    typed: 'WELCOME',
    sent: { inviteCode: 'WELCOME', referral: sharedPage },
  },
])(
  'with the invite code "$typed" and the referral $referral, sends $sent',
  ({ referral, typed, sent }) => {
    // `toEqual` ignores keys that are undefined. The first case therefore passes although
    // `invitationOf` returns `referral: undefined` with it.
    expect(invitationOf(typed, referral)).toEqual(sent);
  },
);

test('recognizes the referral code of a link in upper and lower case', () => {
  // Both codes are put in upper case before they are compared, so friend-1 matches FRIEND-1. The
  // code then travels only inside the referral, which keeps its own spelling.
  const referral = { referral_code: 'friend-1' };
  expect(invitationOf('FRIEND-1', referral)).toEqual({ inviteCode: '', referral });
});

test.each([
  { demanded: false, required: false, referral: undefined, asks: false },
  { demanded: false, required: true, referral: undefined, asks: true },
  { demanded: false, required: true, referral: sharedPage, asks: false },
  { demanded: true, required: false, referral: sharedPage, asks: true },
  { demanded: false, required: false, referral: link, asks: true },
])(
  'whether the page asks for an invite code: $asks for %o',
  ({ asks, demanded, required, referral }) => {
    const state = { inviteDemanded: demanded, config: { invite_required: required } };
    expect(asksForInviteCode(state, referral)).toBe(asks);
  },
);
