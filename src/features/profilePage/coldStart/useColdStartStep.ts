import { useLocation, useNavigate } from 'react-router';

export type ColdStartStep = 'entry' | 'dims' | 'goals';

const parameter = 'onboarding';

/**
 * Returns the current step of the questionnaire. The step is part of the URL, so that the back button of the browser
 * leads to the previous step.
 */
export function useColdStartStep() {
  const { pathname, search, hash, state } = useLocation();
  const navigate = useNavigate();
  const named = new URLSearchParams(search).get(parameter);
  const step: ColdStartStep = named === 'dims' || named === 'goals' ? named : 'entry';

  function addressOf(next: ColdStartStep) {
    const query = new URLSearchParams(search);
    if (next === 'entry') query.delete(parameter);
    else query.set(parameter, next);
    return { pathname, search: String(query), hash };
  }
  const replace = (next: ColdStartStep) =>
    void navigate(addressOf(next), { replace: true, state, preventScrollReset: true });

  return {
    step,
    replace,
    open: (next: ColdStartStep) =>
      void navigate(addressOf(next), { state: { profileOnboardingStep: true } }),
    /**
     * If the user has opened this step by its URL, going back would leave the questionnaire, so show its first page
     * instead.
     */
    back: () => (state?.profileOnboardingStep === true ? void navigate(-1) : replace('entry')),
  };
}
