/*
 * Checks the conversion from service messages to the records that the views use. The messages are
 * built from JSON through their schemas, so fields that a case omits get the schema's defaults.
 */
import { expect, test } from 'vitest';
import { fromJson } from '#schema/runtime.ts';
import { ReferralOfferSchema } from '#schema/vorlane/growth/v1/referral_offer_pb.ts';
import { ReferralRedemptionSchema } from '#schema/vorlane/growth/v1/referral_redemption_pb.ts';
import { mapReferralOffer, mapReferralRedemption } from './records.ts';

/**
 * Fixes the campaign name, so that the cases differ just in their package.
 */
const offer = (packageSpec: object) =>
  mapReferralOffer(fromJson(ReferralOfferSchema, { campaignName: 'Spring', packageSpec }));

// The limit is 2^53 + 1, which a JavaScript number would round to 9007199254740992. The second
// benefit has no theme and must map to the unknown kind.
test('leaves out an offer without a policy, and keeps all digits of its limits', () => {
  expect(offer({ description: 'Two gifts' })).toBeUndefined();
  const policy = { limits: [{ subject: 1, window: 2, maxRedemptions: '9007199254740993' }] };
  const inviterBenefits = [{ name: 'A', theme: { themeId: 'a', validity: {} } }, { name: 'B' }];
  expect(offer({ policy, inviterBenefits })).toMatchObject({
    name: 'Spring',
    limits: [{ subject: 1, window: 2, max: '9007199254740993' }],
    inviter: [
      { kind: 'theme', target: 'a', days: undefined, expiresAt: undefined },
      { kind: 'unknown', target: '' },
    ],
  });
});

// Role 0 stands for neither person here, and falls through to the friend's grants.
test.each([
  [1, ['for the inviter']],
  [2, ['for the friend']],
  [0, ['for the friend']],
])("returns only the benefits for the user's own role %i", (role, grants) => {
  const receipt = {
    inviterGrants: [{ grantId: 'for the inviter' }],
    redeemerGrants: [{ grantId: 'for the friend' }],
  };
  const redemption = mapReferralRedemption(fromJson(ReferralRedemptionSchema, { role, receipt }));
  expect(redemption.grants.map(({ id }) => id)).toEqual(grants);
});

// Calling without an argument takes the same path as a message that lacks its receipt.
test('rejects a redemption without a receipt', () => {
  expect(() => mapReferralRedemption()).toThrow('Missing referral receipt');
});
