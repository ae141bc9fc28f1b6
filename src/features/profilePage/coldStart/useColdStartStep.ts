import { useLocation, useNavigate } from 'react-router';

export type ColdStartStep = 'entry' | 'dims' | 'goals';

const parameter = 'onboarding';

/** Which step of the first questions shows. It stands in the address, so that the way back leads through them. */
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
    /** A step that was opened by its address has nothing of ours behind it. */
    back: () => (state?.profileOnboardingStep === true ? void navigate(-1) : replace('entry')),
  };
}
