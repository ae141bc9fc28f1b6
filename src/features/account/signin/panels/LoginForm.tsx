import { type ReactNode, useCallback } from 'react';
import { Form } from '#ui/form/Form.tsx';
import { Agreement } from '../Agreement.tsx';
import { useBusy, useLoginState } from '../LoginContext.ts';

/** Whether the form may take the focus. This is the case if nothing else has the focus except a toast. */
function isFocusFree(): boolean {
  const focused = document.activeElement;
  return focused === document.body || focused?.closest('.vl-toast') != null;
}

/** Returns a `ref` callback that focuses the first empty field, so that the user can type at once. */
const useFirstFieldFocus = () =>
  useCallback((form: HTMLElement | null) => {
    if (!form || !isFocusFree()) return;
    form.querySelector<HTMLElement>('input:placeholder-shown')?.focus();
  }, []);

interface LoginFormProps {
  onSubmit?: () => Promise<void>;
  children: ReactNode;
}

/** Form of a sign-in method, with the consent that all methods require. */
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
