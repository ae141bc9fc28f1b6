import { type ReactNode, useCallback } from 'react';
import { Form } from '#ui/form/Form.tsx';
import { Agreement } from '../Agreement.tsx';
import { useBusy, useLoginState } from '../LoginContext.ts';

/** Nobody has gone further than the page's heading, or they came here by a button of a toast, which goes. */
function isFocusFree(): boolean {
  const focused = document.activeElement;
  return focused === document.body || focused?.closest('h1, .vl-toast') != null;
}

/** Lets the visitor go on typing at once, where the form is still empty. */
const useFirstFieldFocus = () =>
  useCallback((form: HTMLElement | null) => {
    if (!form || !isFocusFree()) return;
    form.querySelector<HTMLElement>('input:placeholder-shown')?.focus();
  }, []);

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
