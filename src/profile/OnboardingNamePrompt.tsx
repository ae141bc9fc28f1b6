/*
 * Renders the not-built page, titled with the onboarding loading text.
 */
import '#unbuilt.ts';
import { NotBuiltPage } from '#ui/page/NotBuiltPage.tsx';

export default function OnboardingNamePrompt() {
  return <NotBuiltPage titleKey="onboard.loading" />;
}
