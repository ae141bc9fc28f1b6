/*
 * Runs the growth programme end to end through a test client: check-ins, level rewards, feedback
 * messages, referral codes, activities and shares. The tests share one service, its stored data
 * and the users sam and admin, so points, redemptions and check-ins from one test are still there
 * in the next. Time is shared too: setDay moves the service's growth clock, and each test starts
 * again at day 0. Requests go through small functions bound to one user, which read that user's
 * token when they are called.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { speechLikeSound } from '../sample/speechLikeSound.ts';
import { TestClient } from '../testClient.ts';

const client = new TestClient();
const tokens: Record<string, string> = {};
/**
 * The token is looked up at each call, not when the function is made. That is why admin and sam
 * can be created here, before beforeAll has signed anyone in.
 */
const as = (name: string) => (call: string, body?: object) => client.ask(call, body, tokens[name]);
const admin = as('admin');
const sam = as('sam');
/** Moves the growth programme's clock by whole days from today, and returns its time. */
const setDay = async (days: number) =>
  Date.parse((await client.ask('POST /__local/growth-clock', { days })).body.now as string);

/**
 * The part of the home reply that the tests read. Points are strings because protobuf JSON writes
 * 64-bit integers that way, and counts are optional because a zero is left out of the reply.
 */
interface Home {
  level: { current: { level: number }; totalXp: string };
  streakDays: number;
  checkedInToday: boolean;
  rewards: { rewardClaimId: string; status: string; level: number }[];
  tasks: { task: { taskId: string }; currentCount?: number; earnedXp?: string }[];
  referral: { referralCode: string; registeredCount?: number; earnedXp?: string };
}
const homeOf = async (ask: typeof sam) => (await ask('GET /growth/home')).body.home as Home;
const checkIn = async (ask: typeof sam) =>
  (await ask('POST /growth/check-in', {})).body.settlement as { xpEarned?: string };

beforeAll(async () => {
  await client.start();
  for (const name of ['sam', 'admin'])
    tokens[name] = (await client.signIn(`${name}@example.com`)).accessToken;
});
// A test may leave the clock weeks ahead, so it goes back to today before the next one.
beforeEach(async () => void (await setDay(0)));
afterAll(() => client.stop());

test('gives more points for consecutive check-ins, and lets the user claim the reward of a new level once', async () => {
  const earned: (string | undefined)[] = [];
  // Day -5 is missing, so the streak starts again on day -4. Day -2 is then the third day in a
  // row, which brings 30 points instead of 10, and day -1 is an ordinary day again.
  for (const day of [-6, -4, -3, -2, -1]) {
    await setDay(day);
    earned.push((await checkIn(sam)).xpEarned);
  }
  expect(earned).toEqual(['10', '10', '10', '30', '10']);
  // Yesterday's check-in keeps the streak until today is over. A second check-in on the same day earns nothing.
  await setDay(0);
  // The streak covers days -4 to -1. The five check-ins so far gave 70 points, which is enough for
  // level 2.
  expect(await homeOf(sam)).toMatchObject({ streakDays: 4, level: { current: { level: 2 } } });
  expect((await checkIn(sam)).xpEarned).toBe('10');
  // A repeated check-in earns zero, and the reply leaves out a zero, so the field is missing
  // rather than '0'.
  expect((await checkIn(sam)).xpEarned).toBeUndefined();
  expect(await homeOf(sam)).toMatchObject({ checkedInToday: true, level: { totalXp: '80' } });

  // The gap since day 0 breaks the old streak, so the bonuses for consecutive days can be earned
  // again.
  await setDay(20);
  for (const day of [20, 21, 22, 23, 24, 25, 26, 27]) {
    await setDay(day);
    await checkIn(sam);
  }
  const { rewards, level } = await homeOf(sam);
  // The eight check-ins add 130 points to the earlier 80, which is 50 more than eight times the
  // plain 10.
  expect(level).toMatchObject({ current: { level: 3 }, totalXp: '210' });
  const statuses = rewards.map((claim) => [claim.level, claim.status]);
  // The reward of level 2 was granted without a request, while that of level 3 waits for the user
  // to claim it.
  expect(statuses).toEqual([
    [2, 'REWARD_CLAIM_STATUS_GRANTED'],
    [3, 'REWARD_CLAIM_STATUS_CLAIMABLE'],
  ]);
  const claim = `POST /growth/rewards/${rewards[1]!.rewardClaimId}:claim`;
  // Claims are looked up under the user who asks, so admin can't find Sam's claim even with the
  // right id.
  expect((await admin(claim, {})).status).toBe(404);
  // The second round checks that repeating a claim returns the granted claim again instead of an
  // error.
  for (let time = 0; time < 2; time += 1)
    expect((await sam(claim, {})).body).toMatchObject({
      claim: { status: 'REWARD_CLAIM_STATUS_GRANTED' },
    });
  // The granted status must come from stored data, so it has to survive a restart of the service.
  await client.restart();
  expect((await homeOf(sam)).rewards[1]).toMatchObject({ status: 'REWARD_CLAIM_STATUS_GRANTED' });
});

