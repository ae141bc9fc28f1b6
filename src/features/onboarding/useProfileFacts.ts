import type { DeclaredProfile } from '#features/account/user/user.ts';
import { useTranslation } from '#texts/texts.ts';
import type { UserOnboardingRecord } from '#features/account/user/userOnboarding.ts';
import { useOnboardingCopy } from './useOnboardingCopy.ts';

/** A profile in three lines. */
export function useProfileFacts(
  { occupation, industry, interests, interest_topics, personal_context }: DeclaredProfile,
  options: UserOnboardingRecord['interest_options'],
) {
  const { t } = useTranslation();
  const { listSeparator } = useOnboardingCopy();
  const topics = interest_topics.map(
    (id) => options.find(({ topic }) => topic === id)?.label ?? t(`onboard.topics.${id}`),
  );
  return {
    work: [occupation, industry].filter(Boolean).join(' · '),
    focus: [...topics, ...interests].filter(Boolean).join(listSeparator),
    about: personal_context.trim(),
  };
}
