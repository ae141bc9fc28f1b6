/*
 * Submits the surrounding form, and shows the loading state only while a `submitSignIn` attempt
 * runs, not during other methods.
 */
import { Button } from '#ui/base/Button.tsx';
import { useLoginState } from '../LoginContext.ts';

export function SubmitButton({ children }: { children: string }) {
  const runningMethod = useLoginState((state) => state.runningMethod);
  return (
    <Button type="submit" size="lg" className="w-full" loading={runningMethod === 'form'}>
      {children}
    </Button>
  );
}
