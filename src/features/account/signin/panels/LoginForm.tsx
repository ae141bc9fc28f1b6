import type { ReactNode } from 'react';
import { Agreement } from '../Agreement.tsx';
import { Form } from '#ui/form/Form.tsx';
import { useBusy, useLoginState } from '../LoginContext.ts';
import { useFirstFieldFocus } from './useFirstFieldFocus.ts';

interface LoginFormProps {
  onSubmit?: () => Promise<void>;
  children: ReactNode;
}

/** What a way in asks for, and the agreement that all of them need. */
export function LoginForm({ onSubmit, children }: LoginFormProps) {
  const refused = useLoginState((state) => state.refused);
  return (
    <Form
      className="grid gap-5"
      aria-busy={useBusy()}
      refused={refused}
      onSubmit={async () => {
        await onSubmit?.();
        return false;
      }}
    >
      <div ref={useFirstFieldFocus()} className="contents">
        {children}
      </div>
      <Agreement />
    </Form>
  );
}