test('lists earned points as unread until the user acknowledges them', async () => {
  const unread = async () =>
    (await admin('GET /growth/feedback?unread_only=true&page.limit=10')).body.feedback;
  // Admin has earned nothing so far. An empty list is left out of the reply, hence undefined and
  // not an empty array.
  expect(await unread()).toBeUndefined();
  await checkIn(admin);
  const [message] = (await unread()) as [{ feedbackId: string }];
  expect(message).toMatchObject({ xpEarned: '10', levelBefore: 1, levelAfter: 1, streakDays: 1 });
  await admin(`POST /growth/feedback/${message.feedbackId}:acknowledge`, {});
  expect(await unread()).toBeUndefined();
});

test('lets two users redeem each other’s code once, and shows both redemptions to both', async () => {
  const codes = [
    (await homeOf(sam)).referral.referralCode,
    (await homeOf(admin)).referral.referralCode,
  ];
  // A preview tells whether a code can be redeemed and returns the token that redeeming needs.
  // Blockers are missing from the reply if there are none.
  const preview = async (ask: typeof sam, referralCode: string) =>
    (await ask('POST /growth/referral-redemptions:preview', { referralCode })).body as {
      previewToken: string;
      blockers?: { code: string }[];
    };
  const redeem = (ask: typeof sam, previewToken: string, key: string) =>
    ask('POST /growth/referral-redemptions', { previewToken, idempotency: { key } });
  const blocker = async (ask: typeof sam, code: string) =>
    (await preview(ask, code)).blockers?.map(({ code: reason }) => reason);

  expect(await blocker(sam, 'NOBODY')).toEqual(['REFERRAL_BLOCKER_CODE_CODE_INVALID']);
  expect(await blocker(sam, codes[0]!)).toEqual(['REFERRAL_BLOCKER_CODE_OWN_CODE']);
  // The code is typed in lower case here to check that letter case doesn't matter.
  const { previewToken } = await preview(sam, codes[1]!.toLowerCase());
  // This second preview is made while Sam can still redeem. It is used after the first redemption,
  // to show that the blockers are checked again at that point.
  const late = await preview(sam, codes[1]!);
  // Only the user who has requested a preview can redeem it.
  const stolen = await redeem(admin, (await preview(sam, codes[1]!)).previewToken, 'a');
  expect(stolen.body.metadata).toEqual({ referral_preview_required: 'true' });

  const first = await redeem(sam, previewToken, 'once');
  expect(first.status).toBe(200);
  // The same key and token return the first redemption again, although the user has already
  // redeemed a code by now.
  expect((await redeem(sam, previewToken, 'once')).body.redemption).toEqual(first.body.redemption);
  const second = await redeem(sam, late.previewToken, 'twice');
  expect(second.body.metadata).toEqual({ referral_blocker: 'ALREADY_REDEEMED' });
  // Having redeemed a code doesn't stop Sam's own code from being redeemed, so the exchange also
  // works in the other direction.
  const { previewToken: back } = await preview(admin, codes[0]!);
  expect((await redeem(admin, back, 'back')).status).toBe(200);

  // Sam had recordings before redeeming the code, so Sam doesn't count as an invited friend.
  expect((await homeOf(admin)).referral.registeredCount ?? 0).toBe(0);
  for (const ask of [sam, admin]) {
    const { body } = await ask('GET /growth/referral-redemptions?page.pageToken=&page.limit=20');
    const roles = (body.redemptions as { role: string }[]).map(({ role }) => role);
    // Each user redeemed one code and owns the other, so each sees one record per role. Sorting
    // makes the order of the list irrelevant.
    expect(roles.toSorted()).toEqual(['REFERRAL_ROLE_INVITER', 'REFERRAL_ROLE_REDEEMER']);
  }
});

