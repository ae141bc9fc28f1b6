/*
 * Turns a declared profile into display texts for work, focus and about. Missing parts are dropped
 * before joining, so an industry without an occupation appears alone, with no separator.
 */
import type { DeclaredProfile } from '#features/account/user/user.ts';
import { useTranslation } from '#i18n/texts.ts';
import { formatList } from '#i18n/formatList.ts';
import type { UserOnboardingRecord } from '#features/account/user/userOnboarding.ts';

/** Returns the user's profile as three short texts. */
export function useProfileFacts(
  { occupation, industry, interests, interest_topics, personal_context }: DeclaredProfile,
  options: UserOnboardingRecord['interest_options'],
) {
  const { t } = useTranslation();
  // The service's label wins. A topic absent from `options`, for example while that list is empty,
  // gets the app's own translation.
  const topics = interest_topics.map(
    (id) => options.find(({ topic }) => topic === id)?.label ?? t(`onboard.topics.${id}`),
  );
  return {
    work: [occupation, industry].filter(Boolean).join(' · '),
    focus: formatList([...topics, ...interests].filter(Boolean)),
    about: personal_context.trim(),
  };
}
