/*
 * Wraps the fields of a sign-in form, puts the agreement below them and passes submission on to
 * the caller. It reports itself busy during an attempt or while the session is loading.
 */
import type { ReactNode } from 'react';
import { useAuthStore } from '#transport/session/authStore.ts';
import { Agreement } from '../Agreement.tsx';
import { useBusy } from '../LoginContext.ts';
import { useFirstFieldFocus } from './useFirstFieldFocus.ts';

interface LoginFormProps {
  onSubmit?: () => Promise<void>;
  children: ReactNode;
}

/** What a way in asks for, and the agreement that all of them need. */
export function LoginForm({ onSubmit, children }: LoginFormProps) {
  const loading = useAuthStore((session) => session.loading);
  // The hook has to stay left of the ||, or it would be skipped while loading.
  const busy = useBusy() || loading;
  return (
    <form
      ref={useFirstFieldFocus()}
      className="grid gap-5"
      aria-busy={busy}
      onSubmit={(event) => {
        // Otherwise the browser would submit the form itself and reload the page.
        event.preventDefault();
        void onSubmit?.();
      }}
    >
      {children}
      <Agreement />
    </form>
  );
}
