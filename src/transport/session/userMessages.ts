/*
 * Translates user accounts between the protobuf messages and the app's own snake_case types. The
 * tables give the enum value for each word; `wordOf` uses them the other way round for replies,
 * while `fromDeclaredProfile` indexes its table directly. `toUser` checks the account before it
 * reads the fields, and leaves the nested profile to `toDeclaredProfile`.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import {
  type DeclaredProfileMessage,
  type DeclaredProfileMessageSchema,
  type UserAccount,
  UserOnboardingStatus,
  UserOnboardingStep,
} from '#schema/vorlane/identity/v1/user_pb.ts';
import { interestTopics } from '#profile/interestTopics.ts';
import { wordOf } from '#transport/api/words.ts';
import { requirePart, timestampToIso, toSafeInteger } from '#transport/http/replyChecks.ts';
import type { DeclaredProfile, OnboardingStatus, OnboardingStep, User } from './user.ts';

/**
 * The `Record` type makes the compiler demand an entry for each word, so a new status can't be
 * forgotten here.
 */
export const onboardingStatuses: Record<OnboardingStatus, UserOnboardingStatus> = {
  not_started: UserOnboardingStatus.NOT_STARTED,
  completed: UserOnboardingStatus.COMPLETED,
};

export const onboardingSteps: Record<OnboardingStep, UserOnboardingStep> = {
  basic_profile: UserOnboardingStep.BASIC_PROFILE,
  work_context: UserOnboardingStep.WORK_CONTEXT,
  interests: UserOnboardingStep.INTERESTS,
  personal_context: UserOnboardingStep.PERSONAL_CONTEXT,
};

/**
 * A topic for which `wordOf` finds no word becomes an empty array, which `flatMap` drops, so the
 * rest of the profile can still be read.
 */
export const toDeclaredProfile = (profile: DeclaredProfileMessage): DeclaredProfile => ({
  display_name: profile.displayName,
  occupation: profile.occupation,
  industry: profile.industry,
  interests: profile.interests,
  interest_topics: profile.interestTopics.flatMap((topic) => wordOf(interestTopics, topic) ?? []),
  personal_context: profile.personalContext,
});

export const fromDeclaredProfile = (
  profile: DeclaredProfile,
): MessageInitShape<typeof DeclaredProfileMessageSchema> => ({
  displayName: profile.display_name,
  occupation: profile.occupation,
  industry: profile.industry,
  interests: profile.interests,
  interestTopics: profile.interest_topics.map((topic) => interestTopics[topic]),
  personalContext: profile.personal_context,
});

export function toUser(message: UserAccount | undefined): User {
  // An account without an id counts as missing, because protobuf gives an unset scalar field an
  // empty value instead of leaving it out.
  const account = requirePart(message?.id ? message : undefined, 'user');
  // An empty avatar or phone becomes undefined, whereas a missing time becomes an empty text.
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
    onboarding_status: wordOf(onboardingStatuses, account.onboardingStatus),
    onboarding_step: wordOf(onboardingSteps, account.onboardingStep),
    is_admin: account.isAdmin,
    created_at: timestampToIso(account.createdAt) ?? '',
    updated_at: timestampToIso(account.updatedAt) ?? '',
  };
}
