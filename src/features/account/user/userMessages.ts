/*
 * Converts accounts and profiles between the protobuf messages of the service and the records of
 * the application. `toUser` reads an account and leaves its nested profile to `toDeclaredProfile`,
 * while `fromDeclaredProfile` builds the message for sending.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { enumValue, enumWord } from '#schema/readers/enumWords.ts';
import {
  type DeclaredProfileMessage,
  type DeclaredProfileMessageSchema,
  InterestTopic,
  type UserAccount,
  UserOnboardingStatus,
  UserOnboardingStep,
} from '#schema/vorlane/identity/v1/user_pb.ts';
import { requirePart, timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';
import type { DeclaredProfile, User } from './user.ts';

/**
 * A topic without a word becomes an empty array, which `flatMap` removes: three topics with one
 * unknown give two. The `interests` array is shared with the message, not copied.
 */
export const toDeclaredProfile = (profile: DeclaredProfileMessage): DeclaredProfile => ({
  display_name: profile.displayName,
  occupation: profile.occupation,
  industry: profile.industry,
  interests: profile.interests,
  interest_topics: profile.interestTopics.flatMap((topic) => enumWord(InterestTopic, topic) ?? []),
  personal_context: profile.personalContext,
});

export const fromDeclaredProfile = (
  profile: DeclaredProfile,
): MessageInitShape<typeof DeclaredProfileMessageSchema> => ({
  displayName: profile.display_name,
  occupation: profile.occupation,
  industry: profile.industry,
  interests: profile.interests,
  interestTopics: profile.interest_topics.map((topic) => enumValue(InterestTopic, topic)),
  personalContext: profile.personal_context,
});

export function toUser(message: UserAccount | undefined): User {
  // Protobuf reads an id that wasn't sent as zero, so zero counts as no account, and `requirePart`
  // throws for it.
  const account = requirePart(message?.id ? message : undefined, 'user');
  // An empty avatar or phone becomes undefined, but a missing time becomes an empty string. A
  // missing profile stays undefined, which keeps it distinct from an empty one.
  return {
    id: toSafeInteger(account.id, 'user id'),
    email: account.email,
    username: account.username,
    avatar_url: account.avatarUrl || undefined,
    phone: account.phone || undefined,
    wechat_bound: account.wechatBound,
    auth_bindings: account.authBindings.map(({ provider, issuer, boundAt }) => ({
      provider,
      issuer,
      bound_at: timestampToIso(boundAt) ?? '',
    })),
    declared_profile: account.declaredProfile && toDeclaredProfile(account.declaredProfile),
    onboarding_status: enumWord(UserOnboardingStatus, account.onboardingStatus),
    onboarding_step: enumWord(UserOnboardingStep, account.onboardingStep),
    is_admin: account.isAdmin,
    created_at: timestampToIso(account.createdAt) ?? '',
    updated_at: timestampToIso(account.updatedAt) ?? '',
  };
}
