/*
 * Takes the sign-in data from the URL's hash, signs in once and then replaces this page with the
 * path that the promise yields, or with the sign-in page on failure.
 */
import { useEffect, useRef } from 'react';
import { useNavigate } from 'react-router';
import { t, useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { signInFromMiniProgram } from './handoff/signInFromMiniProgram.ts';

/** Completes the sign-in when the WeChat mini program has opened this page. */
export default function MiniProgramAuthCallbackPage() {
  const { t: text } = useTranslation();
  const navigate = useNavigate();
  const reportFailure = useErrorToast();
  const signIn = useRef<Promise<string>>(undefined);

  useEffect(() => {
    let shown = true;
    // The ref keeps the promise across effect runs. When Strict Mode runs the effect twice, the
    // second run attaches to the same sign-in instead of starting another.
    if (!signIn.current) {
      const { hash, pathname } = location;
      // Drops hash and query from the address before the sign-in starts, but keeps the router's
      // history state.
      history.replaceState(history.state, '', pathname);
      signIn.current = signInFromMiniProgram(hash);
    }
    const leave = (path: string) => shown && void navigate(path, { replace: true });
    signIn.current.then(leave, (failure: unknown) => {
      if (!shown) return;
      reportFailure(failure, { message: t('miniProgramAuth.failed') });
      leave(appRoutes.login);
    });
    return () => {
      shown = false;
    };
  }, [navigate, reportFailure]);

  return (
    <output
      className="grid min-h-dvh place-items-center text-muted"
      aria-label={text('common.loading')}
    >
      <Spinner size={32} />
    </output>
  );
}