test('rewards an invited friend and the inviter after the friend’s first recording', async () => {
  // Earlier tests may have changed the referral counts, so the expected count is worked out from
  // this starting value.
  const before = (await homeOf(admin)).referral;
  const email = 'friend@example.com';
  const { verificationId } = (
    await client.ask('POST /auth/email/send-code', { email, scene: 'EMAIL_CODE_SCENE_REGISTER' })
  ).body;
  // The service lists the codes it has sent, and the last one belongs to the request just made.
  const sent = (await client.ask('GET /__local/codes')).body as unknown as { code: string }[];
  const { body } = await client.ask('POST /auth/email/register', {
    email,
    code: sent.at(-1)!.code,
    verificationId,
    password: 'long-enough-1',
    referralCode: before.referralCode,
  });
  tokens.friend = (body.tokens as { accessToken: string }).accessToken;
  const friend = as('friend');
  const invited = { registeredCount: (before.registeredCount ?? 0) + 1 };
  // The friend counts as registered at once, before any recording. The points come later.
  expect((await homeOf(admin)).referral).toMatchObject(invited);

  // The upload uses the client's own token rather than one passed per call, so the friend's token
  // is put in place for it and the old one restored afterwards.
  const kept = client.accessToken;
  client.accessToken = tokens.friend;
  // Twelve seconds is longer than the ten that a recording needs before the invitation is
  // rewarded.
  const sound = speechLikeSound([{ startMs: 0, durationMs: 12_000, pitch: 120 }]);
  const asset_id = await client.store(sound, { mime_type: 'audio/wav', duration_sec: 12 });
  client.accessToken = kept;
  const sources = [{ type: 'SOURCE_TYPE_AUDIO', asset_id }];
  const { moment } = (await friend('POST /moments', { sources })).body as {
    moment: { id: string };
  };
  await friend(`POST /moments/${moment.id}/processing-jobs`, {});
  // 15 points for the recording and 50 for the invitation.
  await expect.poll(async () => (await homeOf(friend)).level.totalXp).toBe('65');
  expect((await homeOf(admin)).referral).toMatchObject({ earnedXp: '50' });
});

test('counts actions for an activity, and grants its benefit when the user claims it', async () => {
  await checkIn(admin);
  await admin('POST /moments', { sources: [{ type: 'SOURCE_TYPE_TEXT', text: 'Milk' }] });
  // Reads the first milestone of the first activity afresh, so that the grant can be compared
  // before and after the claim.
  const first = async () => {
    const { body } = await admin('GET /growth/activities?includeFinished=true');
    const [activity] = body.activities as [{ milestones: { grants?: { grantId: string }[] }[] }];
    return activity.milestones[0]!;
  };
  const [grant] = (await first()).grants!;
  expect(grant).toMatchObject({ status: 'ACTIVITY_GRANT_STATUS_CLAIMABLE' });
  expect((await admin('POST /growth/activity-benefits/none:claim', {})).status).toBe(404);
  await admin(`POST /growth/activity-benefits/${grant!.grantId}:claim`, {});
  expect((await first()).grants).toMatchObject([{ status: 'ACTIVITY_GRANT_STATUS_GRANTED' }]);
});

test('grants a weekly benefit by itself after three days, and begins again on Monday', async () => {
  // Begin in a week in which no other test checks in.
  const now = await setDay(42);
  // Finds the Monday after day 42. Sunday is 0 in JavaScript and becomes 7, so a Sunday gives 42 +
  // 1, a Wednesday 42 + 5 and a Monday 42 + 7.
  const monday = 42 + (8 - (new Date(now).getUTCDay() || 7));
  const thisWeek = async () => {
    const { body } = await sam('GET /growth/activities/this-week');
    const { status, milestones } = body.activity as Record<string, object[]>;
    return { status, ...milestones![0] };
  };
  // The second check-in on Tuesday is a repeat and must not raise the count, which stays at 2.
  for (const day of [monday, monday + 1, monday + 1]) {
    await setDay(day);
    await checkIn(sam);
  }
  const status = 'MILESTONE_STATUS_IN_PROGRESS';
  expect(await thisWeek()).toMatchObject({ status, currentCount: 2, distinctLocalDays: 2 });
  // Sunday is the last day of the same week. The three days need not be consecutive to complete
  // the milestone.
  await setDay(monday + 6);
  await checkIn(sam);
  const grants = [{ status: 'ACTIVITY_GRANT_STATUS_GRANTED' }];
  expect(await thisWeek()).toMatchObject({ status: 'MILESTONE_STATUS_COMPLETED', grants });
  await setDay(monday + 7);
  expect(await thisWeek()).toMatchObject({ status: 'MILESTONE_STATUS_AVAILABLE' });
});

test('gives points for a share only if the user has a link to the moment', async () => {
  const { token: shareToken } = (
    await sam('POST /shares', { moment_id: '1', content_mode: 'SHARE_CONTENT_MODE_SNAPSHOT' })
  ).body;
  const share = (momentId: string) =>
    sam('POST /growth/external-share', { momentId, channel: 'link', shareToken });
  // The token is real but belongs to moment 1, so it is no proof that moment 2 was shared.
  expect((await share('2')).status).toBe(404);
  expect((await share('1')).body.settlement).toMatchObject({ xpEarned: '10' });
});
