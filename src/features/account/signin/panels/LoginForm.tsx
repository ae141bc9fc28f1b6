import type { ReactNode } from 'react';
import { Agreement } from '../Agreement.tsx';
import { useBusy } from '../LoginContext.ts';
import { useFirstFieldFocus } from './useFirstFieldFocus.ts';

interface LoginFormProps {
  onSubmit?: () => Promise<void>;
  children: ReactNode;
}

/** What a way in asks for, and the agreement that all of them need. */
export function LoginForm({ onSubmit, children }: LoginFormProps) {
  return (
    <form
      ref={useFirstFieldFocus()}
      className="grid gap-5"
      aria-busy={useBusy()}
      onSubmit={(event) => {
        event.preventDefault();
        void onSubmit?.();
      }}
    >
      {children}
      <Agreement />
    </form>
  );
}
